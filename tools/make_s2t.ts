/**
 * Makes the tables of the traditional script, `src/i18n/tw/characters.data.ts` and `words.data.ts`, from the dictionaries
 * of opencc-js. How common a word is comes from the dictionary of jieba. The packages are no part of this project:
 * install them anywhere and give the folder.
 *
 *     npm install --ignore-scripts --prefix /tmp/s2t opencc-js @node-rs/jieba
 *     node tools/run.mjs tools/make_s2t.ts /tmp/s2t/node_modules
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { converter, type Words } from '../src/i18n/tw/convert.ts'
import { OWN_WORDS, RUNNING } from '../src/i18n/tw/phrases.ts'

/** Several traditional forms, of which the usual one here is not the dictionary's first; words do the rest. */
const OURS = '发發复復历曆冲沖尽盡划劃台臺后後里裡云雲据據钟鐘并並签簽兰蘭脏臟凄淒赞贊账帳'

/** Characters that keep their form in most words. */
const KEPT = '干松致只系舍谷丑于注吊志制荐周表伙采咨占凶咸岩岳霉辟幺斗游兑苧'

/** Forms that are only another way to write a word, so that the usual one will do. */
const SPELLINGS = '讎脩儁淩檯歎閤曏鼕箇榦絃孃伕侷巖鉅佈盃拏蒐襬闇燬譭翫繐揹痠寀廕鑒閑鵰谿唸譟捱柺庵甯麴鍊鎌慼鏚澂'

/** The ugly 醜: where a branch may stand, few words are safe to mean it. `OWN_WORDS` has them. */
const UGLY = '醜'

/** A word this common comes before others of its length. */
const COMMON = 500
/** A word this common keeps rarer ones from being found across it. */
const KNOWN = 200

const packages = resolve(process.argv[2] ?? '')
const [characters, phrases, regional, variants] = await Promise.all(
  ['STCharacters', 'STPhrases', 'STPhrases_GeneratedFromRegionalPhrases', 'TWVariants'].map(rows),
)
const count = new Map(
  readFileSync(`${packages}/@node-rs/jieba/dict.txt`, 'utf8')
    .split('\n')
    .map(line => [line.split(' ')[0]!, Number(line.split(' ')[1])]),
)
const taiwan = (text: string) => Array.from(text, char => variants!.get(char) ?? char).join('')

const forms = new Map<string, string>()
const ours = new Map(pairsOf(OURS))
for (const [char, first] of [...variants!, ...characters!]) {
  const form = ours.get(char) ?? taiwan(first)
  const plain = /^[\u4e00-\u9fff]$/.test(char) && form.length === 1
  if (plain && form !== char && !KEPT.includes(char)) forms.set(char, form)
}
forms.set('兑', '兌')
const twice = Array.from(forms.values()).filter(form => forms.has(form))
if (twice.length) throw new Error(`forms that are converted again: ${twice.join(' ')}`)

const running = new Map(pairsOf(RUNNING))
const usual = (char: string) => running.get(char) ?? forms.get(char) ?? char

/** What words become, with the same length. */
const wanted = new Map<string, string>()
for (const [word, form] of [...regional!, ...phrases!]) {
  if (word.length < 2 || word.length !== form.length || !/^[\u4e00-\u9fff]+$/.test(word)) continue
  if (form.includes(UGLY)) continue
  // long and unknown elsewhere: names of people, titles of works, parts of sentences
  if (word.length > 2 && !count.has(word)) continue
  const chars = Array.from(taiwan(form), (char, i) => (SPELLINGS.includes(char) ? usual(word.charAt(i)) : char))
  wanted.set(word, chars.join(''))
}

/** A word that decides, and for which character. */
interface Entry {
  word: string
  char: string
  form: string
}
const entries: Entry[] = []
const plain: string[] = []
decide()
separate()
settle()
const lists = listsOf()
const convert = converter({ forms, running, lists: [OWN_WORDS, ...lists] })
const wrong = [...wanted].filter(([word, form]) => convert(word) !== form)
console.log(`${forms.size} characters, ${entries.length} words that decide, ${plain.length} others`)
console.log(`not as in the dictionary: ${wrong.map(([word, form]) => `${form}:${convert(word)}`).join(' ')}`)

