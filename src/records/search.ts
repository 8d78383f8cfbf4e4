/** What a search for saved charts finds: names, also by their pinyin, tags, pillars and notes. */
import type { ChartRecord } from '../archive/record.ts'
import { recRels } from '../archive/rel_tags.ts'
import { recSummary } from '../archive/summary.ts'
import { qwTstOn } from '../engine/birth_chart.ts'
import { PYMAP, pyIni, pyOf } from '../i18n/pinyin.ts'
import { qnNoteHay } from '../notes/brief.ts'

/** Where is searched: everywhere, or in the pillar of year, month, day or hour. */
export type Pillar = '' | '年' | '月' | '日' | '时'

/** The query of a search field. */
export function recQueryOf(typed: string): string {
  return typed.trim().toLowerCase()
}

const BLANKS = /\s+/g

/** Whether one of some texts holds a query; pinyin and pillars have no blanks, but people type them: meng jing. */
export function saidIn(lines: string, query: string): boolean {
  return lines.includes(query) || lines.includes(query.replace(BLANKS, ''))
}

/** A name in small letters as it stands, in pinyin and in initials, each in a line. */
export const namedBy = (name: string): string => [name, pyOf(name), pyIni(name)].join('\n').toLowerCase()

/**
 * The test whether a record belongs to a query. What it is searched by is worked out once, so the records must not change.
 * What takes long comes last.
 */
export function recFinder(query: string, pillar: Pillar = ''): (record: ChartRecord) => boolean {
  if (!query) return () => true
  const inPillars = pillarFinder(query, pillar)
  if (pillar) return inPillars
  return record => saidIn(wordsOf(record), query) || inPillars(record) || qnNoteHay(record).includes(query)
}

const words = new WeakMap<ChartRecord, string>()

/** What its name is found by, and the tags. */
function wordsOf(record: ChartRecord): string {
  const known = words.get(record)
  if (known !== undefined) return known
  const lines = `${namedBy(String(record.name ?? ''))}\n${recRels(record).join(' ').toLowerCase()}`
  if (PYMAP.size) words.set(record, lines)
  return lines
}

/** The pillars that were worked out, and whether they were cast by true solar time. */
let pillars = new WeakMap<ChartRecord, string>()
let solar: boolean | undefined

function pillarsOf(record: ChartRecord): string {
  let sz = pillars.get(record)
  if (sz === undefined) pillars.set(record, (sz = recSummary(record).sz))
  return sz
}

/** Without a pillar of its own the query may run from one into the next: 甲子乙丑, 甲子 乙丑. */
function pillarFinder(query: string, pillar: Pillar): (record: ChartRecord) => boolean {
  // only what can stand in a pillar is worth the work
  if (!/[甲乙丙丁戊己庚辛壬癸子丑寅卯辰巳午未申酉戌亥—]/.test(query)) return () => false
  if (solar !== qwTstOn()) {
    solar = qwTstOn()
    pillars = new WeakMap()
  }
  const at = pillar && '年月日时'.indexOf(pillar)
  const chars = query.replace(BLANKS, '')
  return record => {
    const sz = pillarsOf(record)
    if (sz === '—') return false
    return (at === '' ? sz.replace(/ /g, '') : (sz.split(' ')[at] ?? '')).includes(chars)
  }
}
