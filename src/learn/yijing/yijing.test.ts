/*
 * Checks the table of hexagrams against expected values: name, number, palace and stems for eight
 * samples, then palace sizes and texts for the whole table. The tests share `YI_BASE`, where a
 * hexagram sits at its number less one, and `hexagramTexts()` has to keep that same order. The
 * last group needs no table: it sends a passage through `toTraditional` and then `asPrinted`.
 */
import { expect, test } from 'vitest'
import { toTraditional } from '../../i18n/tw/index.ts'
import { asPrinted } from './classical.ts'
import { hexagramTexts } from './hexagram.ts'
import { naJia, palaceOf } from './palaces.ts'
import { linesOf, YI_BASE, yiFullName, yiXt64 } from './trigrams.ts'

test.each([
  [1, '乾为天', 1, '乾', '内甲外壬'],
  [2, '坤为地', 64, '坤', '内乙外癸'],
  [3, '水雷屯', 30, '坎', '内庚外戊'],
  [5, '水天需', 6, '坤', '内甲外戊'],
  [24, '地雷复', 32, '坤', '内庚外癸'],
  [44, '天风姤', 33, '乾', '内辛外壬'],
  [54, '雷泽归妹', 12, '兑', '内丁外庚'],
  [64, '火水未济', 43, '离', '内戊外己'],
])('hexagram %i is %s', (number, name, xt, palace, stems) => {
  const hexagram = YI_BASE[number - 1]!
  expect([yiFullName(hexagram), yiXt64(hexagram), palaceOf(hexagram), naJia(hexagram)]).toEqual([
    name,
    xt,
    palace,
    stems,
  ])
})

test('each palace has eight hexagrams', () => {
  const members = YI_BASE.map(palaceOf)
  for (const palace of new Set(members)) expect(members.filter(of => of === palace).length, palace).toBe(8)
})

test('all hexagrams have their texts, and the lines carry the names that their figure gives them', () => {
  const texts = hexagramTexts()
  expect(texts.length).toBe(64)
  texts.forEach(({ yao, yong, yi, shi }, at) => {
    const hexagram = YI_BASE[at]!
    const labels = linesOf(hexagram).map((line, i) => {
      // Lines count from the bottom. At i = 0 and 5 the remainder is 0, so the place comes first:
      // hexagram 3 gives 初九, 六二, 六三, 六四, 九五, 上六.
      const [place, kind] = ['初二三四五上'.charAt(i), line ? '九' : '六']
      return i % 5 ? kind + place : place + kind
    })
    expect(yao.map(text => text.split('：')[0])).toEqual(labels)
    expect(yong !== undefined, hexagram.name).toBe(at < 2)
    expect(shi.map(line => line.length)).toEqual([7, 7, 7, 7])
    expect(yi[0].length >= 47 && yi[0].length <= 80 && yi[1].length > 80, hexagram.name).toBe(true)
  })
})

// The right form depends on the passage: 干 becomes 幹 in one and 乾 in another, 系 becomes 係 or 繫,
// while 后 and 机 stay.
test.each([
  ['云上于天，需；君子以饮食宴乐。', '雲上於天，需；君子以飲食宴樂。'],
  ['天地交，泰；后以财成天地之道', '天地交，泰；后以財成天地之道'],
  ['初六：干父之蛊，有子，考无咎', '初六：幹父之蠱，有子，考无咎'],
  ['初九：闲有家，悔亡。', '初九：閑有家，悔亡。'],
  ['六四：无不利，㧑谦。', '六四：无不利，撝謙。'],
  ['九二：涣奔其机，悔亡。', '九二：渙奔其机，悔亡。'],
  ['拘系之，乃从维之。王用亨于西山。', '拘係之，乃從維之。王用亨于西山。'],
  ['其亡其亡，系于苞桑。', '其亡其亡，繫于苞桑。'],
  ['噬干肉，得黄金', '噬乾肉，得黃金'],
  ['夫征不复，妇孕不育', '夫征不復，婦孕不育'],
])('%s in traditional editions', (text, printed) => {
  expect(asPrinted(toTraditional(text))).toBe(printed)
})
