/** Whether two charts are the same: the rules behind saving a chart once. */
import { ppNameTidy } from '../base/text.ts'
import { ppTstModeOf, ppTstPinKey } from '../engine/birth_chart.ts'
import type { ChartInput } from '../engine/chart_input.ts'

type Given = ChartInput | null | undefined

const BIRTH = [
  'cal',
  'y',
  'm',
  'd',
  'h',
  'mi',
  'leap',
  'gender',
  'place',
  'dist',
  'dst',
  'gan',
  'zhi',
  'src',
  'south',
  'hu',
] as const

/** Values as they are compared: 8 equals "8", and false equals a missing field. */
function plain(value: unknown): string {
  if (Array.isArray(value)) return value.join('')
  return value == null || value === false ? '' : String(value)
}

/** Whether two charts hold the same birth data. Name, region, star and tags do not count. */
export function ppSameInput(a: Given, b: Given): boolean {
  if (!a || !b) return false
  return (
    BIRTH.every(key => plain(a[key]) === plain(b[key])) &&
    ppNpKey(a) === ppNpKey(b) &&
    ppTstPinKey(a) === ppTstPinKey(b)
  )
}

/** Whether two charts are the same one: of two with a date it does not matter which was found from its pillars. */
export function ppSameChart(a: Given, b: Given): boolean {
  if (!a || !b) return false
  if (!isDated(a) || !isDated(b)) return ppSameInput(a, b)
  return ppTstModeOf(a) === ppTstModeOf(b) && ppSameInput(withoutSource(a), withoutSource(b))
}

/** Whether a chart has a date, and not only pillars. */
export function isDated({ cal, y, m, d }: ChartInput): boolean {
  return cal !== 'ganzhi' && y != null && m != null && d != null
}

function withoutSource(input: ChartInput): ChartInput {
  const { gan, zhi, src, tstMode, ...rest } = input
  return rest
}

/** The key of a birthplace that is kept as a remark only; empty without one. */
function ppNpKey({ np }: ChartInput): string {
  return np ? [np.prov, np.place, np.dist].map(plain).join('#') : ''
}

const SOURCE = ['src', 'gan', 'zhi', 'np', 'tstMode'] as const

/** Gives an input the fields that tell where the record's chart came from, and takes those that the record lacks. */
export function ppSrcMirror(record: ChartInput, input: ChartInput): void {
  for (const key of SOURCE) {
    const value = record[key]
    if (value == null) delete input[key]
    else Object.assign(input, { [key]: Array.isArray(value) ? [...value] : value })
  }
}

/** Whether a chart differs from its record in anything that the form or the result can change. */
export function ppDiffers(record: ChartInput, input: ChartInput): boolean {
  return (
    !ppSameInput(record, input) ||
    ppNameTidy(record.name) !== ppNameTidy(input.name) ||
    !record.fav !== !input.fav ||
    (record.rel ?? '') !== (input.rel ?? '')
  )
}
