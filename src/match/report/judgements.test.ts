/** What the report says of two people follows from their charts: a row for each branch of each rule. */
import { expect, test } from 'vitest'
import { analyze } from '../../engine/match/match.ts'
import { type Book, bookOf, type PairFacts, summaryClass } from './book.ts'
import { elementsSection } from './elements.ts'
import { pairChapter } from './pair.ts'
import { personSection } from './person.ts'
import { pairSummary } from './summary.ts'
import { trioChapter } from './trio.ts'

/**
 * A plain string is a man's chart; the object form is for rows in which the sex matters.
 */
type Born = string | { gz: string; gender: 0 | 1 }

/**
 * Runs two charts through the real analysis and gives the book with its one pair. The language is
 * Chinese, so the texts expected below are the Chinese ones, and neither luck pillars nor stars
 * are supplied.
 */
function facts(a: Born, b: Born): { book: Book; pair: PairFacts } {
  const people = [a, b].map((born, i) => {
    const { gz, gender } = typeof born === 'string' ? { gz: born, gender: 1 } : born
    return { key: 'AB'.charAt(i), name: '', gender, gz: gz.split(' '), hu: false }
  })
  const context = { en: false, year: 2026, date: '', dy: [], starsFor: () => null }
  const book = bookOf(analyze(people), context)
  return { book, pair: book.pairs[0]! }
}

/**
 * Takes the tags out, so that a sentence can be matched even where markup parts it.
 */
const plain = (markup: unknown) => String(markup).replace(/<[^>]*>/g, '')

/**
 * One 木, the day master, against six 金 and one 火. This chart and the next two share the day stem
 * 甲, so an element falls in the same group for all three and only the strength changes the remark.
 */
const WEAK = '庚申 庚申 甲申 庚午'
/**
 * Six 木 with one 火 and one 水.
 */
const STRONG = '甲寅 丙寅 甲寅 甲子'
/**
 * Three 木, two 土 and one each of 水, 火 and 金. No element is missing, which the row about nothing
 * lacking also relies on.
 */
const BALANCED = '甲子 戊辰 甲寅 庚午'
/** Charts that hold nothing but one element. */
const ALL = {
  木: '甲寅 甲寅 甲寅 甲寅',
  火: '丙午 丙午 丙午 丙午',
  土: '戊戌 戊戌 戊戌 戊戌',
  金: '庚申 庚申 庚申 庚申',
  水: '壬子 壬子 壬子 壬子',
}

// Weak and strong are tried with all five elements, since each group picks one of two remarks. For
// the balanced, two rows are enough to show that no remark is made and that the closing sentence
// takes its place.
test.each([
  [WEAK, '偏弱', '水', '印', '帮身，身弱所喜'],
  [WEAK, '偏弱', '木', '比劫', '帮身，身弱所喜'],
  [WEAK, '偏弱', '火', '食伤', '泄耗克身，身弱不喜'],
  [WEAK, '偏弱', '土', '财', '泄耗克身，身弱不喜'],
  [WEAK, '偏弱', '金', '官杀', '泄耗克身，身弱不喜'],
  [STRONG, '偏强', '水', '印', '再添力量，身强不喜'],
  [STRONG, '偏强', '木', '比劫', '再添力量，身强不喜'],
  [STRONG, '偏强', '火', '食伤', '泄耗制衡，身强所喜'],
  [STRONG, '偏强', '土', '财', '泄耗制衡，身强所喜'],
  [STRONG, '偏强', '金', '官杀', '泄耗制衡，身强所喜'],
  [BALANCED, '中和', '水', '印', ''],
  [BALANCED, '中和', '金', '官杀', ''],
] as const)('for %s (%s) much %s is %s: %s', (viewer, level, element, group, remark) => {
  // B holds a single element, so the strongest is never tied and the sentence keeps its simple
  // form.
  const { book, pair } = facts(viewer, ALL[element])
  expect(plain(elementsSection(book.voice, pair))).toContain(
    `A 旺衰「${level}」；B 最旺的五行对 A：「${element}」属${group}${remark ? `（${remark}）。` : '。中和者不按扶抑取舍。'}`,
  )
})

test('a word about people is explained where it stands, and only there', () => {
  const said = (a: string, b: string) => {
    const { book, pair } = facts(a, b)
    return plain(pairChapter(book, pair, 3))
  }
  // nobody is weak or strong, and 甲 meets 甲
  expect(said(BALANCED, BALANCED)).not.toMatch(/「不喜」是说|「克」说的是/)
  // One weak person is enough to bring the explanation.
  expect(said(WEAK, BALANCED)).toContain('「不喜」是说')
  // 丙 controls 庚, 甲 feeds 丙
  expect(said(ALL.火, ALL.金)).toContain('「克」说的是')
  expect(said(ALL.木, ALL.火)).not.toContain('「克」说的是')
  // once, also where only branches do: 卯 controls 丑, and 寅 controls 辰
  expect(said('乙卯 甲子 甲寅 甲子', '乙丑 甲子 甲辰 甲子').match(/「克」说的是/g)).toHaveLength(1)
})

