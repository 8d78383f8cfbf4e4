/** How people who are looked at together are called: their letters, names and signs, and words in their colours. */
import './words.css'
import { html, type Markup } from '../base/html.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'

const POS: readonly (readonly [zh: string, en: string])[] = [
  ['年', 'Y'],
  ['月', 'M'],
  ['日', 'D'],
  ['时', 'H'],
]
/** The letter of a pillar. */
export const hpPosTxt = (pos: number): string => qnT(...POS[pos]!)

/** 乾 for a man, 坤 for a woman. */
export function hpGs(gender: number): Markup {
  const [sign, word, english] = gender ? ['乾', '男', 'M'] : ['坤', '女', 'F']
  return qnEn()
    ? html`<span class="sex">${english}</span>`
    : html`<span class="sex">${sign}<small>${word}</small></span>`
}

/** The letter of a person on its own colour. */
export const badge = (key: string): Markup => html`<b class="hk k${key}">${key}</b>`

export const named = ({ key, name }: { key: string; name: string }): Markup => html`${badge(key)} ${qnRaw(name)}`

/** Whether a relation holds (green), strains (red) or is neither. */
export type Tone = 'he' | 'cl' | 'nu'

export const chip = (tone: Tone, content: Markup | string): Markup => html`<span class="rl ${tone}">${content}</span>`
