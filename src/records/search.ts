/** What a search on the records screen finds: names, also by their pinyin, tags and pillars. */
import type { ChartRecord } from '../archive/record.ts'
import { recRels } from '../archive/rel_tags.ts'
import { recSummary } from '../archive/summary.ts'
import { PYMAP, pyIni, pyOf } from '../i18n/pinyin.ts'

/** The query of a search field. */
export function recQueryOf(typed: string): string {
  return typed.trim().toLowerCase()
}

/** Whether a record belongs to a query. What it is searched by is worked out once, so the record must not change. */
export function recFound(record: ChartRecord, query: string): boolean {
  return wordsOf(record).includes(query) || recBaziMatch(record, query)
}

const known = new WeakMap<ChartRecord, string>()

/** The name as it stands, in pinyin and in initials, and the tags, each in a line. */
function wordsOf(record: ChartRecord): string {
  const words = known.get(record)
  if (words !== undefined) return words
  const name = String(record.name ?? '')
  const lines = [name.toLowerCase(), pyOf(name), pyIni(name), recRels(record).join(' ')].join('\n')
  if (PYMAP.size) known.set(record, lines)
  return lines
}

/** Whether the pillars hold the query, which may run from one into the next: 甲子乙丑. */
function recBaziMatch(record: ChartRecord, query: string): boolean {
  // working out a chart takes longer than all else, so only for what can stand in one
  if (!/[甲乙丙丁戊己庚辛壬癸子丑寅卯辰巳午未申酉戌亥—]/.test(query)) return false
  const { sz } = recSummary(record)
  return sz !== '—' && sz.replace(/ /g, '').includes(query)
}
