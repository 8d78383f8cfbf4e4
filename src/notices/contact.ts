import { contactMail } from './mail.ts'
import { qwSupportSheet } from './support.ts'
import { qwSupportUse } from './support_offer.ts'

/** Leads to the people behind the app: by chat where that is offered, else by e-mail. */
export function qwContact(topic: string): void {
  if (qwSupportUse('other')) void qwSupportSheet({ topic })
  else contactMail(topic)
}
