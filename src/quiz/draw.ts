/** What a quiz asks: two questions of each category, in an order of its own, with shuffled answers. */
import type { Wx } from '../engine/elements.ts'
import { ORDER } from '../engine/profiles.ts'
import type { QuizBankRow } from './bank/bank.ts'
import builtIn from './bank/built_in.txt?raw'
import { type Question, questions } from './bank/rows.ts'

export interface QuizOption {
  /** The answer, and the element that it speaks for. */
  t: string
  e: Wx
}

export interface QuizItem {
  q: string
  opts: QuizOption[]
}

const LONGEST = 20

const item = ({ q, o }: Question): QuizItem => ({ q, opts: o.map((t, i) => ({ t, e: ORDER[i]! })) })

/** Asked in this order when the bank cannot be had. */
export const QUESTIONS: readonly QuizItem[] = questions(builtIn).map(item)

/** Shuffles a list in place. */
function quizShuffle<T>(list: T[]): T[] {
  for (let i = list.length - 1; i > 0; i--) {
    const j = Math.floor(Math.random() * (i + 1))
    ;[list[i], list[j]] = [list[j]!, list[i]!]
  }
  return list
}

/** The questions of one quiz. */
export function buildQuizSet(bank: readonly QuizBankRow[]): QuizItem[] {
  if (!bank.length) return [...QUESTIONS]
  const categories = new Map<string, QuizBankRow[]>()
  for (const row of bank) categories.set(row.c, [...(categories.get(row.c) ?? []), row])
  const picks = Array.from(categories.values()).flatMap(rows => quizShuffle(rows).slice(0, 2))
  return quizShuffle(picks)
    .slice(0, LONGEST)
    .map(row => {
      const { q, opts } = item(row)
      return { q, opts: quizShuffle(opts) }
    })
}
