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
import { S2T_PAIRS } from '../src/i18n/tw/characters.data.ts'

/** Readings that the search goes by, whatever the package holds for the usual one. */
const OURS =
  '长zhang 重zhong 行xing 乐le 都dou 厦sha 藏cang 蚌bang 什shen 解jie 单dan 仇chou 区qu 朴pu 翟di 缪mou 覃tan 尉wei ' +
  '曾ceng 查cha 女nv 绿lv 吕lv 略lve 虐nve 嗯n 六liu 佛fu 镕rong 薄bao 诶xi'

const { pinyin } = createRequire(import.meta.url)(resolve(process.argv[2] ?? '')) as {
  pinyin(char: string, options: { toneType: 'none'; v: true }): string
}

/** Characters that parents choose and the old standards lack. */
const NAMES =
  '镕瑄珺翀祎喆堃垚彧玙珝姵妏瑀琇旻峯燚玹琂瑢璠昉旸婳婠嬅淯赟珣琤骕奡芃嫕嬿寯峣嶒愔慜憙晢暐暻曈杬棽楒橦洢淏渟湉湜澔烜煐燊燏爔犇玠玓玭珅珵珽琀琎琸' +
  '瑆瑨皞矞禛翙翛虓袆锜霂龑瑈嵂翾苼彣'

const ours = new Map(OURS.split(' ').map(row => [row.charAt(0), row.slice(1)]))
const common = new Set(simplified())
const pairs = (S2T_PAIRS.match(/../g) ?? []).filter(pair => common.has(pair.charAt(0)) && !common.has(pair.charAt(1)))
// a character reads as its simplified form does
const simple = new Map(pairs.map(pair => [pair.charAt(1), pair.charAt(0)]))
const byReading = new Map<string, string>()
for (const char of new Set([...common, ...traditional(), ...simple.keys(), ...NAMES])) {
  const usual = simple.get(char) ?? char
  const reading = ours.get(usual) ?? pinyin(usual, { toneType: 'none', v: true })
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
function simplified(): string {
  return decoded('gb2312', 0xb0, 0xf7).replace(/[^\u4e00-\u9fff]/g, '')
}

/** The 5,401 common ones of Big5. */
function traditional(): string {
  return decoded('big5', 0xa4, 0xc6).replace(/[^\u4e00-\u9fff]/g, '')
}

function decoded(encoding: string, first: number, last: number): string {
  const bytes: number[] = []
  for (let row = first; row <= last; row++) {
    for (let cell = 0x40; cell <= 0xfe; cell++) {
      if (cell >= 0xa1 || (encoding === 'big5' && cell <= 0x7e)) bytes.push(row, cell)
    }
  }
  return new TextDecoder(encoding).decode(new Uint8Array(bytes))
}
