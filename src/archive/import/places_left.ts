/** Places that stand in a free text and were not used: whoever has none may have been born there, and is asked. */
import { isNoName, isProvince } from './called.ts'
import { isRegion } from './countries.ts'
import { MONTH } from './date_forms.ts'
import { plainText } from './dates.ts'
import { saidOf } from './free_line.ts'
import { issue } from './issues.ts'
import type { RowOutcome } from './record.ts'
import type { FoundPlace, ImportDeps } from './shapes.ts'
import { attempt, type Fold } from './texts.ts'
import { marksIn } from './who.ts'

type Row = RowOutcome & { name: string }

interface PlaceLeft {
  text: string
  found: FoundPlace
  at: number
}

const GOES_THERE = /(?:来|[去在留][\u4e00-\u9fff]{2,4}还是|公司在|(?:^|[^ms]\s)from)\s?$/i
const NO_PLACE = /^(?:回归|时间|话|大学|地震|[东南西北]?路|火锅|啤酒|买房|结婚|\s(?:University|time))/

/** Longer texts are lists, whose places are read line by line. */
const LONGEST = 20_000

export function askingPlaces(rows: readonly Row[], text: string, deps: ImportDeps, fold: Fold): void {
  const lacking = rows.filter(
    ({ rec, issues }) => rec && !rec.place && !issues.some(({ code }) => code === 'place_unknown'),
  )
  if (!lacking.length || text.length > LONGEST) return
  const names = rows.map(({ rec, name }) => fold(rec?.name || name))
  const given = text.split('\n')
  const lines = given.map(line => plainText(line, fold))
  // a line tells of somebody by their name, or else by their year
  const plain = lines.join('\n')
  const marks = new Map(
    rows.map((row, i) => [row, names[i] && plain.includes(names[i]) ? names[i] : String(row.rec?.y).slice(2)]),
  )
  const isExample = ({ lv }: Row) => lv === 'skip'
  const told = lines
    .map((line, i) => ({
      line,
      about: new Set(rows.filter(row => line.includes(marks.get(row)!))),
      // folding keeps the places of the characters, so that 東京 can be asked about as it was written
      written: (word: string, at = line.indexOf(word)) =>
        given[i]!.length === line.length ? given[i]!.slice(at, at + word.length) : word,
    }))
    // nobody was born where 示例·李四 was
    .filter(({ about }) => !Array.from(about).some(isExample))
  const all = told.flatMap(({ line, about, written }) =>
    placesIn(line, deps)
      .filter(({ text }) => !names.some(name => name.includes(text)))
      .map(place => ({ ...place, text: written(place.text, place.at), line, about })),
  )
  // where somebody was born is asked of others, too, unless each tells their own or it is said of that one alone
  const used = new Set(rows.flatMap(({ rec }) => rec?.place || []))
  const isOpen = ({ found, line, at, about }: (typeof all)[number], row: Row) =>
    !used.has(found.place) ||
    (about.size === 1 && about.has(row)) ||
    (used.size === 1 && !(about.size && OF_ONE.test(line.slice(0, at))))
  const unknown = told
    .map(({ line, about, written }) => ({ about, text: written(lackingIn(line, names, deps) ?? '') }))
    .filter(({ text }) => text)
  for (const row of lacking) {
    const open = all.filter(place => isOpen(place, row))
    const toldOf = (places: typeof all) =>
      places.find(({ about }) => about.has(row)) ?? places.find(({ about }) => !about.size)
    // what nobody else has is likelier theirs
    const own = toldOf(open.filter(({ found }) => !used.has(found.place)))
    const other = own ? undefined : unknown.find(({ about }) => about.has(row))
    const place = own ?? (other ? undefined : toldOf(open))
    if (place) row.issues.push(issue('place_left', { v: place.text, ways: [{ place: place.found }, {}] }))
    else if (other) row.issues.push(issue('place_unknown', { v: other.text }))
    else continue
    row.lv = 'warn'
  }
}

/** 生于成都 */
const OF_ONE = /生[于在]\s?$/

