/** Which imported charts are there already. */
import type { ImportedRecord } from '../../archive/import/shapes.ts'
import type { ChartRecord } from '../../archive/record.ts'
import { isDated, ppSameInput } from '../../archive/same_chart.ts'
import { ppNameKey } from '../../base/text.ts'
import type { ChartInput } from '../../engine/chart_input.ts'

/**
 * Whether a stored chart bears the name of an imported one, or the number that it got when that name was taken: 张三 2 for
 * 张三, 张三 3 for 张三 2.
 */
export function nameMatches(stored: unknown, imported: unknown): boolean {
  const [there, name] = [ppNameKey(stored), ppNameKey(imported)]
  if (there === name) return true
  if (!there || !name) return false
  if (there.startsWith(`${name} `) && /^\d{1,5}$/.test(there.slice(name.length + 1))) return true
  const [, stem = '', gap = '', number = ''] = /^(.*?)( ?)(\d+)$/.exec(name) ?? []
  if (!stem || !/^[1-9]\d?$/.test(number) || (!gap && /[-./:：－．／]$/.test(stem))) return false
  const rest = there.startsWith(`${stem} `) ? there.slice(stem.length + 1) : ''
  return /^\d{1,5}$/.test(rest) && Number(rest) > Number(number)
}

type Chart = Readonly<ChartRecord> | ImportedRecord

/**
 * What a sheet tells of a birth: not whether its date was found from pillars, nor a place that was only noted, nor by which
 * time it is cast.
 */
function toldOf({ src, np, tstMode, dst, gan, zhi, ...birth }: ChartInput): ChartInput {
  return isDated(birth) ? { cal: 'solar', ...birth } : { ...birth, gan, zhi }
}

/** Finds charts again: the stored ones, and those that an import adds. */
export class Known {
  /** By the moment of birth, so that few are compared. */
  private readonly charts = new Map<string, { chart: Chart; stored: boolean }[]>()

  constructor(stored: readonly Readonly<ChartRecord>[]) {
    for (const chart of stored) this.at(chart).push({ chart, stored: true })
  }

  /** Whether this chart is there; if not, it is from now on. */
  repeats(record: ImportedRecord): boolean {
    return !!this.find(record)
  }

  /** The same chart that is there; if there is none, this one is from now on. People without names may share a birthday. */
  find(record: Chart): { chart: Chart; stored: boolean } | undefined {
    const same = this.at(record)
    const name = ppNameKey(record.name)
    const found = same.find(
      ({ chart, stored }) =>
        (stored ? nameMatches(chart.name, record.name) : !!name && ppNameKey(chart.name) === name) &&
        ppSameInput(toldOf(chart), toldOf(record)),
    )
    if (!found) same.push({ chart: record, stored: false })
    return found
  }

  private at(chart: Chart) {
    const { y, m, d, h, mi, gan, zhi } = chart
    const moment = (isDated(chart) ? [y, m, d, h, mi] : [gan, zhi]).join()
    let list = this.charts.get(moment)
    if (!list) this.charts.set(moment, (list = []))
    return list
  }
}
