/** The report's language, and the phrases that its chapters share. Nothing here knows the page. */
import { BRANCHES, type Branch, HIDDEN_STEMS, STEMS, type Stem } from '../../calendar/ganzhi.ts'
import {
  GAN_WX,
  GAN_YY,
  GANHE,
  hasPair,
  QN_WX_EN,
  type ShiShen,
  shiShen,
  type Wx,
  wxOf,
} from '../../engine/elements.ts'
import { HP_GRP_EN, HP_SS_EN } from '../../engine/god_names.ts'
import { type GodGroup, ganRel, wxGroup, zhiRel } from '../../engine/match/lookups.ts'
import { holds } from '../../engine/match/pair.ts'
import type { HePanPerson, HePanRelTag, PairCat } from '../../engine/match/types.ts'
import { text, textFor, type Values } from '../texts/texts.ts'

export interface Voice {
  readonly en: boolean
  /** The text in the report's language. */
  t(zh: string, en: string): string
  /** A text of the files. */
  say(name: string, values?: Values): string
  /** One of several texts for the same thing, by the pillars that it is said of. */
  sayOf(name: string, ...pillars: string[]): string
  wx(e: Wx): string
  god(name: ShiShen): string
  group(name: GodGroup): string
}

export function voiceOf(en: boolean): Voice {
  const t = (zh: string, english: string) => (en ? english : zh)
  return {
    en,
    t,
    say: (name, values) => text(name, en, values),
    sayOf: (name, ...pillars) => textFor(name, en, pillars),
    wx: e => t(e, QN_WX_EN[e]),
    god: name => t(name, HP_SS_EN[name]),
    group: name => t(name, HP_GRP_EN[name]),
  }
}

export const POS = [
  ['年', 'year', 'Year'],
  ['月', 'month', 'Month'],
  ['日', 'day', 'Day'],
  ['时', 'hour', 'Hour'],
] as const

export const posOf = ({ t }: Voice, pos: number): string => t(POS[pos]![0], POS[pos]![1])

type Cat = PairCat
/** The kinds of relations with their names, in the order of the appendix. */
export const CAT: Readonly<Record<Cat, readonly [zh: string, en: string]>> = {
  ganhe: ['天干五合', 'Stem combination'],
  liuhe: ['地支六合', 'Six Harmonies'],
  banhe: ['地支半合', 'Half combination'],
  anhe: ['暗合', 'Hidden combination'],
  ganchong: ['天干相冲', 'Stem clash'],
  chong: ['地支六冲', 'Branch clash'],
  xing: ['地支相刑', 'Punishment'],
  zixing: ['自刑', 'Self-punishment'],
  hai: ['地支六害', 'Harm'],
  po: ['地支六破', 'Break'],
  sanhe: ['三合局', 'Trine'],
  sanhui: ['三会方', 'Directional frame'],
}
export const CATS = Object.keys(CAT) as Cat[]

export const catName = ({ t }: Voice, cat: Cat): string => t(...CAT[cat])
/** The name without 天干 and 地支. */
export const shortCat = ({ t }: Voice, cat: Cat): string => t(CAT[cat][0].replace(/^天干|^地支/, ''), CAT[cat][1])

/** The relations of two branches that are told; the plain flow of elements is not one of them. */
export const TOLD = ['liuhe', 'banhe', 'chong', 'xing', 'zixing', 'hai', 'po', 'anhe'] as const
type Told = (typeof TOLD)[number]
export const isTold = (tag: HePanRelTag): tag is HePanRelTag & { t: Told } =>
  (TOLD as readonly string[]).includes(tag.t)

/** 甲（阳木） */
export function stemLabel({ en, wx }: Voice, stem: Stem): string {
  const yang = GAN_YY[stem]
  const element = wx(GAN_WX[stem])
  return en ? `${stem} (${yang ? 'yang' : 'yin'} ${element})` : `${stem}（${yang ? '阳' : '阴'}${element}）`
}

/** Characters in a sentence: 未, 己 and others would be read as words. In English they stand out by themselves. */
export const marked = ({ t }: Voice, chars: string): string => t(`「${chars}」`, chars)

/** The same in a sentence: 「甲」（阳木） */
export const stemSaid = (voice: Voice, stem: Stem): string => stemLabel(voice, stem).replace(stem, marked(voice, stem))

/** The pairs of hidden stems through which two branches combine. */
export function anheStems(x: Branch, y: Branch): string[] {
  const pairs = HIDDEN_STEMS[x].flatMap(one =>
    HIDDEN_STEMS[y].flatMap(other => GANHE.filter(row => hasPair([row], one, other)).map(([a, b]) => a + b)),
  )
  return Array.from(new Set(pairs))
}

const XING = [
  ['寅巳申', '无恩之刑：寅巳申三刑之二', 'ungrateful: two of Yin-Si-Shen'],
  ['丑戌未', '恃势之刑：丑戌未三刑之二', 'bullying: two of Chou-Xu-Wei'],
  ['子卯', '无礼之刑：子卯', 'rude: Zi-Mao'],
] as const

function xingKind({ t }: Voice, x: string, y: string): string {
  const [, zh, en] = XING.find(([group]) => group.includes(x) && group.includes(y)) ?? XING[2]
  return t(zh, en)
}

/**
 * What two characters are to each other, the first person's first. `a` and `b` name the people in a sentence; without them
 * it is as short as a narrow column needs it.
 */
