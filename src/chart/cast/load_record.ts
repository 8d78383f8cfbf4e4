/** Opens a saved chart: fills the form from it, then casts it for viewing or leaves it there for editing. */
import type { ChartRecord } from '../../archive/record.ts'
import { enteredPillars } from '../../archive/summary.ts'
import { byId } from '../../base/dom.ts'
import { ppTstIsGz } from '../../engine/adapter.ts'
import { qnT } from '../../i18n/lang.ts'
import { qwFormClean } from '../../shell/form_baseline.ts'
import { show } from '../../shell/screens.ts'
import { setSeg } from '../../shell/segments.ts'
import { appToast } from '../../shell/toast.ts'
import { ppLeapSync, ppSyncDateTxt } from '../form/date_field.ts'
import { FORM_YEARS } from '../form/date_rules.ts'
import { select, tick } from '../form/fields.ts'
import { buildPPSelects, ppCalSet } from '../form/form.ts'
import { ppFormHemiSet } from '../form/hemisphere.ts'
import { ppHuSet } from '../form/hour_tick.ts'
import { ppFormMarksSet, qwRelRender } from '../form/marks.ts'
import { ppGZHemiSet, ppGZPreFor, ppGZSet, ppGZUpdate } from '../form/pillars.ts'
import { ppSyncPlaceTxt } from '../form/place_field.ts'
import { ppDstNoteSync } from '../form/summer_time.ts'
import { ppSetEditMode } from '../keep/edit_mode.ts'
import { ppLeaveGuard } from '../keep/leave_guard.ts'
import { findRecord } from '../keep/shown.ts'
import { chartCalls } from '../ports.ts'
import { setChart } from '../state.ts'
import { doPaiPan } from './cast.ts'
import { ppFormPlaceLoad } from './load_place.ts'
import { ppPillarOnly } from './pillar_cast.ts'

/** Opens the chart with this id; with `edit` on the form. */
export function ppLoadRecord(id: string, edit = false): void {
  if (!ppLeaveGuard(() => ppLoadRecord(id, edit))) open(id, edit)
  qwFormClean()
}

function open(id: string, edit: boolean): void {
  const saved = findRecord(id)
  const record = saved ?? chartCalls.openFamous(id)
  if (!record) return
  const cal = edit && ppTstIsGz(record) ? 'ganzhi' : (record.cal ?? 'solar')
  const { from, to } = FORM_YEARS
  const year = Number(record.y)
  if (cal !== 'ganzhi' && year && !(year >= from && year <= to)) {
    const text = qnT(
      `这条记录的年份（${record.y}）超出可排范围（${from}–${to}），暂时无法打开`,
      `This record's year (${record.y}) is outside the supported range (${from}–${to}) and cannot be opened`,
    )
    appToast(text, 3200)
    return
  }
  fillForm(record, cal)
  setChart({ ppFormRecId: saved ? id : null, ppEditingId: edit ? id : null })
  ppSetEditMode(edit ? record : null)
  if (edit) {
    if (saved && cal !== 'ganzhi') ppGZPreFor(id)
    show('screen-paipan')
    return
  }
  setChart({ ppViewRec: saved ?? null })
  try {
    if (cal === 'ganzhi') {
      setChart({ ppFamousView: false })
      ppPillarOnly(record)
    } else {
      doPaiPan(!saved)
    }
  } finally {
    setChart({ ppViewRec: null })
  }
}

function fillForm(record: ChartRecord, cal: NonNullable<ChartRecord['cal']>): void {
  const { id, np } = record
  buildPPSelects()
  qwRelRender()
  const name = byId<HTMLInputElement>('pp-name')
  if (name) name.value = record.name ?? ''
  ppFormMarksSet(record)
  setSeg('gender', record.gender ? 1 : 0)
  const pillars = cal === 'ganzhi'
  ppGZHemiSet(pillars && record.south === true, true)
  ppCalSet(cal)
  if (pillars) {
    ppHuSet(false, true)
    ppFormPlaceLoad(id, np ? { ...np, dst: false } : record)
    ppGZSet(enteredPillars(record), Number(record.y) || 0)
    ppGZUpdate()
  } else {
    fillDate(record)
    ppFormPlaceLoad(id, record)
  }
  const south = !pillars && record.south === true && !record.place
  ppFormHemiSet(south, south)
  ppSyncDateTxt()
  ppSyncPlaceTxt()
  ppDstNoteSync(!!record.dst)
}

function fillDate(record: ChartRecord): void {
  // it sets the time to noon, so the record's own comes after it
  ppHuSet(!!record.hu, true)
  for (const key of ['y', 'm', 'd', 'h', 'mi'] as const) {
    const list = select(`pp-${key}`)
    if (list && record[key] != null) list.value = String(record[key])
  }
  ppLeapSync()
  tick('pp-leap', !!record.leap)
}