// A string is matched as part of the section, so the same two charts can serve several rows: all 木
// against all 水 gives one lack in each direction and three that both share, of which 火 is tested.
test.each([
  // none, and three: also where another element is stronger
  ['甲寅 甲寅 甲寅 甲寅', '庚申 庚午 甲寅 甲寅', 'A 缺「金」；B 有 3 个'],
  [ALL.木, ALL.水, 'A 缺「水」；B 有 8 个、是其最旺。「水」对 A（日主甲木）属「印」。'],
  [ALL.木, ALL.水, 'B 缺「木」；A 有 8 个、是其最旺。「木」对 B（日主壬水）属「食伤」。'],
  [ALL.木, ALL.水, '两人都缺「火」：它对 A 属「食伤」，对 B 属「财」。'],
  [BALANCED, BALANCED, '没有一方缺、另一方多的五行，也没有两人都缺的。'],
])('what one lacks and the other has: %s × %s', (a, b, said) => {
  const { book, pair } = facts(a, b)
  expect(plain(elementsSection(book.voice, pair))).toContain(said)
})

// In these rows a total of two or fewer is quiet, even at 2 to 0. From three on the proportion
// counts and not the bare difference: 3 to 2 is heMore while 4 to 3 is even, though both differ by
// one. The clashing side mirrors this.
test.each([
  ...(
    [
      [0, 0],
      [1, 1],
      [2, 0],
    ] as const
  ).map(([he, clash]) => [he, clash, 'quiet'] as const),
  ...(
    [
      [2, 1],
      [3, 2],
      [3, 0],
    ] as const
  ).map(([he, clash]) => [he, clash, 'heMore'] as const),
  ...(
    [
      [2, 2],
      [4, 3],
      [3, 4],
    ] as const
  ).map(([he, clash]) => [he, clash, 'even'] as const),
  ...(
    [
      [1, 2],
      [2, 3],
      [0, 3],
    ] as const
  ).map(([he, clash]) => [he, clash, 'clashMore'] as const),
])('%i combining and %i clashing: %s', (he, clash, prevails) => {
  expect(summaryClass({ he, clash })).toBe(prevails)
})

// Only the day branch varies; the stem stays 甲. That makes pillars such as 甲丑 and 甲亥, which are
// not among the sixty, so the analysis has to go on taking stem and branch separately for these
// rows to work.
test.each([
  ['甲子', '甲丑', '六合，核心一层相合。'],
  ['甲寅', '甲亥', '六合、六破，核心一层亲近中带摩擦。'],
  ['甲子', '甲午', '六冲，核心一层需要多磨合。'],
  ['甲寅', '甲巳', '相刑、六害，核心一层需要多磨合。'],
  ['甲子', '甲寅', '没有合冲刑害破。'],
])('the summary of the day pillars %s and %s: %s', (one, other, said) => {
  const { book, pair } = facts(`甲子 甲子 ${one} 甲子`, `甲子 甲子 ${other} 甲子`)
  expect(plain(pairSummary(book, pair))).toContain(said)
})

// The five states of one day master, one for each relation between 木 and the element of the month.
test.each([
  ['寅', '月令与日主同为木', '旺'],
  ['子', '水生木，月令生日主', '相'],
  ['午', '木生火，日主生月令', '休'],
  ['辰', '木克土，日主克月令', '囚'],
  ['申', '金克木，月令克日主', '死'],
])('甲 in the month of %s: %s', (month, why, state) => {
  // The month is the second pillar. B is there because a match needs another person, and has no
  // part in the result.
  const { book } = facts(`甲子 甲${month} 甲子 甲子`, BALANCED)
  expect(plain(personSection(book.voice, book.match.people[0]!, '2.1'))).toContain(`${why}，日主在月令处于「${state}」`)
})

/**
 * Varies the day stem and the sex and nothing else; every branch is 子, so differences between rows
 * come from the stems.
 */
