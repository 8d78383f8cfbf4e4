/** Whether the assistant is there for this user, and what it is called. The service decides; no answer yet means no. */
import { asRecord, asText } from '../base/storage.ts'
import { qwInBucket } from '../cloud/identity.ts'
import { QC } from '../cloud/qc.ts'
import { APP_LANG } from '../i18n/lang.ts'
import { s2t } from '../i18n/s2t.ts'

/** A part of the assistant that is opened to some users before others. */
interface Release {
  on?: unknown
  /** The share of users, in percent; missing for all. */
  pct?: unknown
  /** To testers only. */
  testOnly?: unknown
}

type Part = 'chat' | 'fab'

/** What the service says of the assistant to everybody, by its parts: persona, questions, samples … */
export function aiPart(name: string): Record<string, unknown> {
  return asRecord(QC.aiPub().pub[name])
}

/** The same for a part that is a list. */
export function aiList(name: string): unknown[] {
  const list = QC.aiPub().pub[name]
  return Array.isArray(list) ? list : []
}

/** How a part is released; null when it is off. */
function release(part: Part): Release | null {
  const block = aiPart(part) as Release
  return QC.aiPub().enabled && block.on === true ? block : null
}

function isTester(): boolean {
  return QC.aiQuota2Cached()?.eligible === true
}

function inShare(part: Part): boolean {
  const block = release(part)
  return block !== null && qwInBucket(`ai:${part}`, block.pct)
}

const forTesters = (part: Part) => release(part)?.testOnly === true

/** Whether the chat is open to this user, or will be once it is known whether they are a tester. */
export function qwAiChatOn(): boolean {
  return inShare('chat')
}

/** Whether the ways to the chat are shown. */
export function qwAiEntryOn(): boolean {
  return qwAiChatOn() && (!forTesters('chat') || isTester())
}

/** Whether the chat is open to everybody: then other parts of the app may speak of it. */
export function qwAiPublic(): boolean {
  const { pct = 100 } = release('chat') ?? { pct: 0 }
  return !forTesters('chat') && (pct === null || Number(pct) > 0)
}

/** Whether the assistant may stand on the floating button. */
export function qwFabAiAvail(): boolean {
  return qwAiChatOn() && inShare('fab') && (!forTesters('fab') || isTester())
}

/** Whether the chat can be asked about a chart. */
export function chartAskOn(): boolean {
  return qwAiEntryOn() && aiPart('chartAsk').on !== false
}

/** Whether the chat waits for the answer whether this user is a tester. */
export function testersOnly(): boolean {
  return forTesters('chat')
}

/** Asks the service whether this user is a tester, where that matters. */
export async function askWhetherTester(): Promise<void> {
  if (QC.loggedIn() && (forTesters('chat') || forTesters('fab'))) await QC.aiQuota2()
}

/** Does something when the ways to the chat are open, also if that must be asked first. */
export async function qwAiEntryThen(run: () => unknown): Promise<void> {
  if (!qwAiEntryOn() && qwAiChatOn()) await askWhetherTester()
  if (qwAiEntryOn()) run()
}

/** What the assistant is called on this page. */
export function qwAiName(): string {
  const { name, nameTw, nameEn } = aiPart('persona')
  const chinese = asText(name) || '小澄'
  if (APP_LANG === 'en') return asText(nameEn) || 'Xiao Cheng'
  return APP_LANG === 'tw' ? asText(nameTw) || s2t(chinese) : chinese
}
