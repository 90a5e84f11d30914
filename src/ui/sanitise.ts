import DOMPurify from 'dompurify'

// a link of a text must not take the app's place; where there is no page, there is nothing to sanitise
if (DOMPurify.isSupported)
  DOMPurify.addHook('afterSanitizeAttributes', (node) => {
    if (node.tagName !== 'A') return
    if (!/^https?:/i.test(node.getAttribute('href') ?? '')) node.removeAttribute('href')
    node.setAttribute('target', '_blank')
    node.setAttribute('rel', 'noopener')
  })

/** Markup of the server with its formatting, without scripts, handlers, frames and forms. */
export const sanitise = (html: string) =>
  DOMPurify.sanitize(html, { FORBID_TAGS: ['style', 'form', 'input', 'button', 'textarea', 'select'] })
