/** One person in free words, in whatever order: 林一，男，1988-11-23 14:20，杭州. */
import { isAside } from './asides.ts'
import { isBirth } from './birth.ts'
import { CHINESE_NAME, calledIn, hasSurname, isProvince, LATIN_WORD, wordsIn } from './called.ts'
import { isRegion } from './countries.ts'
import { datesIn, plainText } from './dates.ts'
import { readNames } from './name_reader.ts'
import { namingOf } from './naming.ts'
import { PILLAR, parsePillars } from './pillars.ts'
import { relSplit } from './record.ts'
import type { FieldSet, FoundPlace, ImportDeps } from './shapes.ts'
import { taken } from './taking.ts'
import { attempt, type Fold, foldOf, textOf } from './texts.ts'
import { timesIn } from './times.ts'
import { genderAt, marksIn } from './who.ts'

/** A text goes on about something else after so many words. */
const MOST_WORDS = 40

/** `known` is their name, where more was read than this line. */
export function lineFields(line: unknown, deps: ImportDeps = {}, fold: Fold = foldOf(deps), known?: string): FieldSet {
  const lined = textOf(line)
    .replace(/\s+/g, gap => (gap.includes('\n') ? '\n' : ' '))
    .trim()
  const text = lined.replace(/\n/g, ' ')
  const plain = plainText(text, fold)
  const { dates, rest: undated } = datesIn(plain)
  const pillars = parsePillars(plain)
  if (!dates.length && !pillars) return { date: text }

  const fields: FieldSet = { ...(dates.length && { date: text }), ...(pillars && { pillars: text }) }
  const { rest: untimed } = timesIn(pillars ? undated.replace(PILLAR, taken) : undated)
  const { marks, rest } = marksIn(untimed)
  const birth = dates.find(date => isBirth(date, plain)) ?? dates[0]
  const gender = genderAt(marks, birth?.to ?? plain.length)
  if (gender) fields.gender = gender
  if (/夏令时/.test(plain)) fields.dst = '是'
  // folding keeps the places of the characters, so that a name can be taken as it was written
  const whole = plain.length === text.length ? text : plain
  const words = wordsIn(rest).slice(0, MOST_WORDS)
  let run = 0
  let end = -1
  const find = (word: string) => attempt(() => deps.findPlace?.(word), undefined) ?? undefined
  const withBreaks = plain.replace(/ /g, (blank, at: number) => (lined[at] === '\n' ? '\n' : blank))
  const spoken = { plain: withBreaks, untimed, rest, marks, dates, birth }
  const parts = words.map(({ text: word, at }): Word => {
    if (at !== end + 1 || whole[end] !== ' ') run++
    end = at + word.length
    const said = saidOf(plain.slice(0, at), word, plain.slice(at + word.length))
    return { text: whole.slice(at, end), run, said: said ?? (isAside(spoken, word, at, find) ? 'aside' : undefined) }
  })
  const called = calledIn(plain)
  const { name, ...found } = sorted(parts, deps, AT_START.exec(plain.slice(0, words[0]?.at))?.[1])
  const others = {
    ...found,
    place:
      placeSaid(BORN_THERE, plain, deps) ??
      found.place ??
      placeSaid(FROM_THERE, plain, deps) ??
      placeSaid(OF_THERE, plain, deps),
  }
  // the whole of a text tells more about its names than the words about one of its people
  if (known && !called) return { ...fields, ...others, name: known }
  const told = called ? whole.slice(called.from, called.to) : (name ?? '')
  const isPlace = (word: string) => !!attempt(() => deps.findPlace?.(word), undefined)
  return {
    ...fields,
    ...others,
    ...namingOf(whole, readNames(untimed), { name: told, isCalled: !!called }, isPlace),
  }
}

/** What may stand before a name that begins a line. */
const AT_START = /^(?:\d{1,3}[.、)]\s?|[①-⑳]\s?)?((?:客[户人]|顾客|学员|缘主|案主|命主|姓名|名字)?)[\s:]*$/

/** Where somebody is now says nothing of where they were born. */
const HOME =
  /(?:(?:现居住?|现住|现在|目前|居住|常住地?|住|定居)[都在于到地是]*|(?:人|家|工作)在|\b(?:lives?|living|based|now|moved|resid(?:es|ing))(?: (?:in|to))?)[\s:,]{0,2}$/i
const HOME_BEHIND = /(?:工作|上班|打工|读书|上学|定居|生活|居住)$/
const BIRTHPLACE = /(?:出生[地于在是]*|(?:^|[^先学医])生[于在]|born (?:and raised )?in)[\s:]{0,2}$/i

/** 想去北京, Should I move to Paris? Hi Florence */
const ELSEWHERE = /(?:[去到飞回嫁考]了?|\b(?:to|hi|hello|hey|dear|thanks?),?)\s?$/i
/** 男朋友在西安: perhaps somebody else's, which is asked. */
const OF_PARTNER = /(?:朋友|[男女]友|对象|老公|老婆)[是在]$/

export function saidOf(before: string, word: string, behind: string): Word['said'] {
  if (BIRTHPLACE.test(before)) return 'birthplace'
  if (OF_PARTNER.test(before)) return 'aside'
  return HOME.test(before) || ELSEWHERE.test(before) || HOME_BEHIND.test(word) || /^ now\b/.test(behind)
    ? 'home'
    : undefined
}

