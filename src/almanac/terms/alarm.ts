/** Tells, while the app runs, that a solar term begins, and for three days that one has begun. */
import { guard } from '../../base/guard.ts'
import { html } from '../../base/html.ts'
import { asRecord, local } from '../../base/storage.ts'
import { jqNextTerm, jqSorted, type SolarTermEntry } from '../../calendar/terms.ts'
import { jqFmt, jqZoneInfo } from '../../engine/term_zone.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { appDialog, appDialogClose } from '../../shell/dialog.ts'
import { qwEscOpen } from '../../shell/overlays.ts'
import { modules } from '../../shell/ports.ts'
import { appToast } from '../../shell/toast.ts'
import { termNames } from './term_names.ts'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
/** Later than this after its moment, a term is told by the note alone. */
const LATE = HOUR / 6
const SEEN = 'qw_jq_seen'

let timer = 0
let dialogOpen = false
let openTerms: () => unknown

/** `open` leads to the solar terms. Called once. */
export function startAlarm(open: () => unknown): void {
  openTerms = open
}

export function qwJqAlarmOn(): boolean {
  return local.read('qw_jq_alarm') !== '0'
}

const isOff = () => !qwJqAlarmOn() || modules.qwModOff('huangli')

/** Sets the timer for the next term, when it begins within a day and a half; called again whenever that may have changed. */
export function jqAlarmInit(): void {
  clearTimeout(timer)
  if (isOff()) return
  const next = jqNextTerm()
  if (next.ms - Date.now() <= 36 * HOUR) waitFor(next)
}

/** Timers stand still while a computer sleeps: the clock is looked at every minute. */
function waitFor(term: SolarTermEntry): void {
  const left = term.ms - Date.now()
  timer =
    left > MINUTE
      ? window.setTimeout(() => waitFor(term), MINUTE)
      : window.setTimeout(() => jqAlarmFire(term), Math.max(0, left) + 300)
}

/** Whether something lies over the page: a dialog, a sheet, the splash. */
const isCovered = () => document.querySelector('.qw-splash-on') !== null || qwEscOpen().length > 0

/** Announces a term to whoever is there, once on this device; while something lies over the page it waits. */
export function jqAlarmFire(term: SolarTermEntry): void {
  if (isOff()) return
  const key = `${term.y}_${term.id}`
  const seen = asRecord(local.readJson(SEEN))
  const again = () => setTimeout(jqAlarmInit, 5000)
  const isDone = seen.alarm === key || document.hidden
  if (isDone || Date.now() - term.ms > LATE) {
    // a device that slept may say in a moment that somebody is back, which brings the note by itself
    if (!isDone) jqNoteSoon()
    again()
    return
  }
  if (isCovered()) {
    setTimeout(() => jqAlarmFire(term), 30_000)
    return
  }
  local.writeJson(SEEN, { ...seen, alarm: key })
  guard('solar-term alarm', () => void announce(term))
  again()
}

async function announce(term: SolarTermEntry): Promise<void> {
  const texts = qnEn() ? null : await import('./shown_term.ts').catch(() => null)
  const { tz, label, south } = jqZoneInfo(qnEn())
  const { name, en, otherTag } = termNames(term)
  dialogOpen = true
  const answer = await appDialog({
    type: 'info',
    icon: 'cal',
    title: qnT(`此刻交节 · ${name}`, `Solar term now · ${en}`),
    message: html`<p><b class="num">${jqFmt(term.ms, tz).time}</b> · ${label}</p>${south && html`<p>${otherTag}</p>`}${
      texts && html`<p>${texts.jqShown(term).info.intro}</p>`
    }`,
    cancelValue: true,
    buttons: [
      { label: qnT('看节气', 'View terms'), value: 'go' },
      { label: '知道了', value: true, primary: true },
    ],
  })
  dialogOpen = false
  if (answer === 'go' && !modules.qwModOff('huangli')) openTerms()
}

/** The almanac is taken down: its announcement goes too. */
export function closeAlarm(): void {
  if (dialogOpen && modules.qwModOff('huangli')) appDialogClose(false)
}

let noteTimer = 0

function jqNoteSoon(tries?: number): void {
  clearTimeout(noteTimer)
  noteTimer = window.setTimeout(() => jqTodayNote(undefined, tries), 3000)
}

/** Says which term has begun within the last three days; it waits a minute for other messages and dialogs to go. */
export function jqTodayNote(now = Date.now(), tries = 20): void {
  clearTimeout(noteTimer)
  if (isOff()) return
  if (isCovered() || document.querySelector('#app-toast.show')) {
    if (tries) jqNoteSoon(tries - 1)
    return
  }
  const year = new Date(now).getFullYear()
  const term = jqSorted(year - 1, year).find(({ ms }) => ms < now && now - ms < 72 * HOUR)
  if (!term) return
  const { tz, south } = jqZoneInfo(qnEn())
  const { name, en, otherTag } = termNames(term)
  const at = jqFmt(term.ms, tz)
  const today = jqFmt(now, tz).date === at.date
  appToast(
    qnT(
      `${today ? '今日' : at.md} ${at.time} 已交 ${name}${south ? `（${otherTag}）` : ''}`,
      `${en} began ${today ? 'today' : `on ${at.date}`} at ${at.time}`,
    ),
  )
}
