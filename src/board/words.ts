/** The words of the board, in the language of the page. Where room is short, English has short forms. */
import { html, type Markup } from '../base/html.ts'
import type { ShiShen } from '../engine/elements.ts'
import { HP_SS_EN } from '../engine/god_names.ts'
import type { Fact, FactType, Met, NoLuck, YearFacts } from '../engine/match/year_facts.ts'
import { qnT } from '../i18n/lang.ts'
import { hpPosTxt } from '../people/words.ts'
import type { BoardPerson } from './person.ts'

type Words = readonly [zh: string, en: string]

const DB_SS_AB: Readonly<Record<ShiShen, string>> = {
  ...{ 比肩: 'F', 劫财: 'RW', 食神: 'EG', 伤官: 'HO', 偏财: 'IW', 正财: 'DW' },
  ...{ 七杀: '7K', 正官: 'DO', 偏印: 'IR', 正印: 'DR' },
}
const DB_STG_AB: Readonly<Record<string, string>> = {
  ...{ 长生: 'Birth', 沐浴: 'Bath', 冠带: 'Cap', 临官: 'Office', 帝旺: 'Peak', 衰: 'Decl' },
  ...{ 病: 'Ill', 死: 'Death', 墓: 'Tomb', 绝: 'Sev', 胎: 'Conc', 养: 'Nurt' },
}
const NAYIN: Readonly<Record<string, string>> = { 木: 'Wood', 火: 'Fire', 土: 'Earth', 金: 'Metal', 水: 'Water' }

/** A ten god, short or in full. */
export const dbSsTx = (god: ShiShen | '', full = false): string =>
  god && qnT<string>(god, (full ? HP_SS_EN : DB_SS_AB)[god])
/** A growth stage, short. */
export const dbStg = (stage: string): string => qnT(stage, DB_STG_AB[stage] ?? stage)
/** The nayin, short: in English its element. */
export const dbNy = (nayin: string): string => qnT(nayin, NAYIN[nayin.slice(-1)] ?? nayin)

/** When luck begins: 3岁2月起运. */
export function dbQyTx({ qy }: BoardPerson): string {
  if (!qy) return ''
  return qnT(`${qy.y}岁${qy.m ? `${qy.m}月` : ''}起运`, `Luck from ${qy.y}y${qy.m ? ` ${qy.m}m` : ''}`)
}

export const dbAgeTx = (age: number | null): string => qnT(`${age}岁`, `age ${age}`)
export const agesOf = (first: number): string => qnT(`${first}–${first + 9}岁`, `age ${first}–${first + 9}`)

export const unborn = () => qnT('未出生', 'Not born')
/** Why no luck pillar is in force. */
export function noLuck(state: NoLuck): string {
  if (state === 'unborn') return unborn()
  if (state === 'beyond') return '—'
  return state === 'pre' ? qnT('未起运', 'Before luck') : qnT('无出生时间', 'No birth time')
}

type Look = 'rare' | 'he' | 'cl' | 'no'

const DB_TL: Readonly<Record<FactType, readonly [zh: string, en: string, look: Look]>> = {
  bingling: ['并临', 'Y=L', 'rare'],
  benming: ['本命', 'Own yr', 'rare'],
  fuyin: ['伏吟', 'FuYin', 'rare'],
  fanyin: ['反吟', 'FanYin', 'rare'],
  chong: ['冲', 'Clash', 'cl'],
  xing: ['刑', 'Pun', 'cl'],
  he: ['合', 'Cmb', 'he'],
  hai: ['害', 'Harm', 'cl'],
  po: ['破', 'Brk', 'cl'],
}
export const lookOf = ({ t }: Fact): Look => DB_TL[t][2]

export const tag = (look: Look, text: string): Markup => html`<span class="tg ${look}">${text}</span>`
export const noTag = (): Markup => tag('no', '—')
export const typeTag = (type: FactType): Markup => tag(DB_TL[type][2], qnT(DB_TL[type][0], DB_TL[type][1]))

/** A fact with the pillars that it concerns: 合年月. */
function tagText(type: FactType, places: readonly number[]): string {
  const [zh, en] = DB_TL[type]
  const at = places.map(hpPosTxt).join('')
  return qnT(zh, en) + (at && qnT('', ' ') + at)
}

const placesOf = (facts: readonly Fact[]) => facts.flatMap(({ at }) => (at === undefined ? [] : [at])).sort()

