/** What a row of an import tells of somebody who is there already, and their chart lacks: tags and remarks. */
import { NOTE_UNITS, type RowOutcome } from '../../archive/import/record.ts'
import { views } from '../../archive/ports.ts'
import type { ChartRecord } from '../../archive/record.ts'
import { orderRels, recRels, withRels } from '../../archive/rel_tags.ts'

/** The chart with all that it lacks; undefined when that is nothing. What the user has written stays as it is. */
export function completed(chart: Readonly<ChartRecord>, { rec, noted = [] }: RowOutcome): ChartRecord | undefined {
  const had = recRels(chart)
  const more = recRels(rec).filter(tag => !had.includes(tag))
  const summary = remarkOf(chart.notes)
  // whoever has notes needs no remark again; words of a tag column may have been lost before
  const lines = views.qnHasNotes(chart) ? noted.filter(line => !summary.includes(line)) : [remarkOf(rec?.notes)]
  const whole = [summary, ...lines].filter(Boolean).join('\n')
  const isNoted = whole !== summary && whole.length <= NOTE_UNITS
  if (!more.length && !isNoted) return undefined
  const tagged = more.length ? withRels(chart, orderRels([...had, ...more])) : { ...chart }
  if (!isNoted) return tagged
  const notes = (chart.notes ?? { v: 1, ren: {}, events: [] }) as { jian?: object }
  return { ...tagged, notes: { ...notes, at: Date.now(), jian: { ...notes.jian, summary: whole } } }
}

const remarkOf = (notes: unknown) => (notes as { jian?: { summary?: string } } | null | undefined)?.jian?.summary ?? ''
