/** Xinjiang has a time of its own, two hours behind that of Beijing: 早上8点（新疆时间） is 10:00. */
import { two } from '../../base/text.ts'
import { datesIn, plainText } from './dates.ts'
import { PILLAR } from './pillars.ts'
import { grouped } from './same_time.ts'
import type { TimeAt } from './time_forms.ts'
import { timesIn } from './times.ts'

const THERE = /(?:新疆|[乌烏][鲁魯]木[齐齊])(?:[当當]地)?[时時][間间]|(?:xinjiang|urumqi) time/i
/** 出生地新疆时间8:30 is a place and a label. */
const CLOCKS = new RegExp(`(地[点點址]?)?(?:${THERE.source}|北京[时時][間间]|beijing time)`, 'gi')
/** What may stand between a time and its clock. */
const BESIDE = /^[\s,(]{0,2}(?:左右|出?生的?|[是按])?[\s,(:]{0,2}$/
const DOUBTED = /^[\s,)]*(?:还是|或|吗|\?|or\b)/

/** The clock of Xinjiang that a text names. */
export const xinjiangTime = (text: string): string | undefined => THERE.exec(text)?.[0]

/** A time by the clock of Beijing; undefined where that is not clear, or on the next day. */
function twoHoursLater({ times: [time, other], loose }: TimeAt): string | undefined {
  if (!time || other || time.zhi || time.h > 21) return undefined
  const h = time.h + 2
  return `${two(h)}:${two(time.mi)}${loose || h > 12 ? '' : h < 12 ? ' am' : ' pm'}`
}

/** A line by the clock of Beijing alone; not `clear` where a time does not stand beside its own clock. */
function lineInBeijing(line: string): { text: string; clear: boolean } {
  const plain = plainText(line)
  const { rest } = datesIn(plain)
  const times = grouped(timesIn(rest).times, rest)
  const changes: { from: number; to: number; by: string }[] = []
  let [clocks, beside] = [0, 0]
  line.replace(CLOCKS, (clock, place: string | undefined, from: number) => {
    if (place) return clock
    const to = from + clock.length
    const isThere = !!xinjiangTime(clock)
    if (isThere) changes.push({ from, to, by: /^\w/.test(clock) ? 'Beijing time' : '北京时间' })
    const time = times[clocks++]
    const between = time && (time.to <= from ? plain.slice(time.to, from) : plain.slice(to, time.from))
    const by = time && (isThere ? twoHoursLater(time) : line.slice(time.from, time.to))
    if (!by || !BESIDE.test(between!) || DOUBTED.test(plain.slice(to))) return clock
    beside++
    changes.push({ from: time.from, to: time.to, by })
    return clock
  })
  const clear = !changes.length || (beside === clocks && beside === times.length)
  const text = changes
    .filter(({ by }) => clear || !/\d/.test(by))
    .sort((a, b) => b.from - a.from)
    .reduce((all, { from, to, by }) => all.slice(0, from) + by + all.slice(to), line)
  return { text, clear }
}

/** A clock of Xinjiang of which somebody has to say whether the times of its line are told by it. */
interface Unclear {
  clock: string
  line: string
  /** The line has no date: 以上都是新疆时间. */
  isOfAll: boolean
}

/** Behind the pillars of a row that the app has exported stand its notes, which stay as they are. */
const PILLARS_IN_ROW = new RegExp(`(?:[",;\\t]+${PILLAR.source}){3}`)

/** A text by the clock of Beijing; `own`: it is a sheet of the app's own. */
export function inBeijingTime(text: string, own = false): { text: string; unclear: Unclear[] } {
  const unclear: Unclear[] = []
  if (!xinjiangTime(text)) return { text, unclear }
  const lines = text.split('\n').map(line => {
    const end = own ? line.search(PILLARS_IN_ROW) : -1
    const told = end < 0 ? line : line.slice(0, end)
    const clock = xinjiangTime(told)
    if (!clock) return line
    const found = lineInBeijing(told)
    if (!found.clear) unclear.push({ clock, line, isOfAll: !datesIn(plainText(line)).dates.length })
    return found.text + line.slice(told.length)
  })
  return { text: lines.join('\n'), unclear }
}

/** The clock by which somebody who was born in that year may be told. */
export const clockOf = (year: number | undefined, unclear: readonly Unclear[]): string | undefined =>
  unclear.find(({ line, isOfAll }) => isOfAll || line.includes(String(year).slice(2)))?.clock
