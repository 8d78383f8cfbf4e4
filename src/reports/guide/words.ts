/** The terms of a guide in the page's language. Stems and branches stay as they are. */
import { nayin } from '../../calendar/ganzhi.ts'
import { QN_WX_EN, type ShiShen, type Wx } from '../../engine/elements.ts'
import { HP_SS_EN } from '../../engine/god_names.ts'
import { GW, HONGFAN5, LIUQIN } from '../../engine/readings.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { text } from '../../match/texts/texts.ts'
import { KB } from '../../terms/glossary.ts'
import classics from './classics.txt?raw'

/**
 * Index 0 is Chinese and index 1 English, the order in which qnT takes its arguments, so a pair
 * can be spread into it.
 */
type Names = readonly [zh: string, en: string]

/** The pillars in their order. */
export const QWD_POS: readonly Names[] = [
  ['年', 'Year'],
  ['月', 'Month'],
  ['日', 'Day'],
  ['时', 'Hour'],
]
/**
 * Only the Chinese name gets the suffix 柱. The index must be 0 to 3, in the order of QWD_POS;
 * anything else throws.
 */
export const pillarName = (i: number): string => qnT(`${QWD_POS[i]![0]}柱`, QWD_POS[i]![1])

export const qwdWxN = (wx: Wx): string => qnT(wx, QN_WX_EN[wx])

/** A ten god, or the day master itself. */
export function qwdSsN(god: string): string {
  // The day master is marked 元男 or 元女, which are not ten gods and have no place in HP_SS_EN, so
  // they are handled first.
  if (god.startsWith('元')) return qnT(god, god === '元男' ? 'Self (male)' : 'Self (female)')
  return qnT(god, HP_SS_EN[god as ShiShen] ?? god)
}

const STAGE_EN: Readonly<Record<string, string>> = {
  长生: 'Changsheng (Birth)',
  沐浴: 'Muyu (Bathing)',
  冠带: 'Guandai (Capping)',
  临官: 'Linguan (Office)',
  帝旺: 'Diwang (Peak)',
  衰: 'Shuai (Decline)',
  病: 'Bing (Illness)',
  死: 'Si (Death)',
  墓: 'Mu (Tomb)',
  绝: 'Jue (Severance)',
  胎: 'Tai (Conception)',
  养: 'Yang (Nurture)',
}
/**
 * A stage missing from the table is shown by its Chinese name, even on an English page.
 */
export const qwdStage = (stage: string): string => qnT(stage, STAGE_EN[stage] ?? stage)

const qwdNayin = (name: string): string => qnT(name, KB.get(name)?.en.name ?? name)
/** That of a pillar. */
export const nayinOf = (pillar: string): string => qwdNayin(nayin(pillar))

/** What a term means; '' when nothing explains it. */
export function qwdKb(term: string): string {
  // An unknown term and one without text in this language both end as ''. glossaryAndEnd relies on
  // that, using this function as a filter.
  const entry = KB.get(term)
  return (qnEn() ? entry?.en.d : entry?.d) ?? ''
}

/** What the guide's tables call a little differently. */
const OWN_EN: Readonly<Record<string, string>> = { 自坐: 'Self-seat', 调候用神: 'Climate stems' }
/**
 * The guide's own wording wins over the stage names, and those over the glossary. The last step
 * uses || so that an empty glossary name also falls back to the term itself.
 */
export const termName = (term: string): string =>
  qnT(term, OWN_EN[term] ?? STAGE_EN[term] ?? (KB.get(term)?.en.name || term))

// ---- Palaces and kin ----

const GW_EN: typeof GW = {
  gong: ['Ancestors', 'Parents', 'Spouse', 'Children'],
  shi: ['Youth', 'Young adult', 'Midlife', 'Later years'],
  kong: ['Afar', 'Hometown', 'Residence', 'Doorway'],
  shen: ['Head & neck', 'Chest & back', 'Abdomen', 'Lower limbs'],
  ren: ['Outsiders', 'Colleagues', 'Close kin', 'Juniors'],
}
/**
 * Picks the whole table by language first, then the aspect and the pillar. The index counts
 * pillars as QWD_POS does: 'gong' with 2, the day pillar, gives Spouse in English.
 */
