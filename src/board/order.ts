/** Putting the people in another order: a row follows the finger, the others make room. */
import { byId, focusNext } from '../base/dom.ts'
import { html, type Markup } from '../base/html.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { badge, hpGs } from '../people/words.ts'
import { icon } from '../shell/icons.ts'
import { pillarHtml } from './band.ts'
import type { Drag, Point } from './drag.ts'
import { DB, DB_KEYS } from './state.ts'

export function orderList(): Markup {
  const last = DB.people.length - 1
  const rows = DB.people.map((person, i) => {
    const key = DB_KEYS[i]!
    // for keys and those who hear the page; seen while they have the focus
    const move = (by: 1 | -1, label: string, off: boolean) =>
      html`<button class="mv" data-tap="dbMoveBy" data-i="${i}" data-by="${by}" aria-label="${label} ${key}"${off && html` disabled`}>${icon(by < 0 ? 'up' : 'down')}</button>`
    return html`<li class="k${key}">${badge(key)}<b class="n">${qnRaw(person.name)}</b>${hpGs(person.gender)}<span class="gz wx">${person.gz.map(pillar => html`<span>${pillarHtml(pillar)}</span>`)}</span>${move(-1, qnT('上移', 'Move up'), i === 0)}${move(1, qnT('下移', 'Move down'), i === last)}<button class="tap" data-tap="dbRemove" data-i="${i}" aria-label="${qnT('移除', 'Remove')} ${key}">${icon('trash')}</button><span class="tap grip" title="${qnT('拖动调整顺序', 'Drag to reorder')}">${icon('grip')}</span></li>`
  })
  return html`<div class="db-el" id="db-el"><p><span>${qnT('拖动 ≡ 调整顺序', 'Drag ≡ to reorder')}</span><button class="btn low" data-tap="dbEditOff">${qnT('完成', 'Done')}</button></p><ul>${rows}</ul></div>`
}

/** A press on a row's handle; `done` learns from where to where it was moved. */
export function dragRow(at: Point, handle: Element, done: (from: number, to: number) => void): Drag | null {
  const row = handle.closest<HTMLElement>('#db-el li')
  if (!row) return null
  const rows = Array.from(row.parentElement!.children) as HTMLElement[]
  const from = rows.indexOf(row)
  const step = row.offsetHeight + 5
  let to = from
  const shift = (one: HTMLElement, by: number) => {
    one.style.transform = by ? `translateY(${by}px)` : ''
  }
  row.classList.add('drag')
  return {
    move({ y }) {
      to = Math.min(rows.length - 1, Math.max(0, from + Math.round((y - at.y) / step)))
      rows.forEach((other, i) => {
        if (other === row) shift(row, y - at.y)
        else shift(other, i > from && i <= to ? -step : i < from && i >= to ? step : 0)
      })
    },
    end() {
      row.classList.remove('drag')
      for (const other of rows) shift(other, 0)
      if (to !== from) done(from, to)
    },
  }
}

/** After a move by key the focus goes with the row. */
export function focusMove(i: number, by: number): void {
  const buttons = byId('db-el')?.querySelectorAll<HTMLButtonElement>(`[data-tap="dbMoveBy"][data-i="${i}"]`)
  const [up, down] = Array.from(buttons ?? [])
  const same = by < 0 ? up : down
  focusNext(same?.disabled ? (by < 0 ? down : up) : same)
}
