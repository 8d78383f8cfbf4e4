/** What there is to read each day, as it comes from the service, the device's storage or the app's own tables. */
import { asRecord } from '../../base/storage.ts'
import type { ContentItem, ContentKind } from '../../cloud/wire.ts'

/** An item as it is shown: today's (`d`, its date), or one of a list of `n`, which may be unknown (0). */
export interface ContentEntry {
  k: ContentKind
  d?: string
  pos: number
  n: number
  item: ContentItem | null
  /** From the service, from the app's own tables, or there is none. */
  from: 'net' | 'seed' | 'none'
}

export const kindOf = (value: unknown): ContentKind => (value === 'word' ? 'word' : 'read')

const TEXTS = [
  ...(['text', 'text_en', 'gloss', 'gloss_en', 'source', 'source_en', 'chapter', 'era', 'author'] as const),
  ...(['term', 'term_en', 'pinyin', 'category', 'brief', 'brief_en', 'detail', 'detail_en'] as const),
]

/** An item from outside with everything that can be used of it; null when it has no id, or nothing to show. */
export function itemOf(k: ContentKind, value: unknown): ContentItem | null {
  const given = asRecord(value)
  const text = (name: string) => (typeof given[name] === 'string' ? given[name].trim() : '')
  if (!text('id') || !text(k === 'word' ? 'term' : 'text')) return null
  const tags = Array.isArray(given.tags) ? given.tags.filter(tag => typeof tag === 'string' && tag) : []
  const item: ContentItem = { id: text('id'), tags }
  for (const name of TEXTS) if (text(name)) item[name] = text(name)
  return item
}

/** 《尚书》·洪范. */
export function sourceLine({ source, chapter }: ContentItem): string {
  return source ? `《${bare(source)}》${chapter ? `·${chapter}` : ''}` : (chapter ?? '')
}

/** A title without its marks. */
export const bare = (title: string) => title.replace(/[《》]/g, '').trim()

const table = (pairs: string) => new Map(pairs.split(' | ').map(pair => pair.split('=') as [string, string]))

export const TAG_EN = table(
  '修身=Self-cultivation | 处世=Conduct | 学习=Learning | 心境=Mindset | 情绪=Emotions | 自然=Nature | 时令=Seasons | ' +
    '五行=Five Elements | 命理=Destiny | 易理=Yi Jing | 养生=Wellbeing | 家庭=Family | 事业=Career | 财富=Wealth | ' +
    '人际=Relationships | 坚持=Perseverance | 谦逊=Humility | 变化=Change | 节制=Moderation | 勇气=Courage',
)

export const CAT_EN = table(
  '神煞=Stars | 黄历=Almanac | 命理=Destiny | 干支=Stems & Branches | 五行=Five Elements | ' +
    '节气=Solar Terms | 易学=Yi Studies | 养生=Wellbeing | 文化=Culture',
)

export const ERA_EN = table(
  '先秦=Pre-Qin | 西周=Western Zhou | 春秋=Spring and Autumn | 战国=Warring States | 秦=Qin | 汉=Han | 西汉=Western Han | ' +
    '东汉=Eastern Han | 战国至西汉=Warring States–Western Han | 东汉至唐=Eastern Han–Tang | 魏晋=Wei–Jin | 隋=Sui | ' +
    '唐=Tang | 五代=Five Dynasties | 宋=Song | 北宋=Northern Song | 南宋=Southern Song | 元=Yuan | 明=Ming | 清=Qing',
)

/** The English name of a tag, category or era, else the Chinese one. */
export const named = (names: ReadonlyMap<string, string>, zh = '') => names.get(zh) ?? zh