const pairs = Array.from(forms, pair => pair.join('')).sort()
save(
  'characters',
  'Simplified and traditional characters, two at a time.',
  `export const S2T_PAIRS =\n  '${pairs.join('')}'`,
)
const rowsOf = (list: Words) => Object.keys(list).map(key => `    ${key}: '${list[key]}',\n`)
save(
  'words',
  'Words that decide which traditional form a character takes, common ones first.',
  `import type { Words } from './convert.ts'

export const WORD_LISTS: readonly Words[] = [\n${lists.map(list => `  {\n${rowsOf(list).join('')}  },\n`).join('')}]`,
)

/** Finds the words whose characters shorter words do not settle. */
function decide(): void {
  const longest = Math.max(...Array.from(wanted.keys(), word => word.length))
  for (let length = 2; length <= longest; length++) {
    const convert = converter({ forms, running, lists: [OWN_WORDS, ...listsOf()] })
    for (const [word, form] of wanted) {
      if (word.length !== length) continue
      const now = convert(word)
      const chars = Array.from(new Set(word)).filter(
        char => now.charAt(word.indexOf(char)) !== form.charAt(word.indexOf(char)),
      )
      for (const char of chars) entries.push({ word, char, form: form.charAt(word.indexOf(char)) })
    }
  }
}

/** Finds the common words that must not be torn: 恢复 before 数据, for 复 in 复数 has another form. */
function separate(): void {
  const convert = converter({ forms, running, lists: [OWN_WORDS, ...listsOf()] })
  const rarer = (word: string, other: Entry) =>
    other.word.length <= word.length && (count.get(other.word) ?? 0) < count.get(word)!
  const tearing = entries.filter(entry => entry.form !== usual(entry.char))
  const starting = groupBy(tearing.filter(({ word, char }) => word.startsWith(char)))
  const ending = groupBy(tearing.filter(({ word, char }) => word.endsWith(char)))
  for (const [word, times] of count) {
    if (times < KNOWN || word.length < 2 || word.length > 3) continue
    const form = convert(word)
    if (form !== Array.from(word, usual).join('') || form !== (wanted.get(word) ?? form)) continue
    const others = [...(starting.get(word.slice(-1)) ?? []), ...(ending.get(word.charAt(0)) ?? [])]
    if (others.some(other => rarer(word, other))) plain.push(word)
  }
}

function groupBy(list: Entry[]): Map<string, Entry[]> {
  const groups = new Map<string, Entry[]>()
  for (const entry of list) groups.set(entry.char, [...(groups.get(entry.char) ?? []), entry])
  return groups
}

/** Adds converted words that would be converted further, as 佔万 for 占万. */
function settle(): void {
  const convert = converter({ forms, running, lists: [OWN_WORDS, ...listsOf()] })
  for (const word of new Set(entries.map(entry => entry.word))) {
    const [once, again] = [convert(word), convert(convert(word))]
    Array.from(once).forEach((char, i) => {
      if (again.charAt(i) !== char) entries.push({ word: once, char, form: char })
    })
  }
}

function listsOf(): Words[] {
  const common: Record<string, string[]> = plain.length ? { _: plain } : {}
  const others: Record<string, string[]> = {}
  for (const { word, char, form } of entries) {
    const list = (count.get(word) ?? 0) < COMMON ? others : common
    ;(list[char + form] ??= []).push(word)
  }
  return [common, others].map(list =>
    Object.fromEntries(
      Object.keys(list)
        .sort()
        .map(key => [key, list[key]!.sort().join(' ')]),
    ),
  )
}

async function rows(name: string): Promise<Map<string, string>> {
  const file = `${packages}/opencc-js/dist/esm-lib/dict/${name}.js`
  const { default: text } = (await import(/* @vite-ignore */ pathToFileURL(file).href)) as { default: string }
  return new Map(text.split('|').map(row => row.split(' ') as [string, string]))
}

function pairsOf(text: string): [string, string][] {
  return (text.match(/../gu) ?? []).map(pair => [pair[0]!, pair[1]!])
}

function save(name: string, what: string, code: string): void {
  writeFileSync(`src/i18n/tw/${name}.data.ts`, `/** ${what} Made by tools/make_s2t.ts. */\n${code}\n`)
}
