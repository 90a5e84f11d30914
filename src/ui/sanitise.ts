import DOMPurify from 'dompurify'

// links open beside the app, not in its place; pictures without an `alt` get an empty one, or a screen reader would
// read out their address; without a page, as in tests, there is nothing to sanitise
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
