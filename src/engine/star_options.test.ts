/*
 * Checks the configuration mapping and the ordered Chinese-to-English replacements by exact
 * results, without running the star engine.
 */
import { expect, test } from 'vitest'
import { basisInEnglish, starOptions } from './star_options.ts'

test.each([
  ['年干甲→丑；日干甲→丑', 'Year Stem 甲 → 丑; Day Stem 甲 → 丑'],
  ['日甲见寅', 'Day 甲 sees 寅'],
  ['日癸亥时癸丑拱禄', 'Day 癸亥 Hour 癸丑 embrace Lu'],
  ['阳年男·年支子→未', 'yang year · male · Year Branch 子 → 未'],
  ['年支酉后三→午', 'Year Branch 酉 −3 → 午'],
  ['子月德壬癸戊己秀丙辛甲己', '子 month: virtue 壬癸戊己 grace 丙辛甲己'],
  ['春月·日柱戊寅', 'spring month · Day Pillar 戊寅'],
])('%s in English', (zh, en) => {
  expect(basisInEnglish(zh)).toBe(en)
})

test('only what the configuration sets becomes an option', () => {
  expect(starOptions()).toEqual({})
  // Empty `variants` and `order` are dropped, and `ext` reaches the engine under the name
  // `enable`.
  expect(starOptions({ variants: {}, ext: { tianguan: true }, order: [] })).toEqual({ enable: { tianguan: true } })
})
