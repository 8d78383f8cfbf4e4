/** How the tiles of home are laid out: the settings of the layout, the rows, the diagram of the five elements. */
import { asRecord } from '../../base/storage.ts'

export const QW_WX_CYCLE = ['wood', 'fire', 'earth', 'metal', 'water'] as const
export type Element5 = (typeof QW_WX_CYCLE)[number]

/** The places of the diagram, clockwise from the top. */
export const WX_RING: readonly Element5[] = ['fire', 'earth', 'metal', 'water', 'wood']

export interface GridConfig {
  style: 'tile' | 'wuxing'
  /** The first tile spans the width. */
  hero: boolean
  /** Sizes of the rows such as "2+3", or "auto". */
  rows: string
  /** A last tile that promises more. */
  more: boolean
  moreTitle: string
  moreTitleEn: string
  moreSub: string
  moreSubEn: string
  skin: 'card' | 'seal'
  /** The module at each place of the diagram; empty for none. */
  wx: Record<'center' | Element5, string>
  /** Tiles on the web page too. */
  web: boolean
}

const STANDARD_WX: GridConfig['wx'] = {
  center: 'paipan',
  fire: 'library',
  earth: 'huangli',
  metal: 'records',
  water: 'daily',
  wood: 'knowledge',
}

const ROWS = /^[1-4](\+[1-4]){0,5}$/

/** The settings of a layout; what is missing or malformed has its default. */
export function gridConfig(layout: unknown): GridConfig {
  const given = asRecord(asRecord(layout).grid)
  const flag = (value: unknown, otherwise: boolean) => (typeof value === 'boolean' ? value : otherwise)
  const text = (value: unknown, length: number, otherwise: string) =>
    typeof value === 'string' ? value.trim().slice(0, length) : otherwise
  const rows = text(given.rows, 99, 'auto')
  return {
    style: given.style === 'wuxing' ? 'wuxing' : 'tile',
    hero: flag(given.hero, true),
    rows: ROWS.test(rows) ? rows : 'auto',
    more: flag(given.more, false),
    moreTitle: text(given.moreTitle, 12, '') || '更多服务',
    moreTitleEn: text(given.moreTitleEn, 24, '') || 'More',
    moreSub: text(given.moreSub, 24, '敬请期待'),
    moreSubEn: text(given.moreSubEn, 40, 'Coming soon'),
    skin: given.skin === 'seal' ? 'seal' : 'card',
    wx: placesOf(asRecord(given.wx)),
    web: flag(given.web, false),
  }
}

/** A module has one place, the first that names it. */
function placesOf(given: Record<string, unknown>): GridConfig['wx'] {
  const wx = { ...STANDARD_WX }
  const taken = ['live']
  for (const place of ['center', ...WX_RING] as const) {
    const value = given[place]
    const id = typeof value === 'string' && /^([a-z][a-z0-9_]{0,31})?$/.test(value) ? value : STANDARD_WX[place]
    wx[place] = taken.includes(id) ? '' : id
    taken.push(id)
  }
  return wx
}

/** The sizes of the rows for so many tiles. What a pattern leaves over is split as without one. */
export function qwGridRows(count: number, pattern = 'auto'): number[] {
  let left = Math.max(0, Math.floor(count) || 0)
  const rows: number[] = []
  const take = (size: number) => {
    if (left > 0) rows.push(Math.min(size, left))
    left -= size
  }
  if (ROWS.test(pattern)) pattern.split('+').map(Number).forEach(take)
  // rows of three, but never one tile alone behind them
  while (left > 0) take(left === 4 || left === 2 ? 2 : 3)
  return rows
}

export interface Point {
  x: number
  y: number
}

const CENTRE: Point = { x: 50, y: 51 }
const RADIUS = 34
const round = (n: number) => Math.round(n * 100) / 100

function onRing(degrees: number): Point {
  const angle = (degrees * Math.PI) / 180
  return { x: round(CENTRE.x + RADIUS * Math.cos(angle)), y: round(CENTRE.y + RADIUS * Math.sin(angle)) }
}

/** The points of the ring on a square of 100 units, in its order. */
export const qwWxPos: readonly Point[] = WX_RING.map((_, i) => onRing(-90 + 72 * i))

/** Drawing commands for the generating cycle: the way from each place of the ring to the next, with its arrowhead. */
export function cycleArc(i: number): string {
  const from = onRing(-90 + 72 * i + 18)
  const end = -90 + 72 * (i + 1) - 18
  const to = onRing(end)
  const k = (end * Math.PI) / 180
  const [tx, ty] = [-Math.sin(k), Math.cos(k)]
  const tail = (side: number) =>
    `${round(to.x - 2.4 * (0.88 * tx - side * 0.47 * ty))} ${round(to.y - 2.4 * (0.88 * ty + side * 0.47 * tx))}`
  return `M${from.x} ${from.y}A${RADIUS} ${RADIUS} 0 0 1 ${to.x} ${to.y}M${tail(1)}L${to.x} ${to.y}L${tail(-1)}`
}

/** The overcoming cycle: from each place to the second next. */
export function cycleChord(i: number): string {
  const [from, to] = [qwWxPos[i]!, qwWxPos[(i + 2) % 5]!]
  return `M${from.x} ${from.y}L${to.x} ${to.y}`
}
