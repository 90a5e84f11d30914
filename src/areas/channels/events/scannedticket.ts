/** What the code of a ticket says. */
export interface ScannedTicket {
  qrCode: string
  company: string
  commCustId: string
  event: string
  eventId: string
  /** Epoch seconds */
  start: number
  mobileNum: string
  email: string
  endUserId: string
  endUserName: string
  /** Further lines to show */
  lines: string[]
}

const ITEMS = 13

/** Reads a ticket's code: its items go by their position, and a value ends at the second colon. */
export function readTicket(text: string): ScannedTicket | undefined {
  const values = text.split(',').map((item) => item.split(':')[1] ?? '')
  if (values.length < ITEMS) return undefined
  const [qrCode, company, commCustId, event, eventId, start, , mobileNum, email, endUserId, endUserName, ...lines] =
    values as [string, string, string, string, string, string, string, string, string, string, string, ...string[]]
  return {
    qrCode,
    company,
    commCustId,
    event,
    eventId,
    start: Number(start),
    mobileNum,
    email,
    endUserId,
    endUserName,
    lines: lines.slice(0, 2).filter((line) => line !== 'null'),
  }
}
