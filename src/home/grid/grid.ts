/** The tiles of home as markup. */
import { actions } from '../../base/actions.ts'
import { html, type Markup } from '../../base/html.ts'
import { QC } from '../../cloud/client.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { isChinese } from '../../i18n/s2t.ts'
import { translated } from '../../i18n/text.ts'
import { icon } from '../../shell/icons.ts'
import { appToast } from '../../shell/toast.ts'
import type { LayoutEntry } from '../modules/layout_rules.ts'
import { moduleTitle, QW_MODULES, qwModNeedLogin, qwTierFill } from '../modules/modules.ts'
import {
  cycleArc,
  cycleChord,
  type Element5,
  type GridConfig,
  gridConfig,
  QW_WX_CYCLE,
  qwGridRows,
  qwWxPos,
  WX_RING,
} from './grid_rules.ts'

/** The grid settings of a layout, by default the one on screen; null gives the standard ones. */
export function qwGridCfg(layout: unknown = QC.layout()): GridConfig {
  return gridConfig(layout)
}

/** The subtitle of a tile; on English pages only one that is English. */
function qwGridSub({ id, sub }: LayoutEntry, english = qnEn()): string {
  const module = QW_MODULES.get(id)
  // On English pages a module with `extra` shows its own English subtitle even when the layout
  // gives another; otherwise the layout's text comes first.
  if (module?.extra) return english ? module.extra.subEn : sub || module.extra.sub
  const text = sub || module?.featSub || ''
  if (!english) return qwTierFill(text)
  // The text is looked up as written and with `qwTierFill` applied, and the first result without
  // Chinese is taken. If both still hold Chinese, `find` gives undefined and no Chinese text gets
  // through.
  const words = [text, qwTierFill(text)].map(translated).find(words => !isChinese(words))
  return qwTierFill(words)
}

export function qwGridIcon(id: string): Markup {
  // An id without an icon in `QW_MODULES` still gets a picture.
  return icon(QW_MODULES.get(id)?.icon ?? (id === 'daily' ? 'spark' : 'more'))
}

/** A lock for what asks for a sign-in first. */
function qwGridBadge(id: string): Markup | false {
  return (
    qwModNeedLogin(id) &&
    html`<i class="lock" role="img" aria-label="${qnT('需要登录', 'Sign-in needed')}">${icon('lock')}</i>`
  )
}

/** `hero` and `bar` span the width, `tall` has its icon above the title; otherwise it stands beside it. */
type Look = 'hero' | 'bar' | 'tall' | ''

/**
 * What `paint` needs for one button. `tap` is a piece of attributes, not content, and `wx` is
 * filled in later by `tilesHtml`, once the place in the order is known.
 */
interface Tile {
  tap: Markup
  icon: Markup
  title: string
  sub: string
  badge?: Markup | false
  wx?: Element5 | undefined
  /** The last one, which leads nowhere yet: it says so in every arrangement. */
  closing?: true
}

/**
 * Used by the rows and the diagram alike, so a module has the same title, lock and tap in both.
 */
function tileOf(entry: LayoutEntry, english: boolean): Tile {
  const { id } = entry
  return {
    tap: html`data-tap="qwModGo" data-mod="${id}"`,
    icon: qwGridIcon(id),
    title: moduleTitle(entry, english),
    sub: qwGridSub(entry, english),
    badge: qwGridBadge(id),
  }
}

function paint({ tap, icon: picture, title, sub, badge, wx, closing }: Tile, look: Look): Markup {
  // A tall tile has no subtitle unless it is the closing one; an empty subtitle makes no element
  // in any look.
  const small = (look !== 'tall' || closing) && sub && html`<small>${sub}</small>`
  const go = (look === 'hero' || look === 'bar') && icon('go', 'go')
  return html`<button class="card tile${look && ` ${look}`}" ${tap}${wx && html` data-wx="${wx}"`}>${
    look === 'hero' ? html`<i class="stamp">${picture}</i>` : picture
  }<span><b>${title}</b>${small}</span>${go}${badge}</button>`
}

/**
 * The class carries the number of tiles in the row, such as `of3`, so `size` must match what is
 * passed.
 */
const row = (size: number, tiles: readonly Markup[]) => html`<div class="tiles of${size}">${tiles}</div>`

