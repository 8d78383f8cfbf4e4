/**
 * Makes the pinyin table, `src/i18n/pinyin.data.ts`, from the readings of pinyin-pro. The package is no part of this
 * project: install it anywhere and give its folder.
 *
 *     npm install --prefix /tmp/pinyin pinyin-pro@3.29.5
 *     node tools/run.mjs tools/make_pinyin.ts /tmp/pinyin/node_modules/pinyin-pro
 */
import { writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { resolve } from 'node:path'

/** Readings that the search goes by, whatever the package holds for the usual one. */
const OURS =
  '长zhang 重zhong 行xing 乐le 都dou 厦sha 藏cang 蚌bang 什shen 解jie 单dan 仇chou 区qu 朴pu 翟di 缪mou 覃tan 尉wei ' +
  '曾ceng 查cha 女nv 绿lv 吕lv 略lve 虐nve 嗯n 六liu 佛fu 镕rong 薄bao 诶xi'

const { pinyin } = createRequire(import.meta.url)(resolve(process.argv[2] ?? '')) as {
  pinyin(char: string, options: { toneType: 'none'; v: true }): string
}

const ours = new Map(OURS.split(' ').map(row => [row.charAt(0), row.slice(1)]))
const byReading = new Map<string, string>()
for (const char of `${characters()}镕`) {
  const reading = ours.get(char) ?? pinyin(char, { toneType: 'none', v: true })
  if (!/^[a-z]+$/.test(reading)) throw new Error(`${char} reads "${reading}"`)
  byReading.set(reading, (byReading.get(reading) ?? '') + char)
}
const rows = [...byReading].sort(([a], [b]) => (a < b ? -1 : 1)).map(([reading, chars]) => reading + chars)
writeFileSync(
  'src/i18n/pinyin.data.ts',
  `/** The characters of each reading, without tones; ü is written v. Made by tools/make_pinyin.ts. */\nexport const PINYIN_TEXT =\n  '${rows.join('')}'\n`,
)
console.log(`${rows.length} readings`)

/** The 6,763 characters of GB 2312. */
function characters(): string {
  const bytes: number[] = []
  for (let row = 0xb0; row <= 0xf7; row++) {
    for (let cell = 0xa1; cell <= (row === 0xd7 ? 0xf9 : 0xfe); cell++) bytes.push(row, cell)
  }
  return new TextDecoder('gb2312').decode(new Uint8Array(bytes))
}
