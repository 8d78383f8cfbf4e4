/** What the bands of both pages have: head, letter and name of a person, and pillars in their colours. */
import { html, type Markup } from '../base/html.ts'
import { coloured, isPillar } from '../chart/pillar_markup.ts'
import { wxColor } from '../engine/elements.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { badge, hpGs } from '../people/words.ts'
import { icon } from '../shell/icons.ts'
import type { BoardPerson } from './person.ts'
import { DB_KEYS } from './state.ts'

export const pillarHtml = (pillar: string): Markup =>
  isPillar(pillar) ? html`${coloured(pillar)}` : html`<i class="none">—</i>`

/** A pillar in as few elements as its two colours allow, for there are many. */
export function pillarLine(pillar: string): Markup {
  if (!isPillar(pillar)) return html`<b>${pillarHtml(pillar)}</b>`
  const [stem = '', branch = ''] = pillar
  return html`<b style="color:${wxColor(stem)}">${stem}<i style="color:${wxColor(branch)}">${branch}</i></b>`
}

/** The head of a band. Letter and name open the person's menu, as the button at its end does. */
export function headHtml(person: BoardPerson, i: number, about: Markup, id = `db-n${i}`): Markup {
  return html`<div class="db-hd">${badge(DB_KEYS[i]!)}<button class="nmb" data-tap="dbPerson" data-i="${i}"><span class="n" id="${id}">${qnRaw(person.name)}</span></button>${hpGs(person.gender)}${about}<button class="mr" data-tap="dbPerson" data-i="${i}" aria-label="${qnT('人物菜单', 'Person menu')}">${icon('more')}</button></div>`
}
