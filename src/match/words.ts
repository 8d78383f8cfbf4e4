/** The words of matching, in the language of the page. */
import { html, type Markup } from '../base/html.ts'
import { coloured } from '../chart/pillar_markup.ts'
import { QN_WX_EN, WX_VAR, type Wx, wxOf } from '../engine/elements.ts'
import { HP_GRP_EN } from '../engine/god_names.ts'
import { wxGroup } from '../engine/match/lookups.ts'
import { holds } from '../engine/match/pair.ts'
import type { HePanPerson, HePanRelTag, PairCat } from '../engine/match/types.ts'
import { EN_ZOD } from '../i18n/en_names.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { chip, type Tone } from '../people/words.ts'
import { charsOf, levelOf, levelText } from './names.ts'

/** An element by its name. */
const hpWx = (wx: Wx): string => qnT(wx, QN_WX_EN[wx])

/** An element by its name, in its colour. */
export const wxWord = (wx: Wx): Markup => html`<i style="color:${WX_VAR[wx]}">${hpWx(wx)}</i>`

/** A stem or branch followed by its element. */
export function withElement(char: string): Markup {
  const wx = wxOf(char)
  return html`${coloured(char)}${wx && html`${qnT('', ' ')}${wxWord(wx)}`}`
}

export const animal = (sx: string): string => qnT(`属${sx}`, EN_ZOD[sx] ?? sx)

export const toneOf = (cat: string): Tone => (holds(cat) ? 'he' : 'cl')

const TAG: Readonly<Record<HePanRelTag['t'], readonly [zh: string, en: string, tone: Tone]>> = {
  he: ['合', 'combine', 'he'],
  liuhe: ['六合', 'harmony', 'he'],
  banhe: ['半合', 'half combo', 'he'],
  chong: ['冲', 'clash', 'cl'],
  xing: ['刑', 'punish', 'cl'],
  zixing: ['自刑', 'self-punish', 'cl'],
  hai: ['害', 'harm', 'cl'],
  po: ['破', 'break', 'cl'],
  anhe: ['暗合', 'hidden combo', 'he'],
  same: ['相同', 'same', 'nu'],
  bi: ['比和', 'same element', 'nu'],
  sheng: ['生', ' feeds ', 'nu'],
  ke: ['克', ' controls ', 'nu'],
  sanhe: ['三合', 'trine', 'he'],
  sanhui: ['三会', 'directional frame', 'he'],
  xing3: ['三刑', 'triple punish', 'cl'],
}

export const NONE: Markup = chip('nu', '—')
export const same = (): Markup => chip('nu', qnT('相同', 'same'))

/** What two people's characters are to each other: A·B 合化土, A生B. */
export function tagChip({ t, hua, dir }: HePanRelTag, a: string, b: string): Markup {
  const [zh, en, tone] = TAG[t]
  if (dir) return chip(tone, dir === 'ab' ? a + qnT(zh, en) + b : b + qnT(zh, en) + a)
  // half a trine turns into nothing: the element is that of the trine
  const becomes = hua ? qnT((t === 'banhe' ? '' : '化') + hua, ` → ${QN_WX_EN[hua]}`) : ''
  return chip(tone, `${a}·${b} ${qnT(zh, en)}${becomes}`)
}

/** What three people's branches make: A·B·C 三合水局. */
export function threeChip({ t, wx }: HePanRelTag, keys: string): Markup {
  const [zh, en, tone] = TAG[t]
  const group = wx ? qnT(wx + (t === 'sanhui' ? '方' : '局'), ` ${QN_WX_EN[wx]}`) : ''
  return chip(tone, `${keys} ${qnT(zh, en)}${group}`)
}

type Cat = PairCat | 'xing3'
const CAT: Readonly<Record<Cat, readonly [zh: string, en: string, relation: string]>> = {
  ganhe: ['干合', 'Stem combo', 'combine'],
  ganchong: ['干冲', 'Stem clash', 'clash'],
  liuhe: ['六合', 'Harmony', 'harmony'],
  banhe: ['半合', 'Half combo', 'half combo'],
  sanhe: ['三合', 'Trine', 'trine'],
  sanhui: ['三会', 'Frame', 'directional frame'],
  anhe: ['暗合', 'Hidden', 'hidden combo'],
  chong: ['相冲', 'Clash', 'clash'],
  xing: ['相刑', 'Punishment', 'punishment'],
  zixing: ['自刑', 'Self-punish', 'self-punishment'],
  hai: ['相害', 'Harm', 'harm'],
  po: ['相破', 'Break', 'break'],
  xing3: ['三刑', 'Triple punish', 'triple punishment'],
}

export const catChip = (cat: Cat): Markup => chip(toneOf(cat), qnT(CAT[cat][0], CAT[cat][1]))

interface Labelled {
  cat: Cat
  label: string
  hua?: Wx | ''
  wx?: Wx
}

/** A relation as text: 子午相冲. */
export function labelText({ cat, label, hua, wx }: Labelled): string {
  if (!qnEn()) return label
  const becomes = hua || wx
  return `${charsOf(label)} ${CAT[cat][2]}${becomes ? ` → ${QN_WX_EN[becomes]}` : ''}`
}

/** The same with its characters in colour. */
export const hpLabel = (relation: Labelled): Markup => html`${coloured(labelText(relation))}`

/** How strong somebody's day master stands. */
export function hpStrength(person: HePanPerson): string {
  const level = levelText(levelOf(person), qnEn())
  return level.charAt(0).toUpperCase() + level.slice(1)
}

/** What an element is to somebody's day master. */
export function hpGrp({ dg }: HePanPerson, wx: Wx): string {
  const group = wxGroup(wxOf(dg)!, wx)
  return qnT(group, HP_GRP_EN[group])
}
