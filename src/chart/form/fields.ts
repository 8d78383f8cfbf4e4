/** What the chart form holds. Its selects and ticks are the only place where that stands; everything visible follows them. */
import { byId } from '../../base/dom.ts'
import type { DateFace } from '../../calendar/dates.ts'
import type { ChartInput, DistrictToken, PlaceToken } from '../../engine/chart_input.ts'
import { segVal, setSeg } from '../../shell/segments.ts'
import { type FormCalendar, type FormDate, solarDay } from './date_rules.ts'

export function select(id: string): HTMLSelectElement | null {
  return byId<HTMLSelectElement>(id)
}

export function ticked(id: string): boolean {
  return !!byId<HTMLInputElement>(id)?.checked
}

export function tick(id: string, on: boolean): void {
  const box = byId<HTMLInputElement>(id)
  if (box) box.checked = on
}

/** Whether the user enters pillars in place of a date. */
export function pillarMode(): boolean {
  return segVal('cal') === 'ganzhi'
}

/** Whether the hour of birth is unknown. */
export function ppHuOn(): boolean {
  return ticked('pp-hu')
}

/** Whether a birthplace is chosen. */
export function ppFormHasPlace(): boolean {
  return !!select('pp-place')?.value
}

export interface FormReading extends FormDate {
  cal: FormCalendar | 'ganzhi'
  h: number
  mi: number
  place: PlaceToken
  dist: DistrictToken
  dst: boolean
}

export function ppFormIn(): FormReading {
  const number = (id: string, otherwise = 0) => {
    const text = select(id)?.value ?? ''
    return text && Number.isFinite(Number(text)) ? Number(text) : otherwise
  }
  return {
    cal: (segVal('cal') ?? 'solar') as FormReading['cal'],
    y: number('pp-y'),
    m: number('pp-m'),
    d: number('pp-d'),
    h: number('pp-h', 12),
    mi: number('pp-mi'),
    leap: ticked('pp-leap'),
    place: select('pp-place')?.value ?? '',
    dist: select('pp-dist')?.value ?? '',
    dst: ticked('pp-dst'),
  }
}

/** The form's date and time on the birthplace's clock; null for a date that does not exist. */
export function ppFormClock(): DateFace | null {
  const form = ppFormIn()
  const day = solarDay(form.cal === 'lunar' ? 'lunar' : 'solar', form)
  return day && { ...day, h: form.h, mi: form.mi, s: 0 }
}

/** The birthplace of the record that was loaded into the form: as the selects took it, and as the record has it. */
export interface LoadedPlace {
  id: string
  place: PlaceToken
  dist: DistrictToken
  recPlace: PlaceToken
  recDist: DistrictToken
}
let ppLoadBase: LoadedPlace | null = null

export function setLoadBase(base: LoadedPlace | null): void {
  ppLoadBase = base
}

/** The form's birthplace. While it is the one that a record brought, its own tokens are given, so that they stay as they are. */
export function ppFormPlace(): Required<Pick<ChartInput, 'place' | 'dist'>> {
  const { place, dist } = ppFormIn()
  if (!ppLoadBase || ppLoadBase.place !== place) return { place, dist }
  return { place: ppLoadBase.recPlace, dist: ppLoadBase.dist === dist ? ppLoadBase.recDist : dist }
}

/** Whether the birthplace is that of somebody who was loaded into the form, and not one that was chosen there. */
export function ppPlaceLoaded(): boolean {
  const { place, dist } = ppFormIn()
  return !!ppLoadBase?.id && ppLoadBase.place === place && ppLoadBase.dist === dist
}

// ---- The hemisphere of a chart without a birthplace ----

/** The chart is cast for the southern hemisphere when it has no birthplace. */
export let ppFormSouth = false
let ppFormHemiOn = false

/** Sets the hemisphere, and with `offered` whether the form shows the switch for it: only where such a chart comes from a record. */
export function ppFormHemiSet(south: boolean, offered = ppFormHemiOn): void {
  ppFormSouth = south
  ppFormHemiOn = offered
  setSeg('fhemi', south ? 's' : 'n')
  ppFormHemiSync()
}

export function ppFormHemiSync(): void {
  const control = byId('pp-fhemi')
  if (control) control.hidden = !ppFormHemiOn || pillarMode() || ppFormHasPlace()
}
