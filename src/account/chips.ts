/** Who is signed in, as small buttons on other screens that open the account. */
import './chips.css'
import { byId } from '../base/dom.ts'
import { guard } from '../base/guard.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { QC } from '../cloud/qc.ts'
import { qnT, qwL3 } from '../i18n/lang.ts'
import { icon } from '../shell/icons.ts'

/** Emoji, halves of characters, blanks and invisible marks make no letter. */
const NO_LETTER = /^(?:[\s\u200b-\u200f\u2060\ud800-\udfff]|[\ufe00-\ufe0f])$/

/** The letter that stands for a name. */
export function qwNickInitial(name?: string): string {
  const [letter = ''] = name ?? ''
  return !letter || NO_LETTER.test(letter) || isEmoji(letter) ? '己' : letter
}

function isEmoji(letter: string): boolean {
  try {
    return /\p{Extended_Pictographic}/u.test(letter)
  } catch {
    // an old engine
    const code = letter.codePointAt(0)!
    return code >= 0x1f000 || (code >= 0x2600 && code <= 0x27bf)
  }
}

/** Paints a button: the round letter for who is signed in, with their name beside it where there is room. */
function paint(id: string, named: boolean): void {
  const button = byId(id)
  // without a service there is nobody to be
  if (!button || !QC.base) return
  const nick = QC.loggedIn() ? QC.nick() : null
  const account = qwL3('账号', 'Account')
  const label = nick === null ? qwL3('登录', 'Sign in') : `${account}${nick && ` · ${nick}`}`
  button.hidden = false
  button.classList.toggle('on', nick !== null)
  // what can be read on it is its name already
  if (named) button.removeAttribute('aria-label')
  else button.setAttribute('aria-label', label)
  button.title = label
  const forEars = named && nick !== null && html`<span class="sr">${account}</span>`
  setHtml(button, html`${forEars}${nick === null ? icon('person') : letter(nick)}${named && words(nick)}`)
}

const letter = (nick: string): Markup => html`<i class="ava low qw-raw" aria-hidden="true">${qwNickInitial(nick)}</i>`
const words = (nick: string | null): Markup =>
  nick === null ? html`<span>${qnT('登录 / 注册', 'Sign in')}</span>` : html`<span class="qw-raw">${nick}</span>`

/** The button on home, in the browser. */
export function renderHomeAcct(): void {
  paint('home-acct', true)
}

/** The button on the chart form. */
export function qwPpAcct(): void {
  paint('pp-acct', false)
}

export function qcAcctBar(): void {
  guard('account on home', renderHomeAcct)
  guard('account on the form', qwPpAcct)
  paint('rec-acct', true)
}
