/**
 * Matching: what binds two or three charts and where they rub. It lists and counts; it gives no score and no verdict.
 */
import { everyTwo } from './lookups.ts'
import { noCounts, pairOf } from './pair.ts'
import { person } from './person.ts'
import { trioOf } from './trio.ts'
import type { HePanCounts, HePanInput, HePanPerson, HePanResult } from './types.ts'

/** Throws for fewer than two or more than three people, and for a pillar that is none. */
export function analyze(input: readonly HePanInput[]): HePanResult {
  if (!Array.isArray(input) || input.length < 2 || input.length > 3) throw new Error('合盘需要 2–3 人')
  const people = input.map(person)
  const pairs = everyTwo(people).map(([p, q]) => pairOf(p, q))
  const counts: HePanResult['counts'] = noCounts()
  for (const pair of pairs) {
    for (const key of Object.keys(pair.counts) as (keyof HePanCounts)[]) counts[key] += pair.counts[key]
  }
  if (people.length === 2) return { people, pairs, trio: null, counts }
  const trio = trioOf(people as unknown as readonly [HePanPerson, HePanPerson, HePanPerson], pairs)
  const { combos, xing, zhenghe, jiechong, tongguan } = trio
  counts.he += combos.length
  counts.clash += xing.length
  counts.trio = [combos, xing, zhenghe, jiechong, tongguan].reduce((n, list) => n + list.length, 0)
  return { people, pairs, trio, counts }
}
