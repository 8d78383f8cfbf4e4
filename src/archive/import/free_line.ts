/** One person in one line, in whatever order: 林一，男，1988-11-23 14:20，杭州. */
import { findDate, OTHER_DATE } from './dates.ts'
import { PILLAR, parsePillars } from './pillars.ts'
import { type FieldSet, type FoundPlace, type ImportDeps, parseGender, relSplit } from './record.ts'
import { attempt, type Fold, foldOf, halfWidth, LUNAR, textOf } from './texts.ts'
import { TIME_TEXTS } from './times.ts'

/** Words that stand between the others; none of them is part of a name. */
const LABELS =
  /[公阳农阴新旧]历|出生[于地]?|生于|生日是?|时[间辰]|姓名|名字|性别|地点|[乾坤]造|我[叫是的]|(?:老师)?[你您]好|(?:^|\s)(?:lunar|solar|my name is|i'?m|(?:(?:i )?was )?born|on|at|in)(?=\s|$)|[:()[\]【】《》"“”]/gi
/** What says the gender when it stands alone. Within a name these characters say nothing. */
const GENDER = /^(?:[男女乾坤][命性方]?|[男女]士|male|female|[mf])$/i
/** What is no name when it stands alone. */
const NO_NAME =
  /^(?:闰月?|生|[上下中]午|午后|[半深午]夜|夜[里间晚]|晚[上间]|[早清凌]晨|早上|傍晚|不详|未知|[到至约]|左右|大[概约])$/
/** A line goes on about something else after so many words or dates. */
const MOST_WORDS = 40
const MOST_DATES = 4
const NAME = /^[\p{L}\p{M}·.'’-]{1,20}$/u

export function lineFields(line: unknown, deps: ImportDeps = {}, fold: Fold = foldOf(deps)): FieldSet {
  const text = halfWidth(textOf(line))
    .replace(/[,、;|_]/g, ' ')
    .replace(/-([男女])-/g, ' $1 ')
    .replace(/\s+/g, ' ')
    .trim()
  // folding keeps the places of the characters, so that a name can be taken as it was written
  const folded = fold(text)
  const whole = folded.length === text.length ? text : folded
  const date = findDate(text, fold)
  const pillars = parsePillars(folded)
  if (!date && !pillars) return { date: text }

  const fields: FieldSet = { ...(date && { date: text }), ...(pillars && { pillars: text }) }
  let rest = folded
  // the same day may stand there in the other calendar, or that of something else
  for (let other = date, i = 0; other && i < MOST_DATES; other = findDate(rest, fold), i++) {
    rest = rest.slice(0, other.from) + blank(rest.slice(other.from, other.to)) + rest.slice(other.to)
  }
  if (pillars) rest = rest.replace(PILLAR, blank)
  const gender = /女|坤造|\bfemale\b/i.test(rest) ? '女' : /乾造|先生|\bmale\b/i.test(rest) ? '男' : ''
  if (date?.lunar && LUNAR.test(rest)) fields.cal = '农历'
  rest = rest.replace(OTHER_DATE, blank).replace(TIME_TEXTS, blank).replace(LABELS, blank)

  const words: string[] = []
  for (const { index, 0: word } of matches(/\S+/g, rest)) {
    if (word === '夏令时') fields.dst = '是'
    else if (GENDER.test(word)) fields.gender ??= parseGender(word) ? '男' : '女'
    else if (!NO_NAME.test(word)) words.push(whole.slice(index, index + word.length).replace(/^[^\p{L}]+/u, ''))
  }
  if (!fields.gender && gender) fields.gender = gender
  return { ...fields, ...sorted(words.filter(Boolean).slice(0, MOST_WORDS), deps) }
}

const blank = (text: string) => ' '.repeat(text.length)

function* matches(pattern: RegExp, text: string): Generator<RegExpExecArray> {
  for (let match = pattern.exec(text); match; match = pattern.exec(text)) yield match
}

/** Tells tags, place and name apart. */
function sorted(words: readonly string[], deps: ImportDeps): FieldSet {
  const fields: FieldSet = {}
  const tags = attempt(() => deps.relList?.() ?? [], [])
  const isTag = (word: string) => relSplit(word, tags).length > 0
  const rel = words.filter(isTag)
  if (rel.length) fields.rel = rel.join('、')

  const find = (text: string) => attempt(() => deps.findPlace?.(text), undefined) ?? undefined
  const others = joined(
    words.filter(word => !isTag(word)),
    text => !!find(text),
  )
  const places = others.map(word => (word.length > 1 ? find(word) : undefined))
  const at = placeAt(others, places)
  let [from, to] = [at, at + 1]
  if (at >= 0) {
    // the province before a city and the district behind it belong to the place
    const { prov, dist } = places[at]!
    if (from > 0 && others[from - 1]!.startsWith(prov)) from--
    if (!dist && to < others.length && find(`${others[at]} ${others[to]}`)?.dist) to++
    fields.place = others.slice(from, to).join(' ')
  }
  const names = others.map((word, i) => ((i < from || i >= to) && NAME.test(word) ? word : ''))
  const first = names.findIndex(Boolean)
  if (first >= 0) {
    let end = first + 1
    // Latin names have several words
    while (isLatin(names[first]) && isLatin(names[end])) end++
    fields.name = names.slice(first, end).join(' ')
  }
  return fields
}

const isLatin = (word = '') => /^\p{Script=Latin}/u.test(word)

/** New York is one word here, as are other Latin names of places. */
function joined(words: readonly string[], isPlace: (text: string) => boolean): string[] {
  const result = [...words]
  for (let from = 0; from < result.length; from++) {
    let to = from
    while (to - from < 4 && isLatin(result[to]) && !isPlace(result[to]!)) to++
    while (to - from > 1 && !isPlace(result.slice(from, to).join(' '))) to--
    if (to - from > 1) result.splice(from, to - from, result.slice(from, to).join(' '))
  }
  return result
}

/** The first place, unless another one follows and only it leaves a word for the name: 张北 is also a county. */
function placeAt(words: readonly string[], places: readonly (FoundPlace | undefined)[]): number {
  const first = places.findIndex(Boolean)
  const next = places.findIndex((place, i) => i > first && place && place.prov !== places[first]?.prov)
  return first === 0 && next > 0 && !words.some((word, i) => !places[i] && NAME.test(word)) ? next : first
}