/** 7:10 am, Leeds: behind what is told of a birth, a birthplace that the table lacks. */
const BORN_THEN = /\d|[ap]\.?m\b|night|hours|\bborn\b/g
const BEHIND =
  /(?:[,/–-]|\b(?:in|near|from|at))\s+((?:(?:upon )?\p{Lu}[\p{L}'’-]{1,40} ?){1,3})(?=\s*(?:[-–.,;(!?]|$|\bon\b))/gu
/** The same in 生于奎屯镇, 英国利兹. */
const LACKING = [
  /(?:^|[^该要想先学医])生[于在]([\u4e00-\u9fff]{2,10}?)(?=的|[^\u4e00-\u9fff]|$)/g,
  /在([\u4e00-\u9fff]{2,8}?)出?生(?=[的,，。;；\s]|$)/g,
  /(?:^|[^\u4e00-\u9fff])((?:[美英德法韩泰]国|新疆|西藏|青海)(?!留学|大学|[回读工人])[\u4e00-\u9fff]{2,8}?)(?=出?生|[^\u4e00-\u9fff]|$)/g,
]
const NO_NAME_OF_PLACE = new RegExp(`^(?:M[rs]s?|Dr|${MONTH})\\b|[年天时上里候家儿]$|医院$`, 'i')

function lackingIn(line: string, names: readonly string[], { findPlace }: ImportDeps): string | undefined {
  const found: string[] = []
  const next = (form: RegExp, from: number) => {
    form.lastIndex = from
    return form.exec(line)
  }
  for (let told = next(BORN_THEN, 0); told; ) {
    const place = next(BEHIND, BORN_THEN.lastIndex)
    if (place) found.push(place[1]!.trim())
    told = place && next(BORN_THEN, BEHIND.lastIndex)
  }
  for (const form of LACKING) line.replace(form, (_, text: string) => `${found.push(text.trim())}`)
  const isName = (text: string) =>
    !isRegion(text.split(' ').pop()!) && names.some(name => name && (name.includes(text) || text.includes(name)))
  const isKnown = (text: string) => !!attempt(() => findPlace?.(text), undefined)
  return found.find(
    text => !isKnown(text) && !NO_NAME_OF_PLACE.test(text) && !isNoName(text.split(' ')[0]!) && !isName(text),
  )
}

function placesIn(line: string, deps: ImportDeps): PlaceLeft[] {
  const { rest } = marksIn(line)
  // a district is as often a name, or a word: 平安, 大名, 建华
  const find = (text: string) => {
    const found = attempt(() => deps.findPlace?.(text), undefined)
    return found && (!found.dist || isProvince(text.slice(0, 2))) ? found : undefined
  }
  const places: PlaceLeft[] = []
  for (let at = 0; at < rest.length; at++) {
    const text = namesAt(rest, at).find(find)
    if (!text) continue
    const [before, behind] = [line.slice(Math.max(0, at - 40), at), line.slice(at + text.length)]
    const isElsewhere = GOES_THERE.test(before) || NO_PLACE.test(behind)
    if (!isElsewhere && saidOf(before, text + behind.slice(0, 2), behind) !== 'home')
      places.push({ text, found: find(text)!, at })
    at += text.length - 1
  }
  return places
}

/** What may be the name of a place that begins there. */
function namesAt(text: string, at: number): string[] {
  const [run = ''] = /^[\u4e00-\u9fff]{2,5}/.exec(text.slice(at, at + 5)) ?? []
  if (run) return [2, 3, 4, 5].filter(size => size <= run.length).map(size => run.slice(0, size))
  if (/\p{L}/u.test(text.charAt(at - 1))) return []
  const [words = ''] =
    /^(?!(?:Both|All) )\p{Lu}[\p{L}'’-]{2,}(?: \p{Lu}[\p{L}'’-]+){0,2}/u.exec(text.slice(at, at + 60)) ?? []
  const [first = ''] = words.split(' ')
  return isNoName(first) ? [] : [words, first]
}
