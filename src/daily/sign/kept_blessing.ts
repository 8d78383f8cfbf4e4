/** The blessing that was chosen for today. Home reads it without the texts that it was chosen from. */
import { asRecord, local } from '../../base/storage.ts'
import type { DailyContext } from './day.ts'

const KEY = 'qw_daily_bless'

/** Today's blessing when it was chosen already, else the empty text. */
export function keptBlessing({ date, gz }: DailyContext): string {
  const { d, gz: pillar, tpl } = asRecord(local.readJson(KEY))
  return d === date && pillar === gz && typeof tpl === 'string' ? tpl : ''
}

export function keepBlessing({ date, gz }: DailyContext, template: string): void {
  local.writeJson(KEY, { d: date, gz, tpl: template })
}

/** A blessing in parts, with the reader's name, or 你, and the day's nayin in the places that it leaves for them. */
export function filled<T>(template: string, name: T | '', { nayin }: Pick<DailyContext, 'nayin'>): (T | string)[] {
  return template.split(/(\{nick\}|\{nayin\})/).map(part => {
    if (part === '{nick}') return name || '你'
    return part === '{nayin}' ? nayin : part
  })
}
