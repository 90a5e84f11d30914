const endOfLine = /<br\s*\/?>|<\/(?:p|div|li|h\d)>/gi

/** The text of markup, line by line. The parser loads and runs nothing of it. */
export const textOf = (html: string) =>
  (new DOMParser().parseFromString(html.replace(endOfLine, '$&\n'), 'text/html').body.textContent ?? '').trim()

/** Finds a tag or a coded character; a name such as "Tom & Co <3" has neither. */
const markup = /<\/?[a-z][^<>]*>|&(?:#\d+|[a-z]+);/i

/** A message of the server, for a place that shows plain text. One that the server leaves out is empty. */
export const asText = (message = '') => (markup.test(message) ? textOf(message) : message)
