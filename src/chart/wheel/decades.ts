/** The row above the wheels that jumps from decade to decade. */
import { actions } from '../../base/actions.ts'
import { all, byId } from '../../base/dom.ts'
import { html, setHtml } from '../../base/html.ts'
import { qwL3 } from '../../i18n/lang.ts'
import type { WheelColumn } from './column.ts'
import { DECADES, yearInDecade } from './wheel_rules.ts'

/** The wheel of years that the row belongs to. */
let years: WheelColumn | undefined

/** Shows the row for a wheel of years, and hides it for none. */
export function fillDecades(wheel: WheelColumn | undefined): void {
  years = wheel
  const row = byId('ws-dec')
  if (!row) return
  row.hidden = !wheel
  row.setAttribute('aria-label', qwL3('按年代跳转', 'Jump by decade'))
  const button = (decade: number) =>
    html`<button data-tap="wheelDecade" data-decade="${decade}" aria-label="${qwL3(`${decade} 年代`, `${decade}s`)}">${decade}s</button>`
  setHtml(row, html`${wheel && DECADES.map(button)}`)
}

/** Marks the decade of the year under the band and brings it into sight. */
export function markDecade(): void {
  const row = years && byId('ws-dec')
  const decade = String(Math.floor(shownYear() / 10) * 10)
  if (!row || row.querySelector('.on')?.getAttribute('data-decade') === decade) return
  for (const button of all('button', row)) {
    const on = button.dataset.decade === decade
    button.classList.toggle('on', on)
    const left = button.offsetLeft - row.offsetLeft
    const seen = left >= row.scrollLeft + 8 && left + button.offsetWidth <= row.scrollLeft + row.clientWidth - 8
    if (on && !seen) row.scrollLeft = left - (row.clientWidth - button.offsetWidth) / 2
  }
}

/** This year where the band shows no number. */
function shownYear(): number {
  return Number(years?.shown?.value) || new Date().getFullYear()
}

function toDecade(decade: number): void {
  if (!years) return
  const values = years.rows.map(row => row.value)
  const year = yearInDecade(decade, shownYear(), Number(values[0]), Number(values[values.length - 1]))
  const row = values.indexOf(String(year))
  if (row >= 0) years.roll(row - years.row)
}

actions('tap', { wheelDecade: el => toDecade(Number(el.dataset.decade)) })
