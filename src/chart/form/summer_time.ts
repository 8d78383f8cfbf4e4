/** Daylight saving on the form: found by the birthplace's zone, and turned off or on by a tap on its note. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import type { PlaceSummary } from '../../engine/adapter.ts'
import { qwAutoDst } from '../../engine/zones.ts'
import { ppUtcLab } from '../time_labels.ts'
import { pillarMode, ppFormClock, ppFormIn, tick, ticked } from './fields.ts'
import { formChart, ppTstSync } from './preview.ts'

/** Ticks daylight saving as the zone had it on the form's date and time. */
export function ppAutoDST(): void {
  const clock = pillarMode() ? null : ppFormClock()
  if (!clock) return
  const zone = ppFormIn().place.split('|')[4] || 'Asia/Shanghai'
  const found = !!qwAutoDst(zone, clock.y, clock.m, clock.d, clock.h, clock.mi)
  tick('pp-dst', found)
  ppDstNoteSync(found)
  ppTstSync()
}

/** Writes the note; `detected`: the zone had daylight saving, whatever the tick says. */
export function ppDstNoteSync(detected: boolean): void {
  const el = byId<HTMLButtonElement>('pp-dst-note')
  if (!el || pillarMode()) return
  const on = ticked('pp-dst')
  const offset = formOffset()
  const note = dstNote(detected, on, offset)
  el.hidden = !note
  el.disabled = offset.localMean
  el.dataset.dst = detected || on ? '1' : ''
  setHtml(el, note ?? html``)
}

/** Whether the note speaks of daylight saving, and not of the offset alone. */
export function ppDstNoted(): boolean {
  return !!byId('pp-dst-note')?.dataset.dst
}

/** A tap on the note corrects for daylight saving, or no longer does. */
function ppDstToggle(): void {
  if (pillarMode()) return
  tick('pp-dst', !ticked('pp-dst'))
  ppDstNoteSync(true)
  ppTstSync()
}

/** How the birthplace's clock stood from UTC. */
export interface ClockOffset {
  /** Such as UTC+8; empty when it is not known. */
  label: string
  /** It stood otherwise than it does there now. */
  special: boolean
  /** There was no standard time yet, so nothing to put forward either. */
  localMean: boolean
}

function formOffset(): ClockOffset {
  const form = ppFormIn()
  const place = guard('offset', () => formChart(form)?.place, null)
  return place ? clockOffset(place, form.place !== '') : { label: '', special: false, localMean: false }
}

export function clockOffset(place: Pick<PlaceSummary, 'mode' | 'off' | 'dst' | 'tz'>, chosen: boolean): ClockOffset {
  const { mode, off, dst, tz } = place
  return {
    label: ppUtcLab(off),
    special: chosen && !dst && tz !== null && tz * 60 !== off,
    localMean: mode === 'lmt',
  }
}

/** What is said about the clock at the birthplace; nothing when it was as usual. */
export function dstNote(detected: boolean, on: boolean, { label, special, localMean }: ClockOffset): Markup | null {
  if (localMean) return html`※ 当时当地用地方平时，已按出生地经度换算。`
  if (on) {
    return html`※ 出生地当时实行<b>夏令时</b>${label && `（${label}）`}，已自动校正 <span class="link">（点此取消）</span>`
  }
  if (detected) return html`※ 检测到夏令时但已被你取消校正，按表针时间直接排盘 <span class="link">（点此恢复）</span>`
  return special ? html`※ 当时当地使用 ${label}。` : null
}

actions('tap', { ppDstToggle })
