/** Stems and branches on a ring, south at the top, with those joined that meet. */
import { html, type Markup } from '../../base/html.ts'
import { BRANCHES, type Branch, branchIndex, STEMS, type Stem } from '../../calendar/ganzhi.ts'
import { between, onCircle, type Point, place } from '../drawing.ts'
import { CHINESE, gzColorStr, shortWord } from '../words.ts'
import { GZ_REL, gzGroupColor, type Relation, type RelationGroup } from './relations.ts'

/**
 * Side of the square viewBox. The same value goes to place(), so the buttons laid over the drawing
 * use the same coordinates as the lines.
 */
const SIZE = 350
const CENTRE = SIZE / 2
const RING = 135

/** Where the outer stems stand; 戊 and 己 are in the middle. */
const TG_ANG: Readonly<Record<Exclude<Stem, '戊' | '己'>, number>> = {
  甲: 292.5,
  乙: 247.5,
  丙: 337.5,
  丁: 22.5,
  庚: 112.5,
  辛: 67.5,
  壬: 157.5,
  癸: 202.5,
}

/**
 * 戊 and 己 have no entry in TG_ANG, so they must be answered before the lookup. They stand 21 to
 * either side of the centre, at x 154 and 196.
 */
function tgPos(stem: Stem): Point {
  if (stem === '戊') return [CENTRE - 21, CENTRE]
  if (stem === '己') return [CENTRE + 21, CENTRE]
  return onCircle(CENTRE, RING, TG_ANG[stem])
}

/**
 * Angles run clockwise from the top. The first branch has index 0 and lands at 180, the bottom;
 * index 6 gives 360, the top, where 南 is written.
 */
const dzPos = (branch: Branch) => onCircle(CENTRE, RING, 180 + 30 * BRANCHES.indexOf(branch))

export function tianganWheelSvg(kind: Relation, chosen = ''): Markup {
  const middle = html`<circle class="rest" cx="${CENTRE}" cy="${CENTRE}" r="47"/>`
  return wheel(kind, STEMS, tgPos, 'tgInfo', chosen, middle)
}

export function dizhiWheelSvg(kind: Relation, chosen = ''): Markup {
  return wheel(kind, BRANCHES, dzPos, 'dzInfo', chosen)
}

/**
 * Draws either wheel. Lines and buttons take their places from the same `spot`, so they stay
 * aligned; the members of the relation's groups must therefore be among `chars`.
 */
function wheel<Char extends Stem | Branch>(
  kind: Relation,
  chars: readonly Char[],
  spot: (char: Char) => Point,
  tap: string,
  chosen: string,
  middle?: Markup,
): Markup {
  // A kind that is missing from GZ_REL throws here.
  const { name, groups } = GZ_REL.get(kind)!
  // One string of all members is enough for the lookup below, since each entry of `chars` is a
  // single character. A character in several groups does no harm.
  const joined = groups.map(({ members }) => members).join('')
  const lines = groups.map(group => joint(kind, group, char => spot(char as Char)))
  const sides = ['南', '西', '北', '东'].map(
    (side, i) => html`<small ${place(onCircle(CENTRE, 167, i * 90), SIZE)}>${shortWord(side)}</small>`,
  )
  const buttons = chars.map(char => {
    const on = joined.includes(char)
    return html`<button ${place(spot(char), SIZE)} class="${on && 'on'}${char === chosen && ' here'}" data-tap="${tap}" data-char="${char}">${on ? gzColorStr(char) : char}</button>`
  })
  return html`<div class="fig wheel" data-walk="1" ${CHINESE}><svg viewBox="0 0 ${SIZE} ${SIZE}" role="img" aria-label="${name}">${lines}${middle}</svg>${sides}${buttons}</div>`
}

/** The line that joins the members of a group. */
function joint(kind: Relation, group: RelationGroup, spot: (char: string) => Point): Markup {
  const colour = gzGroupColor(group)
  const points = Array.from(group.members, spot)
  // each of these punishes itself
  if (points.length === 4) {
    return html`${points.map(([x, y]) => html`<circle class="alone" stroke="${colour}" cx="${x}" cy="${y}" r="21"/>`)}`
  }
  // three neighbours: an arc under them says it better than a flat triangle
  if (kind === 'sanhui') {
    // The second member has to be the middle one of the three. With index 3 the middle is 270 and
    // the arc runs from 238 to 302: the outer two stand 30 away, and 2 more degrees reach past
    // them.
    const middle = 180 + 30 * branchIndex(group.members.charAt(1))
    const [from, to] = [onCircle(CENTRE, 106, middle - 32), onCircle(CENTRE, 106, middle + 32)]
    return html`<path class="arc" stroke="${colour}" d="M${from.join(' ')}A106 106 0 0 1 ${to.join(' ')}"/>`
  }
  // Two points make one pair; going round with the modulo would draw that line twice. Three points
  // give 0-1, 1-2 and 2-0, a closed triangle.
  const pairs = points.length === 2 ? [points] : points.map((p, i) => [p, points[(i + 1) % points.length]!])
  const path = pairs.map(([p, q]) => between(p!, q!, 21, 21)).join('')
  return html`<path class="${kind === 'anhe' && 'alone'}" stroke="${colour}" d="${path}"/>`
}