export function relText(voice: Voice, tag: HePanRelTag, x: string, y: string, a = '', b = ''): string {
  const { en, t, wx } = voice
  const both = a ? t(`「${x}${y}」`, `${x}-${y} (${read(x + y)})`) : t(`${x}${y}`, `${x}-${y}`)
  const { hua, dir } = tag
  const pairs = () => anheStems(x as Branch, y as Branch).join(t('、', ', '))
  switch (tag.t) {
    case 'he':
      return `${both}${t('相合', ' combine')}${hua ? t(`（名义化${hua}）`, ` (nominally ${wx(hua)})`) : ''}`
    case 'liuhe':
      return `${both}${t('六合', ' Six Harmonies')}${hua ? t(`（名义化${hua}）`, ` (${wx(hua)})`) : ''}`
    case 'banhe':
      return en ? `${both} half combination (${wx(hua as Wx)})` : `${both}半合${hua}局`
    case 'chong':
      return both + t('相冲', ' clash')
    case 'xing':
      return both + t(`相刑（${xingKind(voice, x, y)}）`, ` punishment (${xingKind(voice, x, y)})`)
    case 'zixing':
      return both + t('自刑', ' self-punishment')
    case 'hai':
      return both + t('相害', ' harm')
    case 'po':
      return both + t('相破', ' break')
    case 'anhe':
      return both + t(`暗合（藏干 ${pairs()} 相合）`, ` hidden combination (hidden stems ${pairs()})`)
    case 'same':
      return t(`同为「${x}」`, `both ${x}`)
    case 'bi':
      return t(`同属${wxOf(x)}（比和）`, `same element (${wx(wxOf(x)!)})`)
    case 'sheng':
    case 'ke': {
      const [p, q, who, whom] = dir === 'ab' ? [x, y, a, b] : [y, x, b, a]
      const [from, to] = [wx(wxOf(p)!), wx(wxOf(q)!)]
      const [act, acts] = tag.t === 'sheng' ? ['生', 'feeds'] : ['克', 'controls']
      return en
        ? `${who}’s ${p} (${from}) ${acts} ${whom}’s ${q} (${to})`
        : `${who} 的「${p}」${from} ${act} ${whom} 的「${q}」${to}（单向相${act}）`
    }
    default:
      return tag.t
  }
}

const GROUPS: Readonly<Record<GodGroup, readonly [zh: string, en: string]>> = {
  比劫: ['同我', 'same element as me'],
  食伤: ['我生', 'I feed it'],
  财: ['我克', 'I control it'],
  官杀: ['克我', 'it controls me'],
  印: ['生我', 'it feeds me'],
}

export interface God {
  ss: ShiShen
  /** Why it is that ten god. */
  why: string
}

/** The ten god of a stem for a day stem, with its reason. */
export function ssWhy(voice: Voice, day: Stem, stem: Stem): God {
  const { en, god } = voice
  const ss = shiShen(day, stem)
  const group = wxGroup(GAN_WX[day], GAN_WX[stem])
  const same = GAN_YY[day] === GAN_YY[stem]
  const polarity = en ? `${same ? 'same' : 'opposite'} polarity` : `阴阳${same ? '相同' : '相异'}`
  const named: Partial<Record<ShiShen, string>> = { 七杀: '七杀，即偏官', 食神: '食神', 伤官: '伤官' }
  if (group === '比劫')
    return { ss, why: en ? `same element = Peers; ${polarity} = ${god(ss)}` : `同我为比劫，${polarity}为${ss}` }
  const kind = named[ss]
  const [zh, english] = GROUPS[group]
  if (!en) return { ss, why: `${zh}为${group}，${polarity}为${kind ?? (same ? '偏' : '正')}` }
  const relation = ss === '伤官' ? 'I feed it' : english
  return {
    ss,
    why: `${relation} = ${voice.group(group)}; ${polarity} = ${kind ? god(ss) : same ? 'indirect' : 'direct'}`,
  }
}

/** A relation as a phrase, and whether it holds or strains. */
export interface Phrase {
  text: string
  holds: boolean
}

/** What combines and clashes between two pillars, stems first; nothing while one is missing. */
export function pillarRels(voice: Voice, one: string, other: string): Phrase[] {
  if (!one || !other) return []
  const [s, b, t, c] = [one.charAt(0), one.charAt(1), other.charAt(0), other.charAt(1)]
  const phrase = (tag: HePanRelTag, x: string, y: string): Phrase => ({
    text: relText(voice, tag, x, y),
    holds: tag.t === 'he' || holds(tag.t),
  })
  return [
    ...ganRel(s, t)
      .filter(tag => tag.t === 'he' || tag.t === 'chong')
      .map(tag => phrase(tag, s, t)),
    ...zhiRel(b, c)
      .filter(isTold)
      .map(tag => phrase(tag, b, c)),
  ]
}

/** Which words hold between the two day branches. */
export const dayBranches = (voice: Voice, a: HePanPerson, b: HePanPerson): Phrase[] =>
  zhiRel(a.dz, b.dz)
    .filter(isTold)
    .map(tag => ({ text: relText(voice, tag, a.dz, b.dz, a.key, b.key), holds: holds(tag.t) }))

const READINGS = 'Jia Yi Bing Ding Wu Ji Geng Xin Ren Gui Zi Chou Yin Mao Chen Si Wu Wei Shen You Xu Hai'.split(' ')
const CHARS: readonly string[] = [...STEMS, ...BRANCHES]

/** How characters are read, as English rules write them: Zi-Chou. */
export const read = (chars: string): string => Array.from(chars, char => READINGS[CHARS.indexOf(char)]).join('-')

/** The hidden stems of all branches in one line. */
export function hiddenTable({ t }: Voice): string {
  // rules are written with the readings, everything else with the characters: here they stand together
  const both = (char: string) => `${char} ${read(char)}`
  return BRANCHES.map(branch => {
    const stems = HIDDEN_STEMS[branch]
    return t(`${branch}${stems.join('')}`, `${both(branch)}: ${stems.map(both).join(', ')}`)
  }).join(t('；', '; '))
}
