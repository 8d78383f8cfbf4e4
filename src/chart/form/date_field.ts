/** Date and time on the form: the lists of months and days, the leap month, and the text that shows them. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, setHtml } from '../../base/html.ts'
import { EN_MONTHS } from '../../i18n/en_names.ts'
import { qnT } from '../../i18n/lang.ts'
import { changed, wheelLock, wheelSyncCol, wsCfg, wsDefer } from '../wheel/wheel.ts'
import {
  dateText,
  type FormCalendar,
  LUNAR_D,
  LUNAR_M,
  leapNote,
  leapOffered,
  noSuchDay,
  skippedText,
} from './date_rules.ts'
import { ppFormClock, ppFormIn, ppHuOn, select, tick } from './fields.ts'
import { ppTstSync, ppWsGzKick } from './preview.ts'
import { ppAutoDST } from './summer_time.ts'

/** Fills a select with values and labels. The chosen value stays where the new list has it, else the first is chosen. */
export function fill(id: string, options: readonly (readonly [value: number, label: string])[]): void {
  const list = select(id)
  if (!list) return
  const { value } = list
  setHtml(list, html`${options.map(([key, label]) => html`<option value="${key}">${label}</option>`)}`)
  if (options.some(([key]) => String(key) === value)) list.value = value
}

/** The whole numbers from one to the other with their labels. */
export function numbers(from: number, to: number, label: (n: number) => string): [number, string][] {
  return Array.from({ length: to - from + 1 }, (_, i) => [from + i, label(from + i)])
}

/** Offers the months and days of a calendar. */
export function ppFillMD(lunar: boolean): void {
  const month = (n: number) => (lunar ? qnT(LUNAR_M[n - 1]!, `M${n}`) : qnT(`${n}月`, EN_MONTHS[n - 1]!))
  fill('pp-m', numbers(1, 12, month))
  fill(
    'pp-d',
    numbers(1, lunar ? 30 : 31, n => qnT(lunar ? LUNAR_D[n - 1]! : `${n}日`, String(n))),
  )
}

/** Lets the tick for a leap month fit the chosen month, and says what it means there. */
export function ppLeapSync(): void {
  const { cal, y, m } = ppFormIn()
  const lunar = cal === 'lunar'
  const offered = lunar && leapOffered(y, m)
  const box = byId<HTMLInputElement>('pp-leap')
  if (box) box.disabled = lunar && !offered
  if (lunar && !offered) tick('pp-leap', false)
  const note = byId('pp-leap-note')
  if (!note) return
  note.hidden = !lunar
  if (lunar) setHtml(note, leapNote(y, m))
}

/** Writes date and time as text, with all that hangs on them. */
export function ppSyncDateTxt(): void {
  if (wsDefer('ppDate', ppSyncDateTxt)) return
  const form = ppFormIn()
  const text = byId('pp-date-txt')
  if (text && form.cal !== 'ganzhi') text.textContent = dateText(form.cal, form, ppHuOn() ? null : form)
  dateFault()
  ppTstSync()
}

/** Says under the date when there is no such day, and how a time is read that the birthplace's clocks skipped. */
export function dateFault(): void {
  const note = byId('pp-date-bad')
  if (!note) return
  const form = ppFormIn()
  const clock = ppFormClock()
  const cal: FormCalendar = form.cal === 'lunar' ? 'lunar' : 'solar'
  const zone = form.place.split('|')[4] ?? ''
  const text = clock ? (ppHuOn() ? '' : skippedText(zone, clock)) : noSuchDay(cal, form)
  note.className = clock ? 'note' : 'bad'
  note.hidden = !text
  if (note.textContent !== text) note.textContent = text
}

// ---- The unknown hour ----

/** Sets whether the hour is unknown; the form then stands at noon. `quiet` leaves the date's text to the caller. */
export function ppHuSet(on: boolean, quiet = false): void {
  const before = ppHuOn()
  tick('pp-hu', on)
  if (on) {
    choose('pp-h', '12')
    choose('pp-mi', '0')
  }
  ppHuSheetSync()
  if (before !== on && !quiet) ppSyncDateTxt()
}

function choose(id: string, value: string): void {
  const list = select(id)
  if (!list?.length || list.value === value) return
  list.value = value
  changed(list)
}

/** Shows the tick below the wheels of date and time, and locks those of hour and minute while it is set. */
export function ppHuSheetSync(): void {
  const row = byId('ws-hu')
  const box = byId<HTMLInputElement>('ws-hu-cb')
  if (row) row.hidden = !wsCfg?.gzRow
  if (box) box.checked = ppHuOn()
  if (wsCfg?.gzRow) wheelLock(ppHuOn() ? ['pp-h', 'pp-mi'] : [])
}

actions('change', {
  ppHuWheelToggle: box => {
    ppHuSet((box as HTMLInputElement).checked)
    ppAutoDST()
    for (const i of wsCfg?.ids.keys() ?? []) wheelSyncCol(i)
    ppWsGzKick()
  },
})
