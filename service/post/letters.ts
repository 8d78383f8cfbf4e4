/**
 * What the service writes to people, in Chinese and English side by side. Traditional script is made from the simplified
 * one, as on the pages.
 */
import { toTraditionalPage } from '../../src/i18n/tw/index.ts'

export type Lang = 'zh' | 'tw' | 'en'

/** An e-mail, or an SMS when `to` is a phone number. */
export interface Letter {
  to: string
  subject: string
  text: string
  /** What the text asks to open or to type in. */
  link?: string
  code?: string
  file?: Attachment
}

export interface Attachment {
  name: string
  type: string
  bytes: Uint8Array
}

interface Texts {
  zh: string
  en: string
}

/** A text in the language of whoever reads it. */
function said({ zh, en }: Texts, lang: string): string {
  if (lang === 'en') return en
  return lang === 'tw' ? toTraditionalPage(zh) : zh
}

const NAME: Texts = { zh: '青梧道', en: 'QingWu Dao' }
const SIGN: Texts = { zh: '青梧道 · 借五行，识本心', en: 'QingWu Dao' }
const sign = (lang: string) => `-- \n${said(SIGN, lang)}`
const NOT_YOU: Texts = {
  zh: '如果不是你本人操作，忽略这封邮件即可，什么都不会改变。',
  en: 'If this was not you, just ignore this email. Nothing will change.',
}

interface Draft {
  subject: Texts
  /** What stands before the link or the code. */
  lead: Texts
  /** How long it holds. */
  lasts: Texts
}

const VERIFY: Draft = {
  subject: { zh: '验证你的邮箱', en: 'Verify your email' },
  lead: {
    zh: '欢迎来到青梧道。打开下面的链接验证邮箱，之后记录会自动备份到云端：',
    en: 'Welcome to QingWu Dao. Open this link to verify your email; your charts are then backed up automatically:',
  },
  lasts: { zh: '链接 3 天内有效。', en: 'The link works for 3 days.' },
}

const RESET: Draft = {
  subject: { zh: '重置登录密码', en: 'Reset your password' },
  lead: {
    zh: '打开下面的链接，设置一个新的登录密码：',
    en: 'Open this link to set a new password:',
  },
  lasts: {
    zh: '链接 1 小时内有效，只能用一次。',
    en: 'The link works once, within an hour.',
  },
}

const EMAIL: Draft = {
  subject: { zh: '确认你的邮箱', en: 'Confirm your email' },
  lead: {
    zh: '打开下面的链接，把这个邮箱设为你的登录邮箱：',
    en: 'Open this link to confirm this address. You will then use it to sign in:',
  },
  lasts: {
    zh: '链接 1 小时内有效，只能用一次。',
    en: 'The link works once, within an hour.',
  },
}

const CODE: Draft = {
  subject: { zh: '登录验证码', en: 'Your sign-in code' },
  lead: { zh: '你的登录验证码：', en: 'Your sign-in code:' },
  lasts: {
    zh: '10 分钟内有效，请勿告诉他人。',
    en: 'It expires in 10 minutes. Don’t share it with anyone.',
  },
}

const OWN: Draft = {
  subject: { zh: '邮箱验证码', en: 'Confirm your email' },
  lead: {
    zh: '在你登录着青梧道的那台设备上输入这个验证码，确认这个邮箱是你的：',
    en: 'Type this code where you are signed in to QingWu Dao, to confirm that this mailbox is yours:',
  },
  lasts: CODE.lasts,
}

const DRAFTS = { verify: VERIFY, reset: RESET, email: EMAIL, code: CODE, own: OWN }

export function mail(
  kind: keyof typeof DRAFTS,
  to: string,
  lang: string,
  what: { link: string } | { code: string },
): Letter {
  const { subject, lead, lasts } = DRAFTS[kind]
  const shown = 'link' in what ? what.link : what.code
  const text = [said(lead, lang), shown, said(lasts, lang), said(NOT_YOU, lang), sign(lang)].join('\n\n')
  const title = `${'code' in what ? `${what.code} · ` : ''}${said(subject, lang)}`
  return { to, subject: `${said(NAME, lang)} · ${title}`, text, ...what }
}

const EXPORT: Record<'subject' | 'lead', Texts> = {
  subject: { zh: '你导出的文件', en: 'The file you exported' },
  lead: {
    zh: '附件是从青梧道发来的文件。里面可能有出生信息，转发前请先看一眼。',
    en: 'Attached is a file sent from QingWu Dao. It may hold birth details, so have a look before you pass it on.',
  },
}

/** A file that somebody has sent from the app, to themselves or to another person. */
export function exported(to: string, lang: string, file: Attachment): Letter {
  const text = [said(EXPORT.lead, lang), sign(lang)].join('\n\n')
  return { to, subject: `${said(NAME, lang)} · ${said(EXPORT.subject, lang)}`, text, file }
}

const RECEIVED: Record<'subject' | 'lead' | 'soon', Texts> = {
  subject: { zh: '已收到你的反馈', en: 'We have your message' },
  lead: { zh: '你写给我们的：', en: 'You wrote:' },
  soon: {
    zh: '我们会在 3 个工作日内回复。',
    en: 'We reply within 3 working days.',
  },
}

/** The receipt for who has written to the people behind the app. */
export function received(to: string, lang: string, ticket: string, message: string): Letter {
  const text = [said(RECEIVED.lead, lang), message, said(RECEIVED.soon, lang), sign(lang)].join('\n\n')
  return { to, subject: `${said(NAME, lang)} · ${said(RECEIVED.subject, lang)} · ${ticket}`, text }
}

/** Whether it is a text message: those go to numbers. */
export const isSms = ({ to }: Letter) => to.startsWith('+')

export function sms(to: string, lang: string, code: string): Letter {
  const text: Texts = {
    zh: `【青梧道】验证码 ${code}，10 分钟内有效，请勿告诉他人。`,
    en: `[QingWu Dao] Your code is ${code}. It expires in 10 minutes. Don’t share it with anyone.`,
  }
  return { to, subject: 'SMS', text: said(text, lang), code }
}
