/** The tick for an unknown hour: below the wheels of date and time, kept in the form. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { changed, wheelLock, wheelSyncCol, wsCfg } from '../wheel/wheel.ts'
import { ppSyncDateTxt } from './date_field.ts'
import { ppHuOn, select, tick } from './fields.ts'
import { ppWsGzKick } from './preview.ts'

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
    for (const i of wsCfg?.ids.keys() ?? []) wheelSyncCol(i)
    ppWsGzKick()
  },
})
