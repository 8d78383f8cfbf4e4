/** The questions of English pages: ten of each category, a blank line between categories. */
import type { QuizBankRow } from './bank.ts'
import texts from './english.txt?raw'
import { questions } from './rows.ts'

export const ENGLISH_BANK: readonly QuizBankRow[] = texts
  .split('\n\n')
  .flatMap((text, i) => questions(text).map(question => ({ c: String(i), ...question })))
