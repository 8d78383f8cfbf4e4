/** Tags in the lines of a free text, beside the people whose they are: 林一，男，1988-11-23 14:20，杭州，朋友 */
import { datesIn, plainText } from './dates.ts'
import { type RowOutcome, relSplit } from './record.ts'
import type { ImportDeps } from './shapes.ts'
import { attempt, type Fold } from './texts.ts'

/** Gives the tags of a line to the one who was born on the day that it tells, and takes them from whoever stands beside it. */
export function tagByLines(rows: readonly RowOutcome[], text: string, deps: ImportDeps, fold: Fold): void {
  const tags = attempt(() => deps.relList?.() ?? [], [])
  const chinese = tags.map(({ v }) => ({ v, en: v }))
  const tagsIn = (line: string) => {
    const cells = line.replace(/[()（）:：\t]/g, '，')
    // between blanks friend may be a word of a sentence
    return [...relSplit(cells.replace(/\s+/g, '，'), chinese), ...relSplit(cells, tags)]
  }
  const born = new Map<string, RowOutcome[]>()
  for (const row of rows) {
    const day = keyOf(row.rec)
    born.set(day, [...(born.get(day) ?? []), row])
  }
  const own = new Map<RowOutcome, string[]>()
  // those of which no line tells whose they are
  const open = new Set<string>()
  for (const line of text.split('\n')) {
    const found = tagsIn(line)
    if (!found.length) continue
    const days = new Set(datesIn(plainText(line, fold)).dates.flatMap(date => date.days.map(keyOf)))
    const all = Array.from(days).flatMap(day => born.get(day) ?? [])
    const named = all.length > 1 ? all.filter(({ rec }) => rec!.name && line.includes(rec!.name)) : all
    const [row] = named
    if (!row || named.length > 1) {
      for (const tag of found) open.add(tag)
      continue
    }
    // 本人，女，1990年… is how people speak of themselves, who need not be the ones who import it
    const isSpeaking = !row.rec!.name && /^\s*本人/.test(line)
    own.set(row, [...(own.get(row) ?? []), ...found.filter(tag => !isSpeaking || tag !== '本人')])
  }
  const told = new Set(Array.from(own.values()).flat())
  for (const row of rows) {
    const { rec } = row
    if (!rec) continue
    const read = (rec.rels ?? [rec.rel ?? '']).filter(tag => tag && (open.has(tag) || !told.has(tag)))
    const all = Array.from(new Set([...(own.get(row) ?? []), ...read]))
    rec.rel = all[0] ?? ''
    if (rec.rels || all.length > 1) rec.rels = all.length > 1 ? all : undefined
  }
}

const keyOf = (day: { y?: number; m?: number; d?: number } | undefined) => [day?.y, day?.m, day?.d].join('-')
