/** The charts of the last inputs, found by comparing the inputs' fields: many times faster than by a key of text. */
import type { CoreChart, CoreInput } from './core_types.ts'

interface Entry {
  minute: number
  input: CoreInput
  chart: CoreChart
}

/** Charts that are kept; the oldest goes first. */
const QWC_CACHE_MAX = 2000

const byMinute = new Map<number, Entry[]>()
/** All entries as a ring, `oldest` being the next to go. */
let ring: Entry[] = []
let oldest = 0

export function cachedChart(input: CoreInput): CoreChart | undefined {
  return byMinute.get(minuteOf(input))?.find(entry => isSame(entry.input, input))?.chart
}

export function cacheChart(input: CoreInput, chart: CoreChart): void {
  const entry = { minute: minuteOf(input), input: { ...input }, chart }
  const gone = ring[oldest]
  if (gone) {
    const rest = byMinute.get(gone.minute)!.filter(other => other !== gone)
    if (rest.length) byMinute.set(gone.minute, rest)
    else byMinute.delete(gone.minute)
  }
  ring[oldest] = entry
  oldest = (oldest + 1) % QWC_CACHE_MAX
  const others = byMinute.get(entry.minute)
  if (others) others.push(entry)
  else byMinute.set(entry.minute, [entry])
}

export function clearCharts(): void {
  byMinute.clear()
  ring = []
  oldest = 0
}

/** A number that differs between most births; text fields count like numbers. */
function minuteOf({ y, m, d, h, mi }: CoreInput): number {
  return (((Number(y) * 12 + Number(m)) * 32 + Number(d)) * 24 + Number(h)) * 60 + Number(mi)
}

function isSame(a: CoreInput, b: CoreInput): boolean {
  return (
    a.y === b.y &&
    a.m === b.m &&
    a.d === b.d &&
    a.h === b.h &&
    a.mi === b.mi &&
    a.cal === b.cal &&
    a.leap === b.leap &&
    a.place === b.place &&
    a.dist === b.dist &&
    a.lng === b.lng &&
    a.tz === b.tz &&
    a.tzid === b.tzid &&
    a.dst === b.dst &&
    a.south === b.south &&
    a.fold === b.fold &&
    a.tst === b.tst &&
    a.gender === b.gender
  )
}
