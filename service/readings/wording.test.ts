/*
 * Checks the wording tables from both ends: as `readWording` hands them out for a chart, and as
 * raw lines of the files. The key lists fix which rows each table has and in what order, and later
 * tests rely on that order when they take a row by its number. `emptyIn` walks a finished wording
 * and returns the paths of missing texts, so a failure names the place. The last test goes on
 * through `readingInput` and `render` to the HTML.
 */
import { expect, test } from 'vitest'
import { BRANCHES, PILLARS, STEMS } from '../../src/calendar/ganzhi.ts'
import { readingInput } from '../../src/reading/input.ts'
import { render } from '../../src/reading/report/render.ts'
import { readWording, WORDING_LANGUAGES } from '../../src/reading/wording.ts'
import { WORDING_FILES, wordingFor } from './wording.ts'

/**
 * The order counts: tables are compared with it row by row, and `WX_HEALTH[3]` below is metal
 * because 金 stands fourth.
 */
const ELEMENTS = ['木', '火', '土', '金', '水']
const TEN_GODS = ['比肩', '劫财', '食神', '伤官', '偏财', '正财', '七杀', '正官', '偏印', '正印']

/** How many characters a text may have, by its field; the report has no room for more. */
const LENGTHS: Record<string, [number, number]> = {
  habit: [10, 48],
  img: [1, 2],
  mood: [2, 2],
  scene: [10, 52],
  career: [40, 68],
  family: [40, 68],
  love: [40, 68],
  love_m: [40, 68],
  love_f: [40, 68],
  study: [40, 68],
  social: [40, 68],
  organ: [5, 6],
  strong: [25, 55],
  weak: [25, 50],
  care: [15, 28],
  strong_care: [15, 28],
  keyword: [2, 4],
  strength: [30, 50],
  shadow: [30, 50],
  grow: [6, 10],
  theme: [5, 10],
  focus: [35, 60],
  body: [14, 45],
  text: [40, 60],
  line: [8, 22],
}

/** What the app never says. */
const WORN =
  /愿你|拥抱|治愈|温柔以待|岁月静好|向阳而生|静待花开|与自己和解|更好的自己|能量|内核|松弛感|赋能|真正的|不是[^。]*而是|既[^。]*又|[—…！～~!]|embrace|journey|nurture|unlock|navigate|truly|gentle reminder|best self|not just|more than/i

/** Pictures may have a school in them. */
const SCHOOL =
  /(学校|同学|老师|作业|功课|课间|下课|书包|橡皮|考试|at school|schoolbag|classmate|teacher|homework|\bexams?\b).{0,20}/gi

/** Where a text is missing. Those for the young may be: there the others do for everybody. */
function emptyIn(value: unknown, at = ''): string[] {
  // `.young.` has to stand inside the path: an empty text at `.a.young.b` passes, one at
  // `.a.young` is reported.
  if (typeof value === 'string') return value || at.includes('.young.') ? [] : [at]
  const entries = Object.entries(value as object)
  return entries.length ? entries.flatMap(([key, inner]) => emptyIn(inner, `${at}.${key}`)) : [at]
}

test.each(WORDING_LANGUAGES)('the tables have a text for every key (%s)', language => {
  const wording = readWording(WORDING_FILES, '', language)
  // 10 stems by 5 elements, 2 by 12 branches, then the 10 stems alone: 84 rows, in this order and
  // without duplicates.
  expect(wording.OPEN.map(row => row.about)).toEqual([
    ...STEMS.flatMap(stem => ELEMENTS.map(wx => stem + wx)),
    ...['时', '月'].flatMap(of => BRANCHES.map(branch => branch + of)),
    ...STEMS,
  ])
  expect(wording.GAN_IMG.map(row => row.gan)).toEqual(STEMS)
  expect(wording.ZHI_IMG.map(row => row.zhi)).toEqual(BRANCHES)
  expect(wording.RIZHU_SCENE.map(row => row.gz)).toEqual(PILLARS)
  expect(wording.WX_HEALTH.map(row => row.wx)).toEqual(ELEMENTS)
  expect(wording.SS_DIM.map(row => row.ss)).toEqual(TEN_GODS)
  expect(wording.RI_PERSONA.map(row => row.gan)).toEqual(STEMS)
  expect(wording.RI_PERSONA.map(row => row.keywords.length)).toEqual(STEMS.map(() => 4))
  expect(wording.LN.liunian.map(row => row.ss)).toEqual(TEN_GODS)
  expect(wording.ENC.by_wx.map(row => row.wx)).toEqual(ELEMENTS)
  // The pillars decide which texts are picked, so a single chart would leave some of them unseen.
  for (const pillars of PILLARS.slice(0, 20)) expect(emptyIn(readWording(WORDING_FILES, pillars, language))).toEqual([])
})

test('each text has two languages, its length, and no worn-out word', () => {
  const lines = Object.values(WORDING_FILES)
    .flatMap(file => file.split('\n'))
    .filter(line => line.includes('|'))
  // An unknown field gets the range 0 to 0, so its text is always too long; `study_young` is
  // measured as `study`. A line whose bars lack their spaces does not split and is odd for want of
  // English.
  const odd = lines.filter(line => {
    const [field = '', chinese = '', english = '', ...rest] = line.split(' | ')
    const [least, most] = LENGTHS[field.replace('_young', '')] ?? [0, 0]
    return !english || rest.length || chinese.length < least || chinese.length > most || WORN.test(line)
  })
  expect(odd).toEqual([])
  expect(new Set(lines.map(line => line.split(' | ')[1])).size).toBe(lines.length)
})

test('what to try stands with the scene that it belongs to', () => {
  const metal = new Map(
    PILLARS.map(pillars => readWording(WORDING_FILES, pillars).WX_HEALTH[3]!).map(row => [row.strong, row.strong_care]),
  )
  // With exactly two pairs, as checked below, one has both the letters and their advice and the
  // other has neither; a mixed pair would fail.
  expect(Array.from(metal, ([scene, care]) => [/旧信/.test(scene), /挑一封/.test(care)])).toEqual(
    expect.arrayContaining([
      [true, true],
      [false, false],
    ]),
  )
  expect(metal.size).toBe(2)
})

test('a chart keeps its texts, and others get others', () => {
  const socialOf = (pillars: string) => readWording(WORDING_FILES, pillars).SS_DIM[0]!.social
  expect(socialOf('甲子 丙寅 甲午 乙亥')).toBe(socialOf('甲子 丙寅 甲午 乙亥'))
  expect(new Set(PILLARS.map(socialOf)).size).toBe(4)
})

test.each(WORDING_LANGUAGES)('small children are told nothing of school (%s)', lang => {
  const told = PILLARS.flatMap((day, i) => {
    // Each step gives another pillar of the chart: for i = 1 they are numbers 15, 27, 1 and 59.
    // Birth years run from 2020 to 2026, against a present year fixed at 2026.
    const gz4 = [7, 13, 0, 29].map(step => PILLARS[(i + step * i + step) % 60]!)
    gz4[2] = day
    const chart = { gz4, gender: (i % 2) as 0 | 1, hu: false, birthYear: 2020 + (i % 7), luck: [] }
    const about = { name: '', showAnhe: false, famousMatch: null, lang }
    const input = readingInput(chart, { year: 2026, gan: '丙', zhi: '午' }, about)
    return String(render(input, wordingFor(gz4.join(''), lang)).html).match(SCHOOL) ?? []
  })
  expect(told).toEqual([])
})
