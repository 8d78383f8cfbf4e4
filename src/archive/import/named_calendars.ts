/** Which date of a text its words for a calendar speak of: 农历1990年, 1990-5-6（阳历）, 都是阴历. */
import { CALENDAR } from './date_forms.ts'

/** A calendar's word, or its first character in brackets or right before a number. */
const NAMED = new RegExp(`${CALENDAR}|\\([农阴公阳]\\)|(?:^|[^\u4e00-\u9fff])[农阴阳](?=\\s?\\d)`, 'gi')
export const NAMED_APART = new RegExp(`()(?:${NAMED.source})`, 'gi')
const IS_LUNAR = /[农阴旧老古夏]|lunar|chinese/i

/** What may stand between a calendar's name and its date. */
const BEFORE = /^(?:[\s:,.是为的在出生日期历法时间于计算啊哦哈呀嘛呢(]|birthday|date|was|is|on){0,12}$/i

interface Dated {
  from: number
  to: number
  named: 'lunar' | 'solar' | ''
}

/** Gives each calendar's name to the date that it speaks of; answers where it does, and the dates of which it is not clear. */
export function nameCalendars(text: string, dates: readonly Dated[], days: readonly Dated[]) {
  const open = new Set<object>()
  const used = new Set<number>()
  const all: Dated[] = [...dates, ...days].sort((a, b) => a.from - b.from)
  let at = 0
  let last: { end: number; named: string } | undefined
  NAMED.lastIndex = 0
  for (let match = NAMED.exec(text); match; match = NAMED.exec(text)) {
    const [word] = match
    const { index } = match
    const end = index + word.length
    const named = IS_LUNAR.test(word) ? 'lunar' : 'solar'
    // 不确定是阴历还是阳历
    const isEither =
      !!last && last.named !== named && /^(?:还是|或者?|或是|[/、和]?|or)$/i.test(text.slice(last.end, index).trim())
    last = { end, named }
    while (at < all.length && all[at]!.to <= end) at++
    const next = all[at]
    const before = all[at - 1]
    used.add(index)
    const isAhead =
      next && next.from - end < 13 && BEFORE.test(text.slice(end, next.from).replace(/请圈选|请勾选|[)）]/g, ''))
    // 2月29日，爷爷说那就过农历: how they celebrate need not be how they write
    const isKept = /过$/.test(text.slice(0, index)) && !!before && !next && !before.named
    if (isKept) open.add(before)
    else if (isEither && (isAhead ? next : before)) open.add((isAhead ? next : before)!)
    else if (next && next.from <= index) next.named = named
    else if (next && next.from - end < 13 && BEFORE.test(text.slice(end, next.from))) next.named = named
    else if (before && (!before.named || before.named === named)) {
      before.named = named
      // what stands beside the date holds over 都是农历 far before it
      if (index - before.to < 3) open.delete(before)
    }
    // 阴历还是阳历不记得了
    else if (before && index - before.to < 12) open.add(before)
    else if (next && !/[\u4e00-\u9fff]/.test(text.charAt(index - 1))) next.named ||= named
    else {
      // part of a name, perhaps
      used.delete(index)
      if (next) open.add(next)
    }
  }
  for (const date of open) (date as Dated).named = ''
  return { open, used }
}
