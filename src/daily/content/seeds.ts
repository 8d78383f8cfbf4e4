/**
 * What there is to read without a service: lines of the classics and terms of the glossary, in an order that looks like
 * chance and is the same on every device. Both tables are large, so this is loaded only when it is needed.
 */
import { qwHash } from '../../base/hash.ts'
import type { ContentItem, ContentKind } from '../../cloud/wire.ts'
import { CLASSIC_QUOTES } from '../../learn/library/books.ts'
import { KB } from '../../terms/glossary.ts'
import { bare } from './items.ts'

export type Seeds = Readonly<Record<ContentKind, readonly ContentItem[]>>

/** When a book was written, by whom, and what it is about. */
const SEED_BOOKS: Readonly<Record<string, readonly [era: string, author: string, tag: string]>> = {
  尚书: ['先秦', '', '五行'],
  黄帝内经: ['', '', '养生'],
  周易: ['先秦', '', '易理'],
  春秋繁露: ['西汉', '董仲舒', '五行'],
  白虎通义: ['东汉', '班固', '五行'],
  五行大义: ['隋', '萧吉', '五行'],
  渊海子平: ['宋', '', '命理'],
  三命通会: ['明', '万民英', '命理'],
  子平真诠: ['清', '沈孝瞻', '命理'],
  滴天髓: ['', '', '命理'],
  穷通宝鉴: ['清', '', '命理'],
}

const CAT_TAGS: Readonly<Record<string, string>> = {
  神煞: '命理',
  黄历: '时令',
  干支: '命理',
  五行: '五行',
  命理: '命理',
}

/** The category of a term by that of its entry in the glossary. */
function catOf(category: string): string {
  if (category.startsWith('黄历')) return '黄历'
  return { 神煞: '神煞', 干支关系: '干支', 纳音: '五行', 五行: '五行' }[category] ?? '命理'
}

/** The first clause of an explanation. */
export function briefOf(text: string): string {
  const clause = text.split(/[。；]/, 1)[0]!
  return clause.length > 40 ? `${clause.slice(0, 39)}…` : clause
}

const PUNCTUATION =
  /[\s\u3000-\u303F\uFF00-\uFF0F\uFF1A-\uFF20\uFF3B-\uFF40\uFF5B-\uFF65\u2010-\u2027\u2030-\u205E!-/:-@[-`{-~·]/g

/** What two items that say the same have in common. */
function tkeyOf(k: ContentKind, { term = '', text = '' }: Partial<ContentItem>): string {
  return k === 'word' ? term.replace(/\s/g, '').slice(0, 40) : text.replace(PUNCTUATION, '').slice(0, 120)
}

/** Terms that speak of death, burial, illness, loss or loneliness: nobody is greeted by them. */
const GLOOMY = new Set(
  (
    '衰 病 死 墓 绝 羊刃 流霞 劫煞 亡神 披麻 六厄 孤辰 寡宿 丧门 吊客 元辰 勾绞煞 破碎 披头 飞刃 血刃 阴差阳错 十恶大败 孤鸾煞 九丑 ' +
    '天罗地网 童子煞 空亡 截路空亡 隔角 凶神宜忌 胎神 鸣吠 鸣吠对 破日 危日 闭日 天刑 朱雀 白虎 天牢 玄武 勾陈 鬼宿'
  ).split(' '),
)

/** The beginnings of lines that would do the same to somebody who is ill or has lost much. */
const GLOOMY_LINES = /^(病已成|阴平阳秘|一极备|积善之家|衰则变官为鬼)/

/** Whether almanacs call a group of stars lucky: what is told of the stars is the better part. */
const VERDICT = /旧历书（通书）列为[吉凶]宿。——通书通说$/

export function seedsFrom(
  quotes: Iterable<readonly [title: string, lines: readonly { q: string; v: string; p: string }[]]>,
  terms: Iterable<readonly [term: string, entry: { c: string; d: string }]>,
): Seeds {
  const lines = Array.from(quotes).flatMap(([title, lines]) => {
    const source = bare(title).split('·', 1)[0]!
    const [era, author, tag] = SEED_BOOKS[source] ?? ['', '', '']
    const tags = tag ? [tag] : []
    return lines
      .filter(({ q }) => !GLOOMY_LINES.test(q))
      .map(({ q, v, p }) => ({ text: q, gloss: v, source, chapter: p, era, author, tags }))
  })
  const words = Array.from(terms)
    .filter(([term, { c, d }]) => d && !c.includes('凶神') && !GLOOMY.has(term))
    // another name of the same thing has its text
    .filter(([, { d }], i, all) => all.findIndex(([, other]) => other.d === d) === i)
    .map(([term, { c, d }]) => {
      const category = catOf(c)
      return { term, category, brief: briefOf(d), detail: d.replace(VERDICT, ''), tags: [CAT_TAGS[category]!] }
    })
  return { read: inOrder('read', lines), word: inOrder('word', words) }
}

/** Items that say the same are taken once. */
function inOrder(k: ContentKind, items: readonly Omit<ContentItem, 'id'>[]): ContentItem[] {
  const byKey = new Map<string, Omit<ContentItem, 'id'>>()
  for (const item of items) {
    const key = tkeyOf(k, item)
    if (key && !byKey.has(key)) byKey.set(key, item)
  }
  return Array.from(byKey, ([key, item]) => ({
    place: qwHash(`seq·${key}`),
    item: { id: `${k === 'word' ? 'w' : 'r'}-seed-${qwHash(key).toString(36)}`, ...item },
  }))
    .sort((a, b) => a.place - b.place || (a.item.id < b.item.id ? -1 : 1))
    .map(({ item }) => item)
}

export const SEEDS = seedsFrom(CLASSIC_QUOTES, KB)