/** 我在成都出生, 我妈回四川乐山生的我 */
const BORN_THERE =
  /(?:^|[^该要想])[在回于]((?:(?![在回于])[\u4e00-\u9fff]){2,10}?)就?(?:出生|出世|生(?:[的了下]+(?![^\s,;。]{0,3}[孩娃儿女宝胎])|(?=$|[\s,;。])))/
/** 老家是安徽芜湖的; 生于北京时间8点 tells no place, but 出生地北京时间8点 and 生于北京时间不详 do. */
const FROM_THERE =
  /(?!.?生[于在]?[是在:\s]*北京时间(?![?不未没无忘记待暂模]))(?:老家|籍贯|祖籍|出生[地于在]?|(?:^|[^先学医])生[于在])[是在:\s]*([\u4e00-\u9fff]{2,10}?)(?=[的人]|[^\u4e00-\u9fff]|$)/

/** …，滨州的, 新疆伊犁人, 他也是邵阳的 */
const OF_THERE = /(?:^|[,;。\s])(?:[他她我]?也?是)?([\u4e00-\u9fff]{2,8})[的人](?=$|[,;。\s])/

function placeSaid(form: RegExp, plain: string, { findPlace }: ImportDeps): string | undefined {
  const [, place] = form.exec(plain) ?? []
  return place && attempt(() => findPlace?.(place), undefined) ? place : undefined
}

interface Word {
  text: string
  /** What a place there would be. */
  said?: 'birthplace' | 'home' | 'aside'
  /** Words with nothing but a blank between them share a run. */
  run: number
}

/** Tells tags, place and name apart; `label` is what stands before the first word, when that begins the line. */
function sorted(words: readonly Word[], deps: ImportDeps, label?: string): FieldSet {
  const fields: FieldSet = {}
  const tags = attempt(() => deps.relList?.() ?? [], [])
  const isTag = ({ text }: Word) => relSplit(text, tags).length > 0
  const rel = words.filter(isTag)
  if (rel.length) fields.rel = rel.map(({ text }) => text).join('、')

  const find = (text: string) => attempt(() => deps.findPlace?.(text), undefined) ?? undefined
  const others = joined(
    words.filter(word => !isTag(word)),
    text => !!find(text) || isRegion(text),
  )
  const all = others.map(({ text }) => (text.length > 1 ? find(text) : undefined))
  const places = all.map((place, i) => (/home|aside/.test(others[i]!.said ?? '') ? undefined : place))
  const at = placeAt(others, places)
  let [from, to] = [at, at + 1]
  if (at >= 0) {
    // the province before a city and the district behind it belong to the place
    const { prov, dist } = places[at]!
    if (from > 0 && others[from - 1]!.text.startsWith(prov)) from--
    if (!dist && to < others.length && find(`${others[at]!.text} ${others[to]!.text}`)?.dist) to++
    // Atlanta GA; London, Ontario is elsewhere
    if (isLatin(others[at]!.text) && to < others.length && isRegion(others[to]!.text)) to++
    fields.place = others
      .slice(from, to)
      .map(({ text }) => text)
      .join(' ')
  }
  // 高阳，男，1986年: a small place that is also a name; 客户 海宁 is one in any case
  const [alone] = others
  const isSmall = () => !!places[0]!.dist && hasSurname(alone!.text) && alone!.text.length < 4
  if (at === 0 && others.length === 1 && label !== undefined && (label || isSmall()))
    return { ...fields, place: undefined, name: alone!.text }
  const names = others.filter(
    (word, i) => (i < from || i >= to) && isName(word) && !isProvince(word.text) && !(word.said && all[i]),
  )
  // 闺蜜 王思雨
  const first = names.find(({ text }) => (isLatin(text) ? isCapital(text) : hasSurname(text))) ?? names[0]
  if (first) {
    // Latin names have several words
    const isPart = ({ text, run }: Word) =>
      isLatin(text) && run === first.run && isCapital(text) === isCapital(first.text)
    fields.name = isLatin(first.text)
      ? names
          .filter(isPart)
          .map(({ text }) => text)
          .join(' ')
      : first.text
  }
  return fields
}

const isName = ({ text }: Word) => CHINESE_NAME.test(text) || LATIN_WORD.test(text)
const isCapital = (word: string) => /^\p{Lu}/u.test(word)
const isLatin = (word = '') => /^\p{Script=Latin}/u.test(word)

/** New York is one word here, as are other Latin names of places. */
function joined(words: readonly Word[], isPlace: (text: string) => boolean): Word[] {
  const result = [...words]
  const text = (from: number, to: number) =>
    result
      .slice(from, to)
      .map(word => word.text)
      .join(' ')
  for (let from = 0; from < result.length; from++) {
    const { run } = result[from]!
    let to = from
    while (to - from < 4 && result[to]?.run === run && isLatin(result[to]!.text) && !isPlace(result[to]!.text)) to++
    while (to - from > 1 && !isPlace(text(from, to))) to--
    if (to - from > 1) result.splice(from, to - from, { ...result[from]!, text: text(from, to) })
  }
  return result
}

/** The first place, unless another one follows and only it leaves a word for the name: 张北 is also a county. */
function placeAt(words: readonly Word[], places: readonly (FoundPlace | undefined)[]): number {
  const born = places.findIndex((place, i) => place && words[i]!.said === 'birthplace')
  if (born >= 0) return born
  const first = places.findIndex(Boolean)
  const next = places.findIndex((place, i) => i > first && place && place.place !== places[first]?.place)
  return first === 0 && next > 0 && !words.some((word, i) => !places[i] && isName(word)) ? next : first
}
