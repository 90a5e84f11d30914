import DOMPurify from 'dompurify'

// a link of a text must not take the app's place, and a picture without words is not read as its address; where there is
// no page, there is nothing to sanitise
if (DOMPurify.isSupported)
  DOMPurify.addHook('afterSanitizeAttributes', (node) => {
    if (node.tagName === 'IMG' && !node.hasAttribute('alt')) node.setAttribute('alt', '')
    if (node.tagName !== 'A') return
    if (!/^https?:/i.test(node.getAttribute('href') ?? '')) node.removeAttribute('href')
    node.setAttribute('target', '_blank')
    node.setAttribute('rel', 'noopener')
  })

/** Markup of the server with its formatting, without drawings, scripts, handlers, frames, forms and linked areas. */
export const sanitise = (html: string) =>
  DOMPurify.sanitize(html, {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['area', 'style', 'form', 'input', 'button', 'textarea', 'select'],
  })
