/** What the chapters have in common: the match, its context and the voice that they are written in. */
import type { LuckStep } from '../../engine/match/luck_steps.ts'
import type { HePanCounts, HePanPair, HePanPerson, HePanResult } from '../../engine/match/types.ts'
import { charsOf } from '../names.ts'
import type { FigureWords } from '../result/figure.ts'
import { luckAlign, type Segment } from './align.ts'
import type { HePanReportContext } from './context.ts'
import { CAT, posOf, type Voice, voiceOf } from './voice.ts'

/** Two people with all that is known of them together. */
export interface PairFacts {
  pair: HePanPair
  a: HePanPerson
  b: HePanPerson
  /** Null where somebody's luck has no years. */
  luck: Segment[] | null
}

export interface Book {
  voice: Voice
  match: HePanResult
  context: HePanReportContext
  pairs: PairFacts[]
  luckOf(person: HePanPerson): readonly LuckStep[]
  figure: FigureWords
}

export function bookOf(match: HePanResult, context: HePanReportContext): Book {
  const voice = voiceOf(context.en)
  const luckOf = (person: HePanPerson) => context.dy[match.people.indexOf(person)] ?? []
  const pairs = match.pairs.map(pair => {
    const [a, b] = [pair.a, pair.b].map(key => match.people.find(person => person.key === key)!) as [
      HePanPerson,
      HePanPerson,
    ]
    return { pair, a, b, luck: luckAlign(voice, [a, b], [luckOf(a), luckOf(b)], context.year) }
  })
  const label: FigureWords['label'] = ({ cat, label: name }) => {
    const english = cat === 'xing3' ? 'triple punishment' : CAT[cat][1].toLowerCase()
    return context.en ? `${charsOf(name)} ${english}` : name
  }
  return {
    voice,
    match,
    context,
    pairs,
    luckOf,
    figure: { en: context.en, pos: pos => (context.en ? 'YMDH'.charAt(pos) : posOf(voice, pos)), label },
  }
}

/** What prevails between two people. */
export type SummaryClass = 'quiet' | 'heMore' | 'clashMore' | 'even'

export function summaryClass({ he, clash }: Pick<HePanCounts, 'he' | 'clash'>): SummaryClass {
  if (he + clash <= 2) return 'quiet'
  if (he >= 1.5 * clash) return 'heMore'
  return clash >= 1.5 * he ? 'clashMore' : 'even'
}
