import DOMPurify from 'dompurify'

/** Whether a link leads to a page elsewhere. One to the app's own address could open any screen, with any parameters. */
function leadsOut(href: string) {
  const { protocol, host } = Object.assign(document.createElement('a'), { href })
  return /^https?:$/.test(protocol) && host !== location.host
}

// links open beside the app, not in its place; pictures without an `alt` get an empty one, or a screen reader would
// read out their address; without a page, as in tests, there is nothing to sanitise
if (DOMPurify.isSupported)
  DOMPurify.addHook('afterSanitizeAttributes', (node) => {
    if (node.tagName === 'IMG' && !node.hasAttribute('alt')) node.setAttribute('alt', '')
    if (node.tagName !== 'A') return
    if (!leadsOut(node.getAttribute('href') ?? '')) node.removeAttribute('href')
    node.setAttribute('target', '_blank')
    node.setAttribute('rel', 'noopener')
  })

/** Markup of the server with its formatting, without drawings, scripts, handlers, frames, forms and linked areas. */
export const sanitise = (html: string) =>
  DOMPurify.sanitize(html, {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['area', 'style', 'form', 'input', 'button', 'textarea', 'select'],
  })
