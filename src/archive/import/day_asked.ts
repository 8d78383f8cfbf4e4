/** How a doubtful day of birth is asked about. */
import type { Doubt } from './date_forms.ts'
import type { Day } from './dates.ts'
import type { issue } from './issues.ts'
import { halfWidth } from './texts.ts'

const DOUBTS = { order: 'date_amb', calendar: 'cal_amb', year: 'year_amb', which: 'date_which' } as const

/** The question about the days that a text may mean. */
export function dayAsked(doubt: Doubt, days: readonly Day[], text: string): Parameters<typeof issue> {
  const ways = days.map(day => ({ day }))
  const [first] = ways as [(typeof ways)[0]]
  if (ways.length < 2)
    return ['date_which', { ways: [first, { out: true }] }, '生日是这一天吗？', 'Is this the birthday?']
  const v = doubt === 'order' ? writtenDay(text, first.day) : undefined
  if (v) return ['date_amb', { v, ways }, '「{v}」是哪一天？', 'Which date is “{v}”?']
  return [DOUBTS[doubt], { ways }, '生日是哪一天？', 'Which date is the birthday?']
}

/** 05/03/1990 as it stands in the text, where either number may be the month. */
function writtenDay(text: string, { m, d }: Day): string | undefined {
  const dates = halfWidth(text).match(/\d{1,2}\s?[-./]\s?\d{1,2}\s?[-./]\s?\d{2,4}/g)
  return dates?.find(date => {
    const [first = 0, second = 0] = date.split(/\D+/).map(Number)
    return (first === m && second === d) || (first === d && second === m)
  })
}
