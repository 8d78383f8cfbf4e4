/** The luck of two people set side by side, year by year for thirty years. */
import { type LuckStep, luckIndexAt } from '../../engine/match/luck_steps.ts'
import type { HePanPerson } from '../../engine/match/types.ts'
import { type Phrase, pillarRels, type Voice } from './voice.ts'

export const YEARS = 30

/** Years in which both stay in the same luck pillar. */
export interface Segment {
  from: number
  to: number
  /** Their luck pillars; empty before the first and after the last. */
  a: string
  b: string
  /** One's luck with the other's day pillar, the other way round, and the two lucks with each other. */
  ab: Phrase[]
  ba: Phrase[]
  both: Phrase[]
  holds: boolean
  strains: boolean
}

type Luck = readonly LuckStep[]

/** Null where somebody's luck has no years. */
export function luckAlign(
  voice: Voice,
  [a, b]: readonly [HePanPerson, HePanPerson],
  [luckA, luckB]: readonly [Luck, Luck],
  first: number,
): Segment[] | null {
  if (luckA[0]?.y == null || luckB[0]?.y == null) return null
  const spans: { from: number; to: number; at: string }[] = []
  for (let year = first; year < first + YEARS; year++) {
    const at = `${luckIndexAt(luckA, year)} ${luckIndexAt(luckB, year)}`
    const last = spans[spans.length - 1]
    if (last?.at === at) last.to = year
    else spans.push({ from: year, to: year, at })
  }
  return spans.map(({ from, to }) => {
    const [one, other] = [luckA, luckB].map(luck => luck[luckIndexAt(luck, from)]?.g ?? '') as [string, string]
    const [ab, ba, both] = [
      pillarRels(voice, one, b.gz[2]!),
      pillarRels(voice, other, a.gz[2]!),
      pillarRels(voice, one, other),
    ]
    const all = [...ab, ...ba, ...both]
    return {
      from,
      to,
      a: one,
      b: other,
      ab,
      ba,
      both,
      holds: all.some(({ holds }) => holds),
      strains: all.some(({ holds }) => !holds),
    }
  })
}

export const span = (from: number, to: number): string => (from === to ? String(from) : `${from}–${to}`)

/** The years of the segments that pass, joined where they meet. */
export function yearRanges(segments: readonly Segment[], passes: (segment: Segment) => boolean): string[] {
  const ranges: [from: number, to: number][] = []
  for (const segment of segments.filter(passes)) {
    const last = ranges[ranges.length - 1]
    if (last && last[1] + 1 === segment.from) last[1] = segment.to
    else ranges.push([segment.from, segment.to])
  }
  return ranges.map(([from, to]) => span(from, to))
}
