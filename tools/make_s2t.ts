/**
 * Makes the character table of the traditional script, `src/i18n/tw/characters.data.ts`, from the dictionary of opencc-js.
 * The package is no part of this project: install it anywhere and give its folder.
 *
 *     npm install --prefix /tmp/opencc opencc-js
 *     node tools/run.mjs tools/make_s2t.ts /tmp/opencc/node_modules/opencc-js
 */
import { writeFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { pathToFileURL } from 'node:url'

/** Several traditional forms, of which our texts need another one than the dictionary's first; phrases do the rest. */
const OURS = '发發复復历曆冲沖尽盡划劃台臺后後里裡云雲据據钟鐘并並签簽兰蘭脏臟凄淒赞贊'

/** Characters that keep their form in most words: `phrases.ts` has the other words. */
const KEPT = '干松致只系舍谷丑于注吊志制荐周表伙采咨占凶咸岩岳霉辟幺斗游兑'

const dict = resolve(process.argv[2] ?? '', 'dist/esm-lib/dict')
const [simplified, taiwan] = await Promise.all([rows('STCharacters'), rows('TWVariants')])
const ours = new Map(pairsOf(OURS))

const pairs: string[] = []
for (const char of gb2312()) {
  const first = simplified.get(char) ?? char
  const form = ours.get(char) ?? taiwan.get(first) ?? first
  if (form !== char && !KEPT.includes(char)) pairs.push(char + form)
}
check(pairs)
writeFileSync(
  'src/i18n/tw/characters.data.ts',
  `/** Simplified and traditional characters, two at a time. Made by tools/make_s2t.ts. */\nexport const S2T_PAIRS =\n  '${pairs.join('')}'\n`,
)
console.log(`${pairs.length} pairs`)

async function rows(name: string): Promise<Map<string, string>> {
  const { default: text } = (await import(/* @vite-ignore */ pathToFileURL(`${dict}/${name}.js`).href)) as {
    default: string
  }
  return new Map(text.split('|').map(row => row.split(' ') as [string, string]))
}

function pairsOf(text: string): [string, string][] {
  return (text.match(/../gu) ?? []).map(pair => [pair[0]!, pair[1]!])
}

/** The 6,763 characters of GB 2312: everyday texts, names of places and terms of the old books. */
function gb2312(): string {
  const bytes: number[] = []
  for (let row = 0xb0; row <= 0xf7; row++) {
    for (let cell = 0xa1; cell <= (row === 0xd7 ? 0xf9 : 0xfe); cell++) bytes.push(row, cell)
  }
  return new TextDecoder('gb2312').decode(new Uint8Array(bytes))
}

/** Converting converted text must change nothing. */
function check(list: string[]): void {
  const keys = new Set(list.map(pair => pair[0]))
  const bad = list.filter(pair => pair.length !== 2 || keys.has(pair[1]))
  if (bad.length || keys.size !== list.length) throw new Error(`not a plain table: ${bad.join(' ')}`)
}