/** Each kind once, with all its pillars. */
const merged = (facts: readonly Fact[]) =>
  Array.from(new Set(facts.map(({ t }) => t)), type => ({
    type,
    places: placesOf(facts.filter(({ t }) => t === type)),
  }))

/** What is told in a row. */
export const mergedTags = (facts: readonly Fact[]): readonly { look: Look; text: string }[] =>
  merged(facts).map(({ type, places }) => ({ look: DB_TL[type][2], text: tagText(type, places) }))

/** The first fact alone; three of them and the number of the others. */
export const firstTag = ([fact]: readonly Fact[]): Markup =>
  fact ? tag(lookOf(fact), tagText(fact.t, placesOf([fact]))) : noTag()
export function cellTags(facts: readonly Fact[]): Markup {
  if (!facts.length) return noTag()
  return html`${facts.slice(0, 3).map(fact => firstTag([fact]))}${facts.length > 3 && tag('no', `+${facts.length - 3}`)}`
}

const DB_RF: Readonly<Partial<Record<Met['t'], readonly [zh: string, en: string, look: Look]>>> = {
  he: ['合', 'combine', 'he'],
  chong: ['冲', 'clash', 'cl'],
  liuhe: ['六合', 'harmony', 'he'],
  banhe: ['半合', 'half combo', 'he'],
  xing: ['刑', 'punishment', 'cl'],
  zixing: ['自刑', 'self-punishment', 'cl'],
  hai: ['害', 'harm', 'cl'],
  po: ['破', 'break', 'cl'],
  anhe: ['暗合', 'hidden combo', 'he'],
}

/** What two characters are to each other. */
export const relationName = (t: Met['t']): string => qnT(DB_RF[t]![0], DB_RF[t]![1])

export interface Line {
  look: Look
  text: string
}

/** A stem or branch that a pillar meets: 子丑六合（月支）. */
export function metLine({ t, chars, at, of }: Met): Line {
  const [zh, en, look] = DB_RF[t]!
  const place = hpPosTxt(at)
  return {
    look,
    text: qnT(`${chars}${zh}（${place}${of === 'stem' ? '干' : '支'}）`, `${chars} ${en} (${place} ${of})`),
  }
}

/** What concerns a whole pillar or the whole chart. */
export function wholeLine({ t, at = 0 }: Fact, pillar: string): Line | null {
  const [place, branch] = [hpPosTxt(at), pillar.charAt(1)]
  const texts: Partial<Record<FactType, Words>> = {
    bingling: [`岁运并临（流年 = 大运 ${pillar}）`, `Year = luck (${pillar})`],
    benming: [`值太岁（流年支 = 年支 ${branch}）`, `Own year (branch ${branch} = natal year branch)`],
    fanyin: [`${pillar}反吟（${place}柱，干支俱冲）`, `${pillar} FanYin (${place} pillar, stem and branch clash)`],
    fuyin: [`${pillar}伏吟（${place}柱）`, `${pillar} FuYin (${place} pillar)`],
  }
  const words = texts[t]
  return words ? { look: 'rare', text: qnT(...words) } : null
}

const PILLARS_EN = ['year', 'month', 'day', 'hour']
/** For the ear, to which "Cmb MD" says nothing. */
const SAID_EN: Readonly<Record<FactType, string>> = {
  bingling: 'the same pillar as the luck pillar',
  benming: 'a year of their own animal',
  fuyin: 'repeats',
  fanyin: 'clashes in stem and branch with',
  chong: 'clashes with',
  xing: 'punishes',
  he: 'combines with',
  hai: 'harms',
  po: 'breaks',
}

function said({ type, places }: { type: FactType; places: readonly number[] }): string {
  const at = places.map(place => PILLARS_EN[place]).join(' and ')
  return qnT(tagText(type, places), SAID_EN[type] + (at && ` the ${at}`))
}

/** A year of somebody as one sentence, for who hears it, before and after the name: "2031 辛亥，张三：冲年、合时". */
export function saidYear({ year, gz, ofYear, step }: YearFacts): readonly [string, string] {
  const facts = merged(ofYear).map(said)
  const what = step === 'unborn' ? unborn() : facts.join(qnT('、', ', ')) || qnT('没有合冲刑害', 'No relations')
  return [`${year} ${gz}${qnT('，', ', for ')}`, qnT('：', ': ') + what]
}
