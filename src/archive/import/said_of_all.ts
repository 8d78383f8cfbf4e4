/** What a text says once for several people: a birthday that they share, their gender, and who of them is speaking. */
import { type DateAt, datesIn, plainText } from './dates.ts'
import { whoIn } from './lines.ts'
import type { ImportDeps } from './shapes.ts'
import type { Fold } from './texts.ts'
import { timesIn } from './times.ts'
import { marksIn } from './who.ts'

const I_AM = /[,，。;；\s](?:我|本人)是?个?[男女](?:的|生|性|士|孩子?|人|命)?(?=$|[,，。;；\s])/
const isOfMe = (part: string) => {
  const { marks } = marksIn(part.slice(0, Math.max(0, part.search(/\d/))))
  return /^(?:我|本人)$/.test(marks.filter(({ kind }) => kind === 'role' || kind === 'pronoun').pop()?.text ?? '')
}

/** 我1990年…，对象1992年…，我是女的: the last words are about the first of them. */
export function sayingWhoIAm(parts: readonly string[]): string[] {
  const mine = parts.findIndex(isOfMe)
  const at = parts.findIndex((part, i) => i !== mine && I_AM.test(part))
  if (mine < 0 || at < 0) return [...parts]
  const [words] = I_AM.exec(parts[at]!)!
  return parts.map((part, i) => (i === at ? part.replace(words, '') : i === mine ? `${part} ${words.slice(1)}` : part))
}

/** 两个女儿, 都是男生 */
export function genderOfAll(plain: string): string {
  const [, word = ''] =
    /(?:双胞胎|[两俩二三四五]个?|都是|全是)(女|男|儿子|闺女|千金|小子|丫头)/.exec(plain) ??
    /(姐妹|兄弟)俩/.exec(plain) ??
    []
  return word && (/[女金丫姐]/.test(word) ? '女' : '男')
}

/** A day as it is read again. */
export function written({ days: [day] }: DateAt): string {
  const { y, m, d, lunar, leap } = day!
  return `${lunar ? '农历' : ''}${y}年${leap ? '闰' : ''}${m}月${d}日`
}

const TOGETHER = /双胞胎|龙凤胎|[三多]胞胎|孪生|同[年月日]同|同一?天|同一日|twins?|triplets|both/i
const IS_WORD = /说|记得|讲|告诉/

/** Brothers and sisters of one day, each with a time: every one of them gets the date. */
export function bornTogether(text: string, deps: ImportDeps, fold: Fold): string[] {
  const plain = plainText(text, fold)
  const { dates, rest } = datesIn(plain)
  const times = dates.length === 1 ? timesIn(rest).times : []
  if (times.length < 2) return [text]
  const { marks } = whoIn(plain, deps)
  const heads = times.map(({ from }, i) => {
    const own = marks.filter(
      mark => mark.from >= (times[i - 1]?.to ?? 0) && mark.from < from && !TOGETHER.test(mark.text),
    )
    return own.filter(({ kind }) => kind !== 'gender').pop() ?? own[0]
  })
  const isEach = heads.every((head, i) => head && !IS_WORD.test(plain.slice(head.from, times[i]!.from)))
  if (!isEach || !TOGETHER.test(plain)) return [text]
  const [{ from, to }] = dates as [DateAt]
  const date = text.slice(from, to)
  return heads.map((head, i) => {
    const [start, end] = [head!.from, heads[i + 1]?.from ?? text.length]
    const own = text.slice(start, end)
    return from >= start && from < end ? own : `${date} ${own}`
  })
}
