/** Words on the learning pages: in the colours of their elements, and in the language of the page. */
import { html, type Markup, raw } from '../base/html.ts'
import { BRANCHES, STEMS } from '../calendar/ganzhi.ts'
import { QN_WX, QN_WX_EN, WX_VAR, type Wx, wxOf } from '../engine/elements.ts'
import { EN_ZOD } from '../i18n/en_names.ts'
import { APP_LANG, qnEn, qnT } from '../i18n/lang.ts'
import { TERMS } from '../terms/keys.ts'

/** The colour of a stem, a branch or an element inside `.wx`; the ink for anything else. */
export function inkOf(char: string): string {
  const wx = QN_WX.find(element => element === char) ?? wxOf(char)
  return wx ? WX_VAR[wx] : 'var(--ink)'
}

/** A text with every stem, branch and element in its colour. */
export function gzColorStr(text: string): Markup {
  return html`${Array.from(text, char => html`<span style="color:${inkOf(char)}">${char}</span>`)}`
}

/** An element by its name in the language of the page, in its colour. */
export function wxWord(wx: Wx): Markup {
  return html`<span style="color:${inkOf(wx)}">${qnT(wx, QN_WX_EN[wx])}</span>`
}

/** An element as its character, with its name below on English pages. */
export function wxChar(wx: Wx): Markup {
  return html`${gzColorStr(wx)}${qnEn() && html`<small>${QN_WX_EN[wx]}</small>`}`
}

const STEMS_AND_BRANCHES: readonly string[] = [...STEMS, ...BRANCHES]
const READINGS = 'jiǎ yǐ bǐng dīng wù jǐ gēng xīn rén guǐ zǐ chǒu yín mǎo chén sì wǔ wèi shēn yǒu xū hài'.split(' ')

/** How a stem or branch is read: English texts call it by this name. */
export function readingOf(char: string): string {
  return READINGS[STEMS_AND_BRANCHES.indexOf(char)] ?? ''
}

/** Stands in the tag of what is Chinese on English pages too, such as names that are taught here. */
export const CHINESE: Markup = raw(qnEn() ? 'lang="zh-Hans"' : '')

/** A text that is Chinese on English pages too. */
export function inChinese(text: string): Markup {
  return qnEn() ? html`<span lang="zh-Hans">${text}</span>` : html`${text}`
}

/** Words of tables that mean other things elsewhere, or are too short to be translated wherever they stand. */
const SHORT: Readonly<Record<string, string>> = {
  东: 'E',
  南: 'S',
  西: 'W',
  北: 'N',
  中: 'Centre',
  正东: 'E',
  正南: 'S',
  正西: 'W',
  正北: 'N',
  东南: 'SE',
  东北: 'NE',
  西南: 'SW',
  西北: 'NW',
  阳: 'Yang',
  阴: 'Yin',
  太极: 'Taiji',
  老阳: 'Old Yang',
  少阴: 'Young Yin',
  少阳: 'Young Yang',
  老阴: 'Old Yin',
  天干: 'Stem',
  地支: 'Branch',
  五行: 'Ele\u00adment',
  八卦: 'Trigram',
  阴阳: 'Yin/\u200bYang',
  方位: 'Direc\u00adtion',
  自然: 'Nature',
  人物: 'Family',
  动物: 'Animal',
  性情: 'Nature/\u200bTemper',
  ...EN_ZOD,
}

/** A head, direction, polarity or animal of a table in the language of the page; other words stay as they are. */
export function shortWord(word: string): string {
  return APP_LANG === 'tw' ? (ALONE[word] ?? word) : qnT(word, SHORT[word] ?? word)
}

/** A head or label that explains itself when the glossary has it, or has it under another name. */
export function termWord(word: string, term = word): Markup {
  const shown = shortWord(word)
  if (!TERMS.has(term)) return html`${shown}`
  return html`<button class="kb" data-tap="showKB" data-term="${term}">${shown}</button>`
}

/** Characters whose traditional form hangs on the words around them, where they stand alone. */
const ALONE: Readonly<Record<string, string>> = { 咸: '鹹', 克: '剋' }

/** A text in two lines, the first of two characters. */
export function inTwo(text: string): Markup {
  return html`${text.slice(0, 2)}<br>${text.slice(2)}`
}
