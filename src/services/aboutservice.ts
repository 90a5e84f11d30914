import { get, main } from './http'
import type { ServerText } from './records'

export interface ShareText extends ServerText {
  subject: string
  messageBody: string
  messageText: string
}

export const aboutService = {
  getAllTextData: (key: string) => get<ServerText>(main`mobileappext/alerts/alertType/${key}`),
  getAllshareData: (messageType: string) =>
    get<ShareText>(main`mobileappext/appSharedMessages/messageType/${messageType}`),
}
