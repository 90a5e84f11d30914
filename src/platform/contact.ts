/** Opens an address in the device's app for its scheme, such as the dialler. */
const open = (address: string) => {
  if (globalThis.location) location.href = address
}
const mailbox = (text: string) => encodeURIComponent(text).replace('%40', '@')
/** "(242) 322-0001" is dialled without its blanks and signs. */
const number = (text: string) => encodeURIComponent(text.replace(/[^\d+*#]/g, '')).replaceAll('%2B', '+')

/** Reaching people outside the app. The user always sees and sends what is prepared here. */
export const contact = {
  call: (phoneNumber: string) => open(`tel:${number(phoneNumber)}`),
  text: (phoneNumber: string) => open(`sms:${number(phoneNumber)}`),
  mail: (addresses: string | string[], subject = '') =>
    open(`mailto:${[addresses].flat().map(mailbox).join()}?subject=${encodeURIComponent(subject)}`),
}
