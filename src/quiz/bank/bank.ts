/** The question bank: ten categories of fifty questions, each in a text file of its own. */
import change from './change.txt?raw'
import daily from './daily.txt?raw'
import decisions from './decisions.txt?raw'
import feelings from './feelings.txt?raw'
import learning from './learning.txt?raw'
import money from './money.txt?raw'
import people from './people.txt?raw'
import { type Question, questions } from './rows.ts'
import self from './self.txt?raw'
import talk from './talk.txt?raw'
import work from './work.txt?raw'

export interface QuizBankRow extends Question {
  /** The category; a quiz takes two questions from each. */
  c: string
}

const CATEGORIES = {
  日常: daily,
  工作: work,
  人际: people,
  情绪: feelings,
  决策: decisions,
  金钱: money,
  学习: learning,
  沟通: talk,
  变化: change,
  自我: self,
}

export const QUIZ_BANK: readonly QuizBankRow[] = Object.entries(CATEGORIES).flatMap(([c, text]) =>
  questions(text).map(question => ({ c, ...question })),
)
