/** The chart to be, shown while the form is filled in: its time, its pillars, and the same below the wheels. */
import { seeRecord } from '../../archive/store.ts'
import { actions, tapAction } from '../../base/actions.ts'
import { all, byId } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { ppTstIsGz } from '../../engine/birth_chart.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import { wxColor } from '../../engine/elements.ts'
import { qnT } from '../../i18n/lang.ts'
import { icon } from '../../shell/icons.ts'
import { columnsHtml } from '../pillar_markup.ts'
import { chartCalls } from '../ports.ts'
import { chartFor, ppEditingId, ppEditModeOn } from '../state.ts'
import { wsCfg, wsDefer } from '../wheel/wheel.ts'
import { noSuchDay } from './date_rules.ts'
import { pillarMode, ppFormHasPlace, ppFormIn, ppFormPlace, ppFormSouth, ppHuOn, select } from './fields.ts'
import { dayMaster, type FormPreview, hourWarning, timeTexts, wheelRow, whole } from './preview_texts.ts'

/** The time basis that the record being edited is pinned to, unless it was found from its pillars. */
function ppEditTstPin(): ChartInput['tstMode'] {
  if (!ppEditModeOn()) return undefined
  const record = seeRecord(ppEditingId)
  return ppTstIsGz(record) ? undefined : record?.tstMode
}

/** What the form's chart will be; null while it has neither a birthplace nor an hour in daylight saving, or no such date. */
function ppFormCalc(): FormPreview | null {
  const { cal, y, m, d, h, mi, leap, dst } = ppFormIn()
  const { place, dist } = ppFormPlace()
  if (cal === 'ganzhi' || !(place || (dst && !ppHuOn())) || !y || !m || !d) return null
  const input: ChartInput = { cal, y, m, d, h, mi, leap, dst, prov: select('pp-prov')?.value ?? '', place }
  if (place) input.dist = dist
  else if (ppFormSouth) input.south = true
  const pin = ppEditTstPin()
  if (pin) input.tstMode = pin
  const t = chartFor(input)
  if (!t?.place) return null
  return { t: { ...t, place: t.place }, hu: ppHuOn(), g: place ? t.core.gz : null }
}

const preview = () => guard('form preview', ppFormCalc, null)

/** Draws the chart's time under the birthplace, and its pillars. */
export function ppTstSync(): void {
  if (wsDefer('ppTst', ppTstSync)) return
  const now = preview()
  const texts = now && guard('form time', () => timeTexts(now), null)
  line('pp-tst', texts && html`${texts.line}\u00a0${infoButton()}`)
  line('pp-tst-lng', texts?.detail)
  line('pp-tst-hour', now && guard('double hour', () => hourWarning(now), null))
  ppPvSync(now?.g && (now.hu ? [...now.g.slice(0, 3), '—'] : now.g))
}

function line(id: string, text: Markup | null | undefined): void {
  const el = byId(id)
  if (!el) return
  el.hidden = !text
  setHtml(el, text ?? html``)
}

function infoButton(): Markup {
  const open = String(!byId('pp-tst-more')?.hidden)
  const label = qnT('真太阳时说明', 'About true solar time')
  return html`<button class="pp-info" data-tap="ppTstMore" aria-controls="pp-tst-more" aria-expanded="${open}" aria-label="${label}">${icon('info')}</button>`
}

/** Opens or closes the details about the chart's time. */
function ppTstMore(show = !!byId('pp-tst-more')?.hidden): void {
  const panel = byId('pp-tst-more')
  if (panel) panel.hidden = !show
  const link = byId('pp-tst-kb')
  if (link) link.hidden = !tapAction('showKB')
  for (const button of all('[aria-controls="pp-tst-more"]')) button.setAttribute('aria-expanded', String(show))
}

/** Draws the row of pillars at the top. While the user enters pillars, these are shown. */
export function ppPvSync(given?: readonly string[] | null): void {
  const entered = pillarMode()
  const pillars = (entered ? guard('entered pillars', () => chartCalls.ppGZGet().p, []) : given) ?? []
  const complete = whole(pillars)
  const row = byId('pp-gzpv')
  if (row) {
    row.hidden = !complete
    setHtml(row, complete ? columnsHtml(complete, html``) : html``)
    if (complete) row.dataset.gz = complete.join(' ')
    else delete row.dataset.gz
  }
  const slots = byId('pp-pv-ph')
  if (slots) {
    slots.hidden = !!complete
    setHtml(slots, complete ? html`` : columnsHtml(pillars, html`<i class="none">·</i><i class="none">·</i>`))
  }
  const master = dayMaster(pillars[2])
  const badge = byId('pp-pv-dm')
  if (badge) {
    setHtml(badge, master ? html`<span lang="zh-Hans">${master.stem}</span>${master.name.slice(1)}` : html`—`)
    badge.classList.toggle('none', !master)
    badge.style.background = master ? wxColor(master.stem) : ''
  }
  const hint = byId('pp-pv-hint')
  const needed = !entered && !complete && !ppFormHasPlace()
  if (hint) hint.textContent = needed ? qnT('待选出生地', 'Needs place') : qnT('随输入变化', 'Live')
}

/** The row below the wheels as it was last drawn. */
let drawn = ''
let kick = 0

/** Draws the pillars below the wheels of date and time; other wheels have no such row. */
export function ppWsGzSync(): void {
  const row = byId('ws-gz')
  if (!row) return
  if (!wsCfg?.gzRow) {
    row.hidden = true
    setHtml(row, html``)
    drawn = ''
    return
  }
  const now = preview()
  const form = ppFormIn()
  const missing = ppFormHasPlace() && form.cal !== 'ganzhi' && noSuchDay(form.cal, form)
  const markup = wheelRow(now, missing || qnT('选好出生地后显示四柱', 'Choose a birthplace to see the pillars'))
  if (drawn === markup.toString() && !row.hidden) return
  drawn = markup.toString()
  row.hidden = false
  row.classList.toggle('none', !now?.g)
  if (now?.g) row.dataset.gz = now.hu ? `${now.g.slice(0, 3).join(' ')} —` : now.g.join(' ')
  else delete row.dataset.gz
  setHtml(row, markup)
}

/** The same a moment later: a wheel that turns changes the form again and again. */
export function ppWsGzKick(): void {
  if (!wsCfg?.gzRow) return
  clearTimeout(kick)
  kick = window.setTimeout(ppWsGzSync, 120)
}

actions('tap', { ppTstMore: () => ppTstMore() })
