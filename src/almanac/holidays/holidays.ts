/** Public holidays and make-up working days of a date, in the regions that are shown. */
import { guard } from '../../base/guard.ts'
import { two } from '../../base/text.ts'
import { QC } from '../../cloud/client.ts'
import type { HolidaySpan, HolidayYear } from '../../cloud/site_config.ts'
import { qnT } from '../../i18n/lang.ts'
import { daysOffByLaw, LAW_SINCE } from './by_law.ts'
import { HOLIDAYS, REGIONS } from './table.ts'

export interface Holiday {
  /** The region's code. */
  rg: string
  zh: string
  en: string
  /** A day off, else a working day. */
  off: boolean
}

interface Years {
  [key: string]: { off: HolidaySpan[]; work: HolidaySpan[] }
}

/** The built-in years by region and year, as in the table's headings. */
const BUILT_IN = HOLIDAYS.split('\n').reduce<{ years: Years; key: string }>(
  (read, line) => {
    const [, work, from, to, zh, en] = /^(\+?)(\S{5}) (\S{5}) (.+) \| (.+)$/.exec(line) ?? []
    if (from) read.years[read.key]![work ? 'work' : 'off'].push([from, to!, zh!, en!])
    else if (line) read.years[(read.key = line)] = { off: [], work: [] }
    return read
  },
  { years: {}, key: '' },
).years

const config = () => guard('holiday configuration', () => QC.siteCfg()?.holidays)

/** The regions whose holidays are shown, in their order; without a configuration mainland China. */
export function hlHolRegions(): string[] {
  return (config()?.on ?? ['cn']).filter(code => REGIONS.some(([known]) => known === code))
}

/** The holidays of a region in a year: the configured ones, else those that are built in or stand in the law. */
function hlHolYear(region: string, year: number): HolidayYear | undefined {
  const announced = config()?.extra[region]?.[year] ?? BUILT_IN[`${region} ${year}`]
  return announced ?? (region === 'cn' && year >= LAW_SINCE ? daysOffByLaw(year) : undefined)
}

export function hlHolOn(y: number, m: number, d: number): Holiday[] {
  const day = `${two(m)}-${two(d)}`
  return hlHolRegions().flatMap(rg => {
    const year = hlHolYear(rg, y)
    const found = (list: readonly HolidaySpan[] = [], off: boolean) =>
      list.filter(([from, to]) => from <= day && day <= to).map(([, , zh, en]): Holiday => ({ rg, zh, en, off }))
    return [...found(year?.off, true), ...found(year?.work, false)]
  })
}

/** What a region is called. */
export function hlHolName(code: string): string {
  const region = REGIONS.find(([known]) => known === code)
  return region ? qnT(region[1], region[2]) : code
}
