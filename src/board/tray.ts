/** The way to the board while people are gathered from lists: a button that shows itself for a moment. */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, setHtml } from '../base/html.ts'
import { qnT } from '../i18n/lang.ts'
import { icon } from '../shell/icons.ts'
import { modules, qwTrack } from '../shell/ports.ts'
import { activeScreen } from '../shell/screens.ts'
import { dbShow } from './people.ts'
import { DB } from './state.ts'

/** The screens with lists of saved charts. */
const DB_TRAY_HOSTS: readonly string[] = ['screen-records', 'screen-paipan']
const DB_TRAY_MS = 6000

let timer = 0

export function dbTrayGone(): void {
  clearTimeout(timer)
  byId('db-tray')?.remove()
  document.documentElement.classList.remove('qw-tray')
}

/** Shows how many there are; without `flash` only a button that is there already is kept up to date. */
export function dbTrayPill(flash = false): void {
  const n = DB.tray && !modules.qwModOff('duibi') ? DB.people.length : 0
  const now = byId('db-tray')
  if (!n || (!flash && !now)) {
    dbTrayGone()
    return
  }
  const pill = now ?? Object.assign(document.createElement('button'), { id: 'db-tray' })
  pill.dataset.tap = 'dbTrayGo'
  const host = byId(DB_TRAY_HOSTS.includes(activeScreen()) ? activeScreen() : 'screen-records')!
  if (pill.parentElement !== host) host.append(pill)
  const one = n === 1
  const label = one
    ? qnT('对比盘里有 1 位，再加一位就能对比', '1 person on the board; add one more to compare')
    : qnT(`去看对比盘（${n} 位）`, `Open the board (${n} people)`)
  pill.setAttribute('aria-label', label)
  const text = one
    ? qnT('对比 · 1 位（再加一位）', 'Compare · 1 (add one more)')
    : qnT(`对比 · ${n} 位`, `Compare · ${n}`)
  setHtml(pill, html`${icon('duibi')}<span>${text}</span>${icon('go')}`)
  document.documentElement.classList.add('qw-tray')
  if (!flash) return
  clearTimeout(timer)
  pill.classList.remove('out')
  timer = window.setTimeout(() => {
    pill.classList.add('out')
    timer = window.setTimeout(dbTrayGone, 300)
  }, DB_TRAY_MS)
}

actions('tap', {
  dbTrayGo() {
    qwTrack.feature('duibi_tray_open')
    dbTrayGone()
    dbShow()
  },
})
