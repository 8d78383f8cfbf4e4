/** What the chapters of the report are made of. Its styles, on the screen and on paper, know these classes. */
import { html, type Markup } from '../../base/html.ts'
import type { HePanPerson } from '../../engine/match/types.ts'
import { qnRaw } from '../../i18n/raw.ts'
import type { Voice } from './voice.ts'

type Cell = Markup | string

export const fact = (content: Cell): Markup => html`<p class="hpr-p">${content}</p>`
export const body = (content: Cell): Markup => html`<p class="hpr-pi">${content}</p>`
export const note = (content: Cell): Markup => html`<p class="hpr-n">${content}</p>`
export const sub = (content: Cell): Markup => html`<h4 class="hpr-sub">${content}</h4>`
export const minor = (content: Cell): Markup => html`<h3 class="hpr-h3 serif">${content}</h3>`

/** The rule behind a fact, and how tradition reads it; an empty text gives nothing. */
export const rule = ({ t }: Voice, content: string): Markup =>
  content ? html`<p class="hpr-b"><span>${t('依据', 'Rule')}</span>${content}</p>` : html``
export const reading = ({ t }: Voice, content: string): Markup =>
  content ? html`<p class="hpr-x"><span>${t('传统取象', 'Traditional reading')}</span>${content}</p>` : html``

export const section = (number: string, title: Cell): Markup =>
  html`<h3 class="hpr-sh serif"><span>${number}</span>${title}</h3>`

export const list = (items: readonly Cell[]): Markup =>
  html`<ul class="hpr-ul">${items.map(item => html`<li><i class="hpr-mk"></i>${item}</li>`)}</ul>`

export const source = (content: string): Markup => html`<span class="hpr-src">${content}</span>`

/** Long English words may be parted in a narrow column. */
const parted = (content: string) => content.replace(/combi(?=nation)|punish(?=ment)/g, '$&\u00ad')

export const tag = (holds: boolean, content: string): Markup =>
  html`<span class="hpr-tag ${holds ? 'he' : 'cl'}">${parted(content)}</span>`

export const none = (content = '—'): Markup => html`<span class="hpr-dim">${content}</span>`

/** The first cell of each row is its head. */
export function tableHtml(cls: string, heads: readonly Cell[], rows: readonly (readonly Cell[])[]): Markup {
  return html`<div class="hpr-tw" tabindex="0"><table class="hpr-tb ${cls} wx"><thead><tr>${heads.map(head => html`<th scope="col">${head}</th>`)}</tr></thead><tbody>${rows.map(
    ([first, ...cells]) => html`<tr><th scope="row">${first}</th>${cells.map(cell => html`<td>${cell}</td>`)}</tr>`,
  )}</tbody></table></div>`
}

export const personLabel = ({ key, name }: HePanPerson): Markup => html`${key} ${qnRaw(name)}`
