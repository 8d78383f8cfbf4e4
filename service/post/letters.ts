/** What the service writes to people: in simplified and traditional script and in English, side by side. */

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

type Texts = Record<Lang, string>

const SIGN: Texts = { zh: '青梧道 · 借五行，识本心', tw: '青梧道 · 借五行，識本心', en: 'QingWu Dao' }
const NOT_YOU: Texts = {
  zh: '如果不是你本人操作，忽略这封邮件即可，什么都不会改变。',
  tw: '如果不是你本人操作，忽略這封郵件即可，什麼都不會改變。',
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
  subject: { zh: '验证你的邮箱', tw: '驗證你的電子信箱', en: 'Verify your email' },
  lead: {
    zh: '欢迎来到青梧道。打开下面的链接完成邮箱验证，之后记录会自动云端备份：',
    tw: '歡迎來到青梧道。請開啟下面的連結驗證電子信箱，之後記錄會自動備份到雲端：',
    en: 'Welcome to QingWu Dao. Open this link to verify your email; your charts are then backed up automatically:',
  },
  lasts: { zh: '链接 3 天内有效。', tw: '連結 3 天內有效。', en: 'The link works for 3 days.' },
}

const RESET: Draft = {
  subject: { zh: '重置登录密码', tw: '重設登入密碼', en: 'Reset your password' },
  lead: {
    zh: '打开下面的链接，设置一个新的登录密码：',
    tw: '請開啟下面的連結，設定新的登入密碼：',
    en: 'Open this link to set a new password:',
  },
  lasts: {
    zh: '链接 1 小时内有效，只能用一次。',
    tw: '連結 1 小時內有效，只能用一次。',
    en: 'The link works once, within an hour.',
  },
}

const EMAIL: Draft = {
  subject: { zh: '确认你的邮箱', tw: '確認你的郵箱', en: 'Confirm your email' },
  lead: {
    zh: '打开下面的链接，把这个邮箱设为你的登录邮箱：',
    tw: '打開下面的連結，把這個郵箱設為你的登錄郵箱：',
    en: 'Open this link to confirm this address. You will then use it to sign in:',
  },
  lasts: {
    zh: '链接 1 小时内有效，只能用一次。',
    tw: '連結 1 小時內有效，只能用一次。',
    en: 'The link works once, within an hour.',
  },
}

const CODE: Draft = {
  subject: { zh: '登录验证码', tw: '登入驗證碼', en: 'Your sign-in code' },
  lead: { zh: '你的登录验证码：', tw: '你的登入驗證碼：', en: 'Your sign-in code:' },
  lasts: {
    zh: '10 分钟内有效，请勿告诉他人。',
    tw: '10 分鐘內有效，請勿告訴他人。',
    en: 'It expires in 10 minutes. Don’t share it with anyone.',
  },
}

const DRAFTS = { verify: VERIFY, reset: RESET, email: EMAIL, code: CODE }

export function mail(
  kind: keyof typeof DRAFTS,
  to: string,
  lang: string,
  what: { link: string } | { code: string },
): Letter {
  const own = known(lang)
  const { subject, lead, lasts } = DRAFTS[kind]
  const shown = 'link' in what ? what.link : what.code
  const text = [lead[own], shown, lasts[own], NOT_YOU[own], `-- \n${SIGN[own]}`].join('\n\n')
  const name = own === 'en' ? 'QingWu Dao' : '青梧道'
  const title = 'code' in what ? `${what.code} · ${subject[own]}` : subject[own]
  return { to, subject: `${name} · ${title}`, text, ...what }
}

const EXPORT: Record<'subject' | 'lead', Texts> = {
  subject: { zh: '你导出的文件', tw: '你匯出的檔案', en: 'The file you exported' },
  lead: {
    zh: '附件是从青梧道发来的文件。里面可能有出生信息，转发前请先看一眼。',
    tw: '附件是從青梧道發來的檔案。裡面可能有出生資訊，轉發前請先看一眼。',
    en: 'Attached is a file sent from QingWu Dao. It may hold birth details, so have a look before you pass it on.',
  },
}

/** A file that somebody has sent from the app, to themselves or to another person. */
export function exported(to: string, lang: string, file: Attachment): Letter {
  const own = known(lang)
  const name = own === 'en' ? 'QingWu Dao' : '青梧道'
  const text = [EXPORT.lead[own], `-- \n${SIGN[own]}`].join('\n\n')
  return { to, subject: `${name} · ${EXPORT.subject[own]}`, text, file }
}

const RECEIVED: Record<'subject' | 'lead' | 'soon', Texts> = {
  subject: { zh: '已收到你的反馈', tw: '已收到你的回饋', en: 'We have your message' },
  lead: { zh: '你写给我们的：', tw: '你寫給我們的：', en: 'You wrote:' },
  soon: {
    zh: '我们会在 3 个工作日内回复。',
    tw: '我們會在 3 個工作日內回覆。',
    en: 'We reply within 3 working days.',
  },
}

/** The receipt for who has written to the people behind the app. */
export function received(to: string, lang: string, ticket: string, said: string): Letter {
  const own = known(lang)
  const text = [RECEIVED.lead[own], said, RECEIVED.soon[own], `-- \n${SIGN[own]}`].join('\n\n')
  return { to, subject: `${own === 'en' ? 'QingWu Dao' : '青梧道'} · ${RECEIVED.subject[own]} · ${ticket}`, text }
}

export function sms(to: string, lang: string, code: string): Letter {
  const text: Texts = {
    zh: `【青梧道】验证码 ${code}，10 分钟内有效，请勿告诉他人。`,
    tw: `【青梧道】驗證碼 ${code}，10 分鐘內有效，請勿告訴他人。`,
    en: `[QingWu Dao] Your code is ${code}. It expires in 10 minutes. Don’t share it with anyone.`,
  }
  return { to, subject: 'SMS', text: text[known(lang)], code }
}

function known(lang: string): Lang {
  return lang === 'tw' || lang === 'en' ? lang : 'zh'
}
