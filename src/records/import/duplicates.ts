/** Which imported charts are there already. */
import type { ImportedRecord } from '../../archive/import/record.ts'
import { ppNameKey } from '../../archive/names.ts'
import type { ChartRecord } from '../../archive/record.ts'
import { inputKey } from '../../archive/same_chart.ts'

/**
 * Whether a stored chart bears the name of an imported one, or the number that it got when that name was taken: 张三 2 for
 * 张三, 张三 3 for 张三 2.
 */
export function b21ImpNameSame(stored: unknown, imported: unknown): boolean {
  const [there, name] = [ppNameKey(stored), ppNameKey(imported)]
  if (there === name) return true
  if (!there || !name) return false
  if (there.startsWith(`${name} `) && /^\d{1,5}$/.test(there.slice(name.length + 1))) return true
  const [, stem = '', gap = '', number = ''] = /^(.*?)( ?)(\d+)$/.exec(name) ?? []
  if (!stem || !/^[1-9]\d?$/.test(number) || (!gap && /[-./:：－．／]$/.test(stem))) return false
  const rest = there.startsWith(`${stem} `) ? there.slice(stem.length + 1) : ''
  return /^\d{1,5}$/.test(rest) && Number(rest) > Number(number)
}

/** Finds charts again: the stored ones, and those that an import adds. */
export class Known {
  private readonly names = new Map<string, { name: unknown; stored: boolean }[]>()

  constructor(stored: readonly Readonly<ChartRecord>[]) {
    for (const record of stored) this.add(record, true)
  }

  /** Whether this chart is there; if not, it is from now on. */
  repeats(record: ImportedRecord): boolean {
    const same = this.names.get(inputKey(record)) ?? []
    const found = same.some(({ name, stored }) =>
      stored ? b21ImpNameSame(name, record.name) : ppNameKey(name) === ppNameKey(record.name),
    )
    if (!found) this.add(record, false)
    return found
  }

  private add(record: Readonly<ChartRecord> | ImportedRecord, stored: boolean): void {
    const key = inputKey(record)
    const entry = { name: record.name, stored }
    const list = this.names.get(key)
    if (list) list.push(entry)
    else this.names.set(key, [entry])
  }
}
