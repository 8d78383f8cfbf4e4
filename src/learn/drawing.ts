/** Drawings of the learning pages: lines are SVG and grow with the column, words lie over them and keep their size. */
import { html, type Markup, raw } from '../base/html.ts'

export type Point = readonly [x: number, y: number]

/** A coordinate with one decimal. */
export const coord = (n: number): number => Math.round(n * 10) / 10

/** The point at `r` from the centre of a square drawing; 0 degrees is up, and the angle grows clockwise. */
export function onCircle(centre: number, r: number, degrees: number): Point {
  const angle = (degrees * Math.PI) / 180
  return [coord(centre + r * Math.sin(angle)), coord(centre - r * Math.cos(angle))]
}

/** Puts a word over a point of a drawing that is `width` wide and `height` high. */
export function place([x, y]: Point, width: number, height = width): Markup {
  return html`style="left:${coord((100 * x) / width)}%;top:${coord((100 * y) / height)}%"`
}

/** A line between two points that stays `a` and `b` away from them. */
export function between(p: Point, q: Point, a: number, b: number): string {
  const [from, to] = ends(p, q, a, b)
  return `M${from.join(' ')}L${to.join(' ')}`
}

function ends([x, y]: Point, [toX, toY]: Point, a: number, b: number): [Point, Point] {
  const length = Math.hypot(toX - x, toY - y)
  const on = (way: number): Point => [coord(x + ((toX - x) * way) / length), coord(y + ((toY - y) * way) / length)]
  return [on(a), on(length - b)]
}

/** 克, one element holds another in check: a fine dashed line with a point at its end. */
export function keLine(p: Point, q: Point, a: number, b: number): Markup {
  const [, tip] = ends(p, q, a, b)
  const turn = coord((Math.atan2(q[1] - p[1], q[0] - p[0]) * 180) / Math.PI)
  return html`<path class="ke" d="${between(p, q, a, b + 4)}"/><path class="ke-tip" transform="translate(${tip.join(' ')}) rotate(${turn})" d="M-8-3L0 0L-8 3L-6.4 0Z"/>`
}

/**
 * 生, one element feeds the next: a stroke of the brush along a circle, with a thin start and a foot that points at
 * what it feeds. `weight` is 1 for a stroke as heavy as characters of 58.
 */
export function shengStroke(centre: number, r: number, from: number, to: number, weight = 1): string {
  const p = (inward: number, degrees: number) => onCircle(centre, r - inward * weight, degrees).join(' ')
  const foot = (141 / r) * weight
  const inner = coord(r * 0.93)
  return `M${p(0, from)}A${r} ${r} 0 0 1 ${p(0, to)}Q${p(3.4, to - 3.5 * foot)} ${p(10, to - 7.6 * foot)}L${p(5.8, to - 7.8 * foot)}A${inner} ${inner} 0 0 0 ${p(0, from)}Z`
}

/** The two as signs before their names. */
export const SHENG_SIGN = raw(
  '<svg viewBox="0 0 22 8" aria-hidden="true"><path class="sheng" d="M0 3.5Q11-1 22 4Q16.5 5 14 8L14 5.5Q6 2.5 0 3.5Z"/></svg>',
)
export const KE_SIGN = raw('<svg viewBox="0 0 22 8" aria-hidden="true"><path class="ke" d="M0 4H22"/></svg>')
