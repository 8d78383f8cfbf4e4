/** Changing the language: the page is loaded again and comes back to the place where it was. */
import { actions } from '../base/actions.ts'
import { all, byId } from '../base/dom.ts'
import { guard, runSteps } from '../base/guard.ts'
import { html, type Markup } from '../base/html.ts'
import { asRecord, local, session } from '../base/storage.ts'
import { APP_LANG, type Lang, qwL3 } from './lang.ts'
import { comeBack, site } from './ports.ts'
import './lang_switch.css'

const LANGS: readonly string[] = ['zh', 'tw', 'en']
/** The place to come back to is forgotten after this time, in ms. */
const KEPT = 60_000

let busy = false

/** Names of the languages in themselves. */
const NAMES: readonly (readonly [Lang, string, string])[] = [
  ['zh', 'zh-Hans', '简体'],
  ['tw', 'zh-Hant', '繁體'],
  ['en', 'en', 'English'],
]

/** The way to the other languages, for what somebody has to agree to before they have seen any settings. */
export function otherLangs(): Markup {
  const { list } = qwSiteLangs()
  return html`${NAMES.filter(([code]) => code !== APP_LANG && list.includes(code)).map(
    ([code, lang, name]) =>
      html`<button class="tap link" data-lg="${code}" data-tap="setLang" lang="${lang}">${name}</button>`,
  )}`
}

/** Stores the language and loads the page again. */
export function setLang(code: Lang): void {
  if (code === APP_LANG || busy) return
  runSteps([
    ['store language', () => local.write('qingwu_lang', code)],
    ['keep place', qwLangRetSave],
    ['tell account', () => site.tellLang(code)],
    ['show switching', () => qwLangBusy(code, true)],
    ['reload', reloadSoon],
  ])
}

actions('tap', { setLang: el => setLang(el.dataset.lg as Lang) })

/** After the next frame, so that the spinner shows; frames may be held back, the timer is not. */
function reloadSoon(): void {
  let done = false
  const reload = () => {
    if (done) return
    done = true
    window.location.reload()
    // the user may have chosen to stay on a page with unsaved changes
    setTimeout(() => qwLangBusy(APP_LANG, false), 10_000)
  }
  requestAnimationFrame(() => setTimeout(reload))
  setTimeout(reload, 120)
}

/** Shows that the language is being changed, or takes that back. */
function qwLangBusy(code: Lang, on: boolean): void {
  busy = on
  for (const button of all('[data-lg]')) {
    const chosen = button.dataset.lg === (on ? code : APP_LANG)
    button.classList.toggle('on', chosen)
    if (on && chosen) button.setAttribute('aria-busy', 'true')
    else button.removeAttribute('aria-busy')
  }
  if (on) spinner().dataset.since = String(performance.now())
  document.documentElement.classList.toggle('qw-lsw-on', on)
}

function spinner(): HTMLElement {
  const there = byId('qw-lsw')
  if (there) return there
  const cover = document.createElement('div')
  cover.id = 'qw-lsw'
  cover.setAttribute('role', 'status')
  cover.setAttribute('aria-label', qwL3('正在切换语言', 'Switching language'))
  cover.addEventListener('pointerdown', () => {
    if (busy && performance.now() - Number(cover.dataset.since) >= 1000) qwLangBusy(APP_LANG, false)
  })
  return document.body.appendChild(cover)
}

/** Notes screen and place for the page that follows. */
function qwLangRetSave(): void {
  const row = byId('home-lang-row')?.getBoundingClientRect()
  session.writeJson('qw_lang_ret', {
    id: document.querySelector('.screen.active')?.id ?? '',
    y: Math.round(window.scrollY),
    vt: row?.height ? Math.round(row.top) : null,
    t: Date.now(),
  })
}

/** Goes back to the place noted before the reload, then lifts the veil over home. */
export function qwLangRetBoot(): void {
  if (!guard('return after a change of language', comeBackTo, false)) reveal()
}

function reveal(): void {
  guard('lift the veil', () => window.qwLrOff?.())
}

/** True when it is on its way and will lift the veil itself. */
function comeBackTo(): boolean {
  const place = asRecord(session.readJson('qw_lang_ret'))
  session.remove('qw_lang_ret')
  if (!(Date.now() - Number(place.t ?? 0) < KEPT) || comeBack.splashOn()) return false
  if (place.id === 'screen-me' && comeBack.appMode()) {
    if (!byId('screen-me')?.classList.contains('active')) comeBack.openMe()
  } else if (place.id !== 'screen-cover') return false
  if (!target(place)) return false
  scroll(place)
  return true
}

/** The scroll offset that puts the language row where it was; the page may still be growing. */
function target({ vt, y }: Record<string, unknown>): number {
  const row = byId('home-lang-row')?.getBoundingClientRect()
  const offset = typeof vt === 'number' && row?.height ? row.top + window.scrollY - vt : Number(y)
  return Math.max(0, Math.round(offset) || 0)
}

function scroll(place: Record<string, unknown>, tries = 15, landed = 0): void {
  const to = target(place)
  window.scrollTo(0, to)
  const there = Math.abs(window.scrollY - to) <= 2
  if (tries <= 1 || (there && landed)) {
    reveal()
    return
  }
  const next = () => scroll(place, tries - 1, there ? 1 : 0)
  if (there) requestAnimationFrame(next)
  else setTimeout(next, 100)
}

/** The languages on offer and the default among them. */
function qwSiteLangs(): { list: readonly string[]; def: string } {
  const langs = guard('languages on offer', () => site.siteCfg()?.langs)
  const list = langs?.list.filter(code => LANGS.includes(code)) ?? []
  if (!langs || !list.length) return { list: LANGS, def: 'zh' }
  return { list, def: list.includes(langs.def) ? langs.def : list[0]! }
}

/**
 * Shows the languages on offer. A page in another one changes to the default, once in a session and only when the
 * device has stored that, so that it can never reload without end; a page in use is left alone.
 */
export function applyLangs(refresh: boolean): void {
  const { list, def } = qwSiteLangs()
  offer(list)
  const mark = `qw_lang_fix:${def}`
  if (list.includes(APP_LANG)) session.remove(mark)
  else if (refresh) return
  else if (session.read(mark) !== '1' && keeps(session, mark, '1') && keeps(local, 'qingwu_lang', def)) {
    window.location.reload()
  } else offer([...list, APP_LANG], true)
}

/** Whether a text was stored and can be read again. */
function keeps(box: typeof local, key: string, text: string): boolean {
  return box.write(key, text) && box.read(key) === text
}

function offer(list: readonly string[], always = false): void {
  for (const button of all('[data-lg]')) button.hidden = !list.includes(button.dataset.lg ?? '')
  const shown = always || list.length > 1
  for (const row of [byId('home-lang-row'), byId('me-lang-wrap')]) if (row) row.hidden = !shown
}
