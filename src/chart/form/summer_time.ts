/** Daylight saving on the form: found by the birthplace's zone, and turned off or on by a tap on its note. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html, setHtml } from '../../base/html.ts'
import { qwAutoDst } from '../../engine/zones.ts'
import { chartFor } from '../state.ts'
import { pillarMode, ppFormClock, ppFormIn, ppHuOn, tick, ticked } from './fields.ts'
import { type ClockOffset, clockOffset, dstNote } from './place_texts.ts'
import { ppTstSync } from './preview.ts'

/** The birthplace's zone if it had daylight saving when that was last looked up, '' if not; null when nobody has looked. */
let found: string | null = null

function lookUp(): string | null {
  const clock = pillarMode() ? null : ppFormClock()
  if (!clock) return null
  const zone = ppFormIn().place.split('|')[4] || 'Asia/Shanghai'
  return qwAutoDst(zone, clock.y, clock.m, clock.d, clock.h, clock.mi) ? zone : ''
}

/**
 * Ticks daylight saving as the zone had it on the form's date and time. What the user has answered stays while the zone's own
 * finding does, but for a new chart (`afresh`).
 */
export function ppAutoDST(afresh = false): void {
  const now = lookUp()
  if (now === null) return
  if (afresh || now === '' || now !== found) tick('pp-dst', now !== '')
  found = now
  ppDstNoteSync(now !== '')
  ppTstSync()
}

/** What was found last, for `ppDstLoaded`. */
export const ppDstFound = () => found

/** The form was filled, with an answer that fits what was `found`; null for a chart of which nobody could say yet. */
export function ppDstLoaded(was = lookUp()): void {
  found = was
  ppDstNoteSync(!!found)
}

/** Writes the note; `detected`: the zone had daylight saving, whatever the tick says. An unknown hour needs none. */
function ppDstNoteSync(detected: boolean): void {
  const el = byId<HTMLButtonElement>('pp-dst-note')
  if (!el || pillarMode()) return
  const on = ticked('pp-dst')
  const offset = formOffset()
  const note = ppHuOn() ? null : dstNote(detected, on, offset)
  el.hidden = !note
  el.disabled = offset.localMean
  setHtml(el, note ?? html``)
}

/** A tap on the note corrects for daylight saving, or no longer does. */
function ppDstToggle(): void {
  if (pillarMode()) return
  found ??= lookUp()
  tick('pp-dst', !ticked('pp-dst'))
  ppDstNoteSync(true)
  ppTstSync()
}

function formOffset(): ClockOffset {
  const form = ppFormIn()
  const place = guard('offset', () => chartFor(form)?.place, null)
  return place ? clockOffset(place, form.place !== '') : { label: '', special: false, localMean: false }
}

actions('tap', { ppDstToggle })