export const palaceOf = (what: keyof typeof GW, i: number): string => qnT(GW, GW_EN)[what][i]!

/**
 * The outer key is the gender, 1 for male and 0 for female. The same god means different kin in
 * each: 正财 is the wife under 1 and the father's side under 0.
 */
const LIUQIN_EN: typeof LIUQIN = {
  1: {
    比肩: 'Brothers',
    劫财: 'Sisters',
    食神: 'Son-in-law · Grandson',
    伤官: 'Grandmother · Granddaughter',
    偏财: 'Father',
    正财: 'Wife',
    七杀: 'Son',
    正官: 'Daughter',
    偏印: 'Grandfather · Stepmother',
    正印: 'Mother',
  },
  0: {
    比肩: 'Sisters',
    劫财: 'Brothers',
    食神: 'Daughter',
    伤官: 'Son',
    偏财: 'Father',
    正财: 'Father’s side',
    七杀: 'Lover',
    正官: 'Husband',
    偏印: 'Grandfather · Stepmother',
    正印: 'Mother',
  },
}
/**
 * The day pillar carries the day master and not a ten god, so it stands for the person. A god
 * without an entry gives a dash.
 */
export function kinOf(god: string, gender: 0 | 1): string {
  if (god.startsWith('元')) return qnT('自己', 'self')
  return qnT(LIUQIN, LIUQIN_EN)[gender][god as ShiShen] ?? '—'
}

// ---- Elements ----

/** Season, direction, colour, organ and emotion. */
const ATTRIBUTES: Readonly<Record<Wx, Names>> = {
  木: ['春 东 青 肝 怒', 'Spring|East|Blue-green|Liver|Anger'],
  火: ['夏 南 赤 心 喜', 'Summer|South|Red|Heart|Joy'],
  土: ['长夏 中 黄 脾 思', 'Late summer|Centre|Yellow|Spleen|Pensiveness'],
  金: ['秋 西 白 肺 悲', 'Autumn|West|White|Lungs|Grief'],
  水: ['冬 北 黑 肾 恐', 'Winter|North|Black|Kidneys|Fear'],
}
/**
 * The two languages need different separators: splitting 'Late summer' at its space would give
 * earth six parts and shift every one after the season.
 */
export const attributesOf = (wx: Wx): string[] => qnT(...ATTRIBUTES[wx]).split(qnT(' ', '|'))

const HONGFAN_EN: typeof HONGFAN5 = {
  木: [
    'Wood bends and straightens.',
    'It gives way and stands up again; it stands for growth. Its virtue is benevolence (ren).',
  ],
  火: [
    'Fire flames and rises.',
    'It climbs and gives light; it stands for warmth and good manners. Its virtue is propriety (li).',
  ],
  土: [
    'Earth takes the seed and gives the harvest.',
    'It carries and feeds everything; it stands for steadiness. Its virtue is trust (xin).',
  ],
  金: [
    'Metal yields and changes.',
    'It can follow and be recast; it stands for judgement and firmness. Its virtue is righteousness (yi).',
  ],
  水: [
    'Water soaks and sinks.',
    'It moistens and runs low; it stands for a quick, hidden mind. Its virtue is wisdom (zhi).',
  ],
}
/** What the Book of Documents says of an element, and what that means. */
export const greatPlan = (wx: Wx): readonly [string, string] => qnT(HONGFAN5, HONGFAN_EN)[wx]

/**
 * Keyed by the first character of each line, which is the stem. The trim keeps a final newline
 * from adding an entry with an empty key; if a stem came twice, the later line would win.
 */
const VERSES = new Map(
  classics
    .trim()
    .split('\n')
    .map(line => [line.charAt(0), line.split(' | ')] as const),
)

/** The old verse on a day stem, and what it says. */
export function stemVerse(stem: string): readonly [verse: string, gloss: string] | null {
  // Field 0 only holds the stem and is skipped. The Chinese verse comes from the text store, with
  // the file giving just its gloss; in English the file gives both. An unknown stem destructures
  // an empty array, so zh is undefined and the result null.
  const [, zh, en, english] = VERSES.get(stem) ?? []
  return zh ? qnT([text(`verse ${stem}`, false), zh], [en!, english!]) : null
}