/** The grid for the entries that home shows; nothing when it would be empty. */
export function qwGridHtml(
  entries: readonly LayoutEntry[],
  english = qnEn(),
  config: GridConfig = qwGridCfg(),
): Markup | null {
  // Keeps the order of the entries. Ids that `QW_MODULES` does not know have an empty kind and
  // drop out.
  const kinds = (...kinds: string[]) => entries.filter(({ id }) => kinds.includes(QW_MODULES.get(id)?.kind ?? ''))
  if (config.style === 'tile') return tilesHtml(kinds('main', 'sub'), english, config)
  // Links may stand in the diagram, but `rest` leaves them out: a link that has no place there is
  // not drawn by this grid.
  const { markup, placed } = qwGridWx(kinds('main', 'sub', 'link'), english, config)
  const rest = kinds('main', 'sub').filter(({ id }) => !placed.includes(id))
  // Below the diagram only the skin of the settings still counts. When every tile is placed,
  // `tilesHtml` gives null and the diagram stands alone.
  return html`${markup}${tilesHtml(rest, english, { ...config, hero: false, more: false, rows: 'auto' })}`
}

function tilesHtml(entries: readonly LayoutEntry[], english: boolean, config: GridConfig): Markup | null {
  const tiles = entries.map(entry => tileOf(entry, english))
  // Taken out first, so that the elements and the rows are counted from the tile after it. Without
  // entries `shift` gives undefined and there is no hero.
  const hero = config.hero ? tiles.shift() : undefined
  // The elements repeat after five: the sixth tile is wood again.
  tiles.forEach((tile, i) => {
    tile.wx = QW_WX_CYCLE[i % 5]
  })
  // Added after the elements are given out, so it has none, but before the rows are worked out, so
  // it takes a place in them.
  if (config.more) {
    tiles.push({
      tap: html`data-tap="qwGridMore"`,
      icon: icon('more'),
      title: english ? config.moreTitleEn : config.moreTitle,
      sub: english ? config.moreSubEn : config.moreSub,
      closing: true,
    })
  }
  if (!hero && !tiles.length) return null
  // All sizes are worked out from the full count before `splice` starts to empty the list. They
  // add up to that count, so no tile is left over: five tiles on "auto" give a row of three tall
  // ones and a row of two with the icon beside the title.
  const rows = qwGridRows(tiles.length, config.rows).map(size => {
    const look = config.skin === 'seal' || size > 2 ? 'tall' : size === 2 ? '' : 'bar'
    return row(
      size,
      tiles.splice(0, size).map(tile => paint(tile, look)),
    )
  })
  return html`<div class="${config.skin === 'seal' && 'seal'}">${hero && row(1, [paint(hero, 'hero')])}${rows}</div>`
}

const LABELS: Readonly<Record<Element5, readonly [zh: string, en: string]>> = {
  wood: ['木', 'Wood'],
  fire: ['火', 'Fire'],
  earth: ['土', 'Earth'],
  metal: ['金', 'Metal'],
  water: ['水', 'Water'],
}

/** The diagram of the five elements, a module at each, and the ids of the modules that stand in it. */
function qwGridWx(
  entries: readonly LayoutEntry[],
  english: boolean,
  { wx }: GridConfig,
): { markup: Markup; placed: string[] } {
  // Filled by `node` as a side effect, so it is complete only after `nodes` has been built.
  const placed: string[] = []
  const node = (place: 'center' | Element5, x: number, y: number) => {
    const at = html`style="left:${x}%;top:${y}%"${place !== 'center' && html` data-wx="${place}"`}`
    const [zh, en] = place === 'center' ? ['五行', 'Wu Xing'] : LABELS[place]
    const label = english ? en : zh
    // Looks only among the entries passed in. A module that is set for a place but not among them
    // leaves a label there that cannot be tapped.
    const entry = entries.find(({ id }) => id === wx[place])
    if (!entry) return html`<div class="node none" ${at}><i>${label}</i></div>`
    placed.push(entry.id)
    const { tap, icon: picture, title, badge } = tileOf(entry, english)
    // The centre has its title inside the circle; the others show the element inside and the title
    // after it.
    const inside = place === 'center' ? html`${picture}<b>${title}</b>` : html`${picture}${label}`
    return html`<button class="node ${place === 'center' && 'center'}" ${tap} ${at}><i>${inside}${badge}</i>${place !== 'center' && html`<b>${title}</b>`}</button>`
  }
  // `qwWxPos` is made from `WX_RING`, so one index serves both. The percentages here and the 100
  // units of the `viewBox` are the same scale, which keeps the nodes on the lines.
  const nodes = [node('center', 50, 51), ...WX_RING.map((place, i) => node(place, qwWxPos[i]!.x, qwWxPos[i]!.y))]
  const lines = WX_RING.map(
    (place, i) => html`<path class="chord" d="${cycleChord(i)}"/><path data-wx="${place}" d="${cycleArc(i)}"/>`,
  )
  return {
    markup: html`<div class="wuxing"><svg viewBox="0 0 100 100" aria-hidden="true" focusable="false">${lines}</svg>${nodes}</div>`,
    placed,
  }
}

/** What the closing tile says. */
function qwGridMore(): void {
  appToast(qnT('更多服务即将上线，敬请期待', 'More services are coming soon. Stay tuned.'), 2400)
}

actions('tap', { qwGridMore })
