/** Which record a chart belongs to, and what a record becomes when a chart is written over it. */
import { ppIsCaseName, ppIsInstantName } from '../../archive/names.ts'
import type { ChartRecord } from '../../archive/record.ts'
import { isDated, ppSameChart, ppSameInput } from '../../archive/same_chart.ts'
import { enteredPillars, ppRecPillars } from '../../archive/summary.ts'
import { ppNameKey, ppNameTidy } from '../../base/text.ts'
import { ymd } from '../../calendar/date_text.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import { inputOf } from '../../engine/record_input.ts'
import { solarDay } from '../form/date_rules.ts'

/** The record that holds a chart already: one of its name, or of any name while the chart has an automatic one. */
export function sameRecord(
  input: ChartInput,
  records: readonly ChartRecord[],
  autoNamed: boolean,
): ChartRecord | undefined {
  // the day alone rules out nearly all of some thousand records, and is quickly compared
  const text = (value: unknown) => String(value ?? '')
  const [y, m, d] = [input.y, input.m, input.d].map(text)
  const sameDay = (other: ChartRecord) => text(other.d) === d && text(other.m) === m && text(other.y) === y
  const same = records.filter(record => sameDay(record) && ppSameChart(inputOf(record), input))
  const key = ppNameKey(input.name)
  return same.find(record => ppNameKey(record.name) === key) ?? (autoNamed ? same[0] : undefined)
}

/** The instant chart that was saved for this minute. */
export function instantRecord(input: ChartInput, records: readonly ChartRecord[]): ChartRecord | undefined {
  return records.find(
    record =>
      record.src === 'now' &&
      ppIsInstantName(record.name) &&
      (record.cal ?? 'solar') === 'solar' &&
      (['y', 'm', 'd', 'h', 'mi'] as const).every(key => Number(record[key]) === Number(input[key])),
  )
}

/** An instant chart cast again, now that more is known about the place: its name and its marks stay. */
export function instantAgain(record: ChartRecord, input: ChartInput): ChartRecord {
  const { name, fav, rel, ...cast } = input
  const kept: Record<string, unknown> = { ...record }
  // a place replaces what stood in for it, and the other way round
  for (const key of ['prov', 'place', 'dist', 'dst', 'south', 'tzid', 'lng', 'lat']) delete kept[key]
  return { ...(kept as unknown as ChartRecord), ...copyOf(cast) }
}

/**
 * A record with another chart in it. Its notes stay, what changed rules have done to it, and further relation tags while
 * the first one is the same; everything else is the chart's.
 */
export function writtenOver(record: ChartRecord, input: ChartInput): ChartRecord {
  const written: ChartRecord = { ...copyOf(input), id: record.id }
  if ('notes' in record) written.notes = record.notes
  const { rel, rels, fixLog } = record
  if (fixLog) written.fixLog = fixLog
  if (rel && rel === input.rel && Array.isArray(rels) && rels.length > 1 && rels[0] === rel) written.rels = [...rels]
  return written
}

/**
 * A changed chart and its record, which was changed elsewhere since: what is still as it was `before` is the record's. Of the
 * birth the gender stands for itself, all else counts as a whole.
 */
export function joined(input: ChartInput, before: ChartInput, record: ChartInput): ChartInput {
  const { name, fav, rel, gender } = input
  const chart = ppSameInput({ ...before, gender }, input) ? { ...record, name, fav, rel, gender } : { ...input }
  if (gender === before.gender) chart.gender = record.gender
  if (ppNameTidy(name) === ppNameTidy(before.name)) chart.name = record.name
  if (!fav === !before.fav) chart.fav = record.fav
  if ((rel ?? '') === (before.rel ?? '')) chart.rel = record.rel
  return chart
}

/** The record as it was before a change, with the notes that it has now. */
export function changedBack(record: ChartRecord, before: ChartRecord): ChartRecord {
  const { notes, ...restored } = before
  return 'notes' in record ? { ...restored, notes: record.notes } : restored
}

/** Whether saving would take the birth date from a record and leave its pillars alone. */
export function losesDate(record: ChartRecord, input: ChartInput): boolean {
  return input.cal === 'ganzhi' && isDated(record)
}

/** Whether a chart that was entered over a record is somebody else's: the name that was given is another, and so is the day. */
export function isSomebodyElse(record: ChartInput, input: ChartInput): boolean {
  const { name } = record
  const given = ppNameTidy(name) !== '' && !ppIsCaseName(name) && !ppIsInstantName(name)
  if (!given || ppNameKey(name) === ppNameKey(input.name)) return false
  const dated = record.cal !== 'ganzhi' && input.cal !== 'ganzhi'
  const [before, now] = [record, input].map(dated ? birthday : dayPillars)
  return !!now && now !== before
}

/** The day of a chart with a date; nothing for a day that never was. */
function birthday({ cal, y = 0, m = 0, d = 0, leap = false }: ChartInput): string | null {
  const day = solarDay(cal === 'lunar' ? 'lunar' : 'solar', { y, m, d, leap })
  return day && ymd(day)
}

/** The pillars of year, month and day: all that can be compared with a chart that has no date. */
function dayPillars(input: ChartInput): string | undefined {
  const pillars = input.cal === 'ganzhi' ? enteredPillars(input) : ppRecPillars(input)
  return pillars?.slice(0, 3).join()
}

/** A chart without any part in common with the original. */
export function copyOf<T extends ChartInput>(input: T): T {
  return JSON.parse(JSON.stringify(input)) as T
}

/** Whether the calendar has the date of a chart; one that is known by its pillars alone needs none. */
export function ppInputDateOK({ cal = 'solar', y = 0, m = 0, d = 0, leap = false }: ChartInput): boolean {
  return cal === 'ganzhi' || !y || solarDay(cal, { y, m, d, leap }) !== null
}
