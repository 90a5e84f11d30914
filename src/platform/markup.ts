const endOfLine = /<br\s*\/?>|<\/(?:p|div|li|h\d)>/gi

/** The text of markup, line by line, read where nothing in it loads or runs. */
export const textOf = (html: string) =>
  (new DOMParser().parseFromString(html.replace(endOfLine, '$&\n'), 'text/html').body.textContent ?? '').trim()

/** A tag or a coded sign: a name such as "Tom & Co <3" is neither. */
const markup = /<\/?[a-z][^<>]*>|&(?:#\d+|[a-z]+);/i

/** What a place that shows plain text says of a message of the server. */
export const asText = (message: string) => (markup.test(message) ? textOf(message) : message)
