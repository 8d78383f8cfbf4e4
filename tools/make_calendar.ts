/**
 * Packs the true moments of the solar terms and the published lunar months into `src/calendar/tables.data.ts`.
 * They are read from a folder with `solar-terms.tsv` and `lunar-months.tsv`, whose first line names the columns.
 *
 *     node tools/run.mjs tools/make_calendar.ts FOLDER            writes the table
 *     node tools/run.mjs tools/make_calendar.ts --check FOLDER    compares every row with what the app says
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { isDeepStrictEqual } from 'node:util'
import { DAY_MS, dateOfDay } from '../src/calendar/dates.ts'
import { lunarOf, monthDays, solarOf, yearStart } from '../src/calendar/lunar.ts'
import { sumOfWaves, sunAt, type Wave } from '../src/calendar/sun.ts'
import { QW_JQ_NAMES, termMoment } from '../src/calendar/terms.ts'
import { fitWaves } from './fit_waves.ts'

/** More waves make the table smaller (180: by 2 KB) and each year slower to compute, which a cold start feels. */
const WAVES = 120
/** Seconds. */
const EDGE = 3e-5

const SOURCES = `// made by tools/make_calendar.ts

/*
 * Facts only, no code or text. Solar terms: Sun's longitude by JPL DE431, clock by the published leap seconds and
 * Stephenson, Morrison and Hohenkerk (2016, 2020). Lunar months: as published until 1928 (after the table of
 * ytliu0/ChineseCalendar-python), then by the rule of GB/T 33661-2017. More in docs/data-sources.md.
 */
`

interface Term {
  year: number
  name: string
  seconds: number
}

interface Month {
  year: number
  month: number
  leap: boolean
  firstDay: number
  days: number
}

const [option = '', folder = option] = process.argv.slice(2)
if (!folder) throw new Error('Name the folder of the tables.')
const terms = rows('solar-terms.tsv').map(([year, , name, moment]): Term => {
  // the tables tell Beijing time
  return { year: Number(year), name: name!, seconds: Date.parse(`${moment!.replace(' ', 'T')}+08:00`) / 1000 }
})
const months = rows('lunar-months.tsv').map(([year, month, leap, date, days]): Month => {
  const firstDay = Date.parse(date!) / DAY_MS
  return { year: Number(year), month: Number(month), leap: leap === '1', firstDay, days: Number(days) }
})
if (option === '--check') check()
else make()

function rows(name: string): string[][] {
  const lines = readFileSync(join(folder, name), 'utf8').trim().split('\n')
  return lines.slice(1).map(line => line.split('\t'))
}

function make(): void {
  const firstYear = terms[0]!.year
  const seconds = terms.map(term => term.seconds)
  // 春分 is the sixth term of a year
  const ellipse = terms.map((_, i) => sunAt(firstYear + (i - 5) / 24))
  const waves = fitWaves(
    seconds.map((moment, i) => moment - ellipse[i]!),
    WAVES,
  )
  const rest = restOf(seconds, ellipse, waves)
  const years = lunarYears()

  writeFileSync(
    'src/calendar/tables.data.ts',
    `${SOURCES}
// what the terms are computed from (see sun.ts), and by how many seconds each of them comes later: base 36, i for none
export const FIRST_YEAR = ${firstYear}
export const WAVES: (readonly [number, number, number])[] = ${JSON.stringify(waves)}
export const REST = '${rest.map(seconds => digits(seconds + 18, 36)).join('')}'

// for each lunar year: how long after yearStart() it begins, the leap month, and its months, a bit set for 30 days
export const FIRST_LUNAR_YEAR = ${years[0]!.year}
export const NEW_YEARS = '${years.map(({ year, first }) => digits(first - yearStart(year), 36)).join('')}'
export const LEAPS = '${years.map(({ leap }) => digits(leap, 16)).join('')}'
export const LONG = '${years.map(({ long }) => digits(long, 32, 3)).join('')}'
// day numbers between which the months are known
export const FIRST_DAY = ${months[0]!.firstDay}
export const LAST_DAY = ${lastDay(months[months.length - 1]!)}
`,
  )
}

/** By how many seconds the moments come later than the app computes them. */
function restOf(seconds: readonly number[], ellipse: readonly number[], waves: Wave[]): number[] {
  // year by year, just as the app does it
  const added = ellipse.flatMap((_, i) => (i % 24 ? [] : sumOfWaves(waves, i, 24)))
  const computed = ellipse.map((moment, i) => moment + added[i]!)
  // engines differ in the last digit of a cosine, so none may lie on the edge between two seconds
  if (computed.some(moment => Math.abs(moment - Math.floor(moment) - 0.5) < EDGE)) {
    const [turns, size, phase] = waves[0]!
    waves[0] = [turns, size + 1, phase]
    return restOf(seconds, ellipse, waves)
  }
  return seconds.map((moment, i) => moment - Math.round(computed[i]!))
}

function lunarYears(): { year: number; first: number; leap: number; long: number }[] {
  const { year: firstYear, month: firstMonth, firstDay } = months[0]!
  // the months that the first year lacks are filled up with long ones; the app leaves them out again
  const missing = Array.from({ length: firstMonth - 1 }, (_, i): Month => {
    return { year: firstYear, month: i + 1, leap: false, firstDay: firstDay - 30 * (firstMonth - 1 - i), days: 30 }
  })
  const years = new Map<number, Month[]>()
  for (const month of [...missing, ...months]) years.set(month.year, [...(years.get(month.year) ?? []), month])
  return [...years].map(([year, all]) => ({
    year,
    first: all[0]!.firstDay,
    leap: all.find(month => month.leap)?.month ?? 0,
    long: all.reduce((bits, month, i) => bits | ((month.days - 29) << i), 0),
  }))
}

function lastDay({ firstDay, days }: Month): number {
  return firstDay + days - 1
}

function digits(n: number, base: number, length = 1): string {
  const text = n.toString(base).padStart(length, '0')
  if (!Number.isInteger(n) || n < 0 || text.length > length) throw new Error(`${n} does not fit`)
  return text
}

function check(): void {
  const faults: string[] = []
  for (const [i, { year, name, seconds }] of terms.entries()) {
    // the tables begin each year with 小寒, two terms before 立春
    const term = (i % 24) - 2
    if (termMoment(year, term) !== seconds * 1000 || QW_JQ_NAMES.at(term) !== name) faults.push(`${year} ${name}`)
  }
  for (const { year, month, leap, firstDay, days } of months) {
    const fits = Array.from({ length: days }, (_, i) => {
      const date = dateOfDay(firstDay + i)
      const lunar = lunarOf(date.y, date.m, date.d)
      const wanted = { year, month, leap, day: i + 1 }
      return isDeepStrictEqual(lunar, wanted) && isDeepStrictEqual(solarOf(wanted), date)
    })
    if (monthDays(year, month, leap) !== days || fits.includes(false)) faults.push(`month ${month} of ${year}`)
  }
  for (const fault of faults) console.error(`differs: ${fault}`)
  console.log(`${terms.length} terms and ${months.length} months compared, ${faults.length} differ`)
  if (faults.length) process.exitCode = 1
}
