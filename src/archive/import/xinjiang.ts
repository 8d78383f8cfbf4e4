/** Xinjiang has a time of its own, two hours behind that of Beijing: 早上8点（新疆时间） is 10:00. */
import { two } from '../../base/text.ts'
import { datesIn, plainText } from './dates.ts'
import { grouped } from './same_time.ts'
import type { TimeAt } from './time_forms.ts'
import { timesIn } from './times.ts'

const CLOCK = /(?:新疆|[乌烏][鲁魯]木[齐齊])(?:[当當]地)?[时時][间間]|(?:xinjiang|urumqi) time/gi
/** What may stand between a time and its clock. */
const BESIDE = /^[\s,(]{0,2}(?:左右|出?生的?|[是按])?[\s,(]{0,2}$/
const DOUBTED = /^[\s,)]*(?:还是|或|吗|\?|or\b)/

/** The clock of Xinjiang that a text names first. */
export const xinjiangTime = (text: string): string | undefined => text.match(CLOCK)?.[0]

/** A time by the clock of Beijing; undefined where that is not clear, or on the next day. */
function twoHoursLater({ times: [time, other], loose }: TimeAt): string | undefined {
  if (!time || other || time.zhi || time.h > 21) return undefined
  const h = time.h + 2
  return `${two(h)}:${two(time.mi)}${loose || h > 12 ? '' : h < 12 ? ' am' : ' pm'}`
}

/** A text by the clock of Beijing alone; `asked`: a clock of Xinjiang by which not every time could be put right. */
export function inBeijingTime(text: string): { text: string; asked?: string } {
  const asked = xinjiangTime(text)
  if (!asked) return { text }
  const plain = plainText(text)
  const { rest } = datesIn(plain)
  const times = grouped(timesIn(rest).times, rest)
  const changes: { from: number; to: number; by: string }[] = []
  let isClear = true
  let count = 0
  text.replace(CLOCK, (clock, from: number) => {
    const to = from + clock.length
    changes.push({ from, to, by: /^\w/.test(clock) ? 'Beijing time' : '北京时间' })
    const time = times[count++]
    const by = time && twoHoursLater(time)
    const between = time && (time.to <= from ? plain.slice(time.to, from) : plain.slice(to, time.from))
    if (by && BESIDE.test(between!) && !DOUBTED.test(plain.slice(to)))
      changes.push({ from: time.from, to: time.to, by })
    else isClear = false
    return clock
  })
  isClear &&= count === times.length
  const wanted = changes.filter(({ by }) => isClear || !/\d/.test(by)).sort((a, b) => b.from - a.from)
  const changed = wanted.reduce((all, { from, to, by }) => all.slice(0, from) + by + all.slice(to), text)
  return { text: changed, ...(!isClear && { asked }) }
}