const of = (stem: string, gender: 0 | 1) => ({ gz: `甲子 甲子 ${stem}子 甲子`, gender })
const SPOUSE = /妻星|夫星/
// Each row lists what must be said, and an empty list means that no such star may be named at all.
// The remark on who is 阳干 is expected for 甲 with 己, the stems that combine, and not for 甲 with 戊
// or 庚.
test.each([
  // a man's wealth and a woman's officer, and nothing else
  [of('甲', 1), of('己', 0), ['B 的日干正是 A 的正妻星', 'A 的日干正是 B 的正夫星', '这里男方是阳干、女方是阴干']],
  [of('甲', 1), of('戊', 0), ['B 的日干正是 A 的偏妻星', 'A 的日干正是 B 的偏夫星（七杀）']],
  [of('甲', 0), of('己', 1), ['这里女方是阳干、男方是阴干']],
  [of('庚', 1), of('甲', 0), ['B 的日干正是 A 的偏妻星', 'A 的日干正是 B 的偏夫星（七杀）']],
  [of('甲', 1), of('己', 1), []],
  [of('甲', 0), of('庚', 1), ['B 的日干正是 A 的偏夫星（七杀）', 'A 的日干正是 B 的偏妻星']],
  [of('甲', 0), of('庚', 0), []],
  [of('甲', 1), of('丙', 0), []],
])('stars of husband and wife: %j × %j', (a, b, said) => {
  const { book, pair } = facts(a, b)
  const text = plain(pairChapter(book, pair, 3))
  for (const one of said) expect(text).toContain(one)
  // Checks both ways: the words must appear where the row expects them and be absent where it does
  // not.
  expect(SPOUSE.test(text)).toBe(said.some(one => SPOUSE.test(one)))
  expect(/这里[男女]方/.test(text)).toBe(said.some(one => one.startsWith('这里')))
})

// The element gives the group and the polarity chooses within it. 己 is 土, which 甲 controls, so 财;
// 甲 is yang and 己 yin, so 正财. The last column looks back from the other side: 己 is controlled by 甲
// of the other polarity, so 正官.
test.each([
  ['甲', '比肩', '同我为比劫，阴阳相同为比肩', '比肩'],
  ['乙', '劫财', '同我为比劫，阴阳相异为劫财', '劫财'],
  ['丙', '食神', '我生为食伤，阴阳相同为食神', '偏印'],
  ['丁', '伤官', '我生为食伤，阴阳相异为伤官', '正印'],
  ['戊', '偏财', '我克为财，阴阳相同为偏', '七杀'],
  ['己', '正财', '我克为财，阴阳相异为正', '正官'],
  ['庚', '七杀', '克我为官杀，阴阳相同为七杀，即偏官', '偏财'],
  ['辛', '正官', '克我为官杀，阴阳相异为正', '正财'],
  ['壬', '偏印', '生我为印，阴阳相同为偏', '食神'],
  ['癸', '正印', '生我为印，阴阳相异为正', '伤官'],
])('to 甲, %s is %s: %s', (stem, god, why, back) => {
  const { book, pair } = facts(`甲子 甲子 甲子 甲子`, `甲子 甲子 ${stem}子 甲子`)
  const text = plain(pairChapter(book, pair, 3))
  expect(text).toContain(`以 A 看 B 为「${god}」，以 B 看 A 为「${back}」`)
  expect(text).toContain(`B 的日干「${stem}」是 A 的「${god}」（${why}）`)
})

// 寅亥 and 巳申 combine and harm at once. 子丑 only combines and 子午 only clashes, so neither may bring
// the traditional name.
test.each([
  ['寅', '亥', '「寅」「亥」既六合又六破：传统称「合中有破」'],
  ['巳', '申', '「巳」「申」既六合又相刑、六破：传统称「合中有刑」「合中有破」'],
  ['子', '丑', ''],
  ['子', '午', ''],
])('a bond with a thorn needs both: %s and %s', (x, y, said) => {
  const { book, pair } = facts(`甲戌 甲戌 甲${x} 甲戌`, `甲戌 甲戌 甲${y} 甲戌`)
  // Keeps the text between the two headings, so that a phrase about the other pillars cannot
  // satisfy the row. It depends on the wording of both headings: if the first one changes, the
  // layer is empty and the rows that expect a text fail.
  const [, days = ''] = plain(pairChapter(book, pair, 3)).split('夫妻宫相见')
  const layer = days.split('生肖与年命')[0]!
  expect(layer).toContain(said)
  expect(layer.includes('传统称')).toBe(said !== '')
})

test('three people borrow from outside what none of them has, and nothing else', () => {
  // Together the three hold fifteen 木, eight 火 and one 金, the last from the 庚 of C. 土 and 水 are at
  // zero.
  const people = [ALL.木, ALL.火, '庚寅 甲寅 甲寅 甲寅'].map((gz, i) => ({
    key: 'ABC'.charAt(i),
    name: '',
    gender: 1,
    gz: gz.split(' '),
    hu: false,
  }))
  const match = analyze(people)
  const book = bookOf(match, { en: false, year: 2026, date: '', dy: [], starsFor: () => null })
  const text = plain(trioChapter(book, match.trio!))
  expect(text).toContain('三人加起来，「木」最多')
  // Compares the whole list in its order, so a line about 金, which one of them does have, would
  // fail the test.
  expect(text.match(/「.」还是没有/g)).toEqual(['「土」还是没有', '「水」还是没有'])
})
