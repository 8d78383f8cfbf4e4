/**
 * Keeps the lines of the next weeks' holidays on the device, so that home has today's from its first paint on. A line that
 * is new comes when home is opened again: it would push the tiles away from under a thumb.
 */
import { html } from '../../base/html.ts'
import { local } from '../../base/storage.ts'
import { addDays, localDay } from '../../calendar/dates.ts'
import { APP_LANG, qnT } from '../../i18n/lang.ts'
import { icon } from '../../shell/icons.ts'
import { patch } from '../../shell/patch.ts'
import { qwOnShowAdd } from '../../shell/screens.ts'
import { dayText } from './day_text.ts'
import { drawHoliday, HOLIDAY_LINES } from './holiday_line.ts'
import { qwTodayCfg } from './today_card.ts'

/** How far ahead, in days. */
const AHEAD = 60

/** Reads the holidays that are in force. */
export function keepHolidays(): void {
  import('../../almanac/holidays/holidays.ts').then(keep, () => {})
}

function keep({ hlHolName, hlHolOn }: typeof import('../../almanac/holidays/holidays.ts')): void {
  const lines: Record<string, string> = {}
  const line = document.createElement('p')
  for (let ahead = 0; ahead < AHEAD && qwTodayCfg().hol; ahead++) {
    const { y, m, d } = addDays(localDay(), ahead)
    const [first] = hlHolOn(y, m, d)
    if (!first) continue
    const kind = first.off ? qnT('放假', 'Day off') : qnT('调休上班', 'Working day')
    patch(
      line,
      html`${icon('hol')}<span>${qnT(first.zh, first.en)}<span class="soft"> · ${kind} · ${hlHolName(first.rg)}</span></span>${icon('go', 'go')}`,
    )
    lines[dayText(new Date(y, m - 1, d), APP_LANG)] = line.innerHTML
  }
  local.writeJson(HOLIDAY_LINES, lines)
}

/** Called once. */
export function startHolidays(): void {
  qwOnShowAdd(id => id === 'screen-cover' && drawHoliday())
}
