/*
 * Fetches texts from the server, for alerts by key and for sharing by message type.
 */
import { get, main } from './http'
import type { ServerText } from './records'

export interface ShareText extends ServerText {
  subject: string
  messageBody: string
  messageText: string
}

export const aboutService = {
  async getAllTextData(key: string) {
    const text = await get<ServerText>(main`mobileappext/alerts/alertType/${key}`)
    // An empty alertMsg passes; only an undefined one makes the call reject.
    if (text.alertMsg === undefined) throw new Error('a text without its words')
    return text
  },
  getAllshareData: (messageType: string) =>
    get<ShareText>(main`mobileappext/appSharedMessages/messageType/${messageType}`),
}
