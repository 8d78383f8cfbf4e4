/** From the filled form to the result: the chart is worked out, then drawn, then saved. */
import { ppAutoNameFor } from '../../archive/case_names.ts'
import { byId } from '../../base/dom.ts'
import type { Markup } from '../../base/html.ts'
import { ppTstOf, type TrueSolarResult } from '../../engine/adapter.ts'
import type { ChartInput, PlaceToken } from '../../engine/chart_input.ts'
import { qwHistLock, qwHistSync, setHistLock } from '../../shell/back_stack.ts'
import { qwFormClean } from '../../shell/form_baseline.ts'
import { activeScreen, show } from '../../shell/screens.ts'
import { segVal } from '../../shell/segments.ts'
import { appToast } from '../../shell/toast.ts'
import { pillarMode, ppFormHasPlace, ppFormIn, ppFormPlace, ppHuOn, select } from '../form/fields.ts'
import { ppFormHemiSet, ppFormSouth } from '../form/hemisphere.ts'
import { ppFormFav, ppFormRelV } from '../form/marks.ts'
import { ppGZUpdate } from '../form/pillars.ts'
import { ppLastPlaceSet } from '../form/place_default.ts'
import { ppEditModeOn } from '../form/preview.ts'
import { ppNameReqOK, ppPlaceReqShow } from '../form/required.ts'
import { afterPaint } from '../keep/after_paint.ts'
import { ppAutoSaveNow, ppInstantAutoSave } from '../keep/auto_save.ts'
import { findRecord, ppLeaveOK } from '../keep/shown.ts'
import { ppBadDateMsg } from '../keep/texts.ts'
import { renderPaiPan } from '../result/result.ts'
import {
  PP_FORM_SHOWN,
  PP_RESULT_GROUP,
  ppAutoName,
  ppEditingId,
  ppFamousView,
  ppFormRecId,
  ppLastInput,
  ppShownId,
  ppViewRec,
  setChart,
} from '../state.ts'
import { type CastDevice, type CastForm, castInput, castName } from './input_rules.ts'

/** The form's button. */
export function ppStartPaiPan(): void {
  if (!ppNameReqOK()) return
  if (!ppFormHasPlace()) {
    ppPlaceReqShow(true)
    return
  }
  ppLastPlaceSet()
  doPaiPan()
}

/** Casts the chart on the form; a famous person's is not saved. */
export function doPaiPan(famous = false): void {
  castForm({ famous })
}

export interface CastOptions {
  famous?: boolean
  /** Casts an instant chart for the place of the device. */
  device?: CastDevice & {
    /** What the place is called when there is no city. */
    name: string
    /** The city that stands for the device's time zone. */
    rep?: { val: PlaceToken; city: string }
    /** The record of the same instant chart, cast with less knowledge before. */
    again: string | null
  }
}

/** The cast itself. Settles when the chart is stored; null when the form holds none, and then nothing has changed. */
export function castForm({ famous = false, device }: CastOptions): Promise<unknown> | null {
  if (pillarMode()) {
    ppGZUpdate()
    return null
  }
  const before = ppFamousView
  setChart({ ppFamousView: famous })
  const opened = ppViewRec
  const edited = !opened && ppEditModeOn() ? findRecord(ppEditingId) : undefined
  const held = famous || opened || edited || device ? null : heldChart()
  const input = castInput(readForm(), { opened, edited, held, device })
  const chart = ppTstOf(input)
  if (!chart) {
    setChart({ ppFamousView: before })
    appToast(ppBadDateMsg())
    return null
  }

  input.name = castName(input, { opened, device, famous }, () => nextCase(input))
  if (device) {
    input.src = 'now'
    nameDevicePlace(chart, input, device)
  }
  setChart({ ppLastInput: input })
  const saved = famous ? notSaved() : device ? ppInstantAutoSave(device.again) : ppAutoSaveNow()
  return showCast(() => renderPaiPan(chart, input.name ?? '', input.gender ?? 0), saved)
}

/** The automatic name for a chart that was given none. */
export function nextCase(input: ChartInput): string {
  const name = ppAutoNameFor(ppLastInput, input, ppAutoName)
  setChart({ ppAutoName: name })
  return name
}

function notSaved(): Promise<Markup | string> {
  ppLeaveOK()
  return Promise.resolve('')
}

/** Counts the charts that were cast, so that what belongs to an earlier one is known to be late. */
export let casts = 0

/** Draws and shows the chart that has just become the last input; says then what became of its record. */
export function showCast(draw: () => void, saved: Promise<Markup | string>): Promise<unknown> {
  const mine = ++casts
  draw()
  setChart({ ppFormRecId: ppShownId ?? PP_FORM_SHOWN })
  showResult()
  if (PP_RESULT_GROUP.includes(activeScreen())) qwFormClean()
  return saved.then(text => {
    const long = text.toString().replace(/<.*?>/g, '').length > 30
    const tell = () => casts === mine && appToast(text, long ? 3400 : undefined)
    if (text) setTimeout(tell, 350)
  })
}

/** The browser looks through all fields at a new entry of its history, so the entry is written after the paint. */
function showResult(): void {
  const locked = qwHistLock
  setHistLock(true)
  try {
    show('screen-paipan-result')
  } finally {
    setHistLock(locked)
  }
  if (!locked) afterPaint(() => qwHistSync(activeScreen()))
}

function readForm(): CastForm {
  const { cal, ...form } = ppFormIn()
  return {
    ...form,
    ...ppFormPlace(),
    cal: cal === 'lunar' ? 'lunar' : 'solar',
    name: byId<HTMLInputElement>('pp-name')?.value ?? '',
    gender: segVal('gender') === '1' ? 1 : 0,
    prov: select('pp-prov')?.value ?? '',
    fav: ppFormFav,
    rel: ppFormRelV,
    hu: ppHuOn(),
    south: ppFormSouth,
  }
}

/** The chart that the form was filled from or last cast to. */
function heldChart(): ChartInput | null | undefined {
  return ppFormRecId === PP_FORM_SHOWN ? ppLastInput : findRecord(ppFormRecId)
}

function nameDevicePlace(
  { place }: TrueSolarResult,
  input: ChartInput,
  { name, rep }: NonNullable<CastOptions['device']>,
): void {
  if (place && !input.place) place.name = name
  if (place && rep && rep.val === input.place) place.est = rep.city
  const south = !!input.south && !input.place
  ppFormHemiSet(south, south)
}
