/**
 * The wheel: everybody sits at the branches of their chart, and what two branches do to each other is a line with its word
 * on it. It stands on the screens, in the report, and as a small figure beside each saved match.
 */
import './wheel.css'
import { html, type Markup } from '../base/html.ts'
import { BRANCHES, type Branch, branchIndex } from '../calendar/ganzhi.ts'
import { coloured } from '../chart/pillar_markup.ts'
import type { GroupCat, TwoCat, TwoRelation } from '../engine/match/types.ts'
import { type Point, roomBeside, type Spot, spotsOn } from './wheel_words.ts'

const WIDTH = 350
const HEIGHT = 322
const RING = 112
/** Between a character and the line that begins there. */
const GAP = 15

/**
 * Where the word stands on the line between two branches, in hundredths from the first. Worked out for all lines that can
 * ever be drawn together: the middles of two words stay at least 21 px apart.
 */
const WORD: Readonly<Record<string, number>> = {
  子午: 26,
  丑未: 34,
  寅申: 67,
  卯酉: 16,
  辰戌: 49,
  巳亥: 15,
  子丑: 50,
  寅亥: 31,
  卯戌: 78,
  辰酉: 74,
  巳申: 21,
  午未: 50,
  子未: 40,
  丑午: 57,
  寅巳: 79,
  卯辰: 50,
  申亥: 38,
  酉戌: 50,
  子酉: 65,
  卯午: 34,
  丑辰: 33,
  戌未: 79,
  申子: 17,
  子辰: 47,
  寅午: 54,
  午戌: 18,
  亥卯: 18,
  卯未: 61,
  巳酉: 46,
  酉丑: 82,
  子巳: 51,
  丑寅: 50,
  卯申: 56,
  午亥: 55,
  子戌: 70,
  丑戌: 34,
  子卯: 78,
  亥未: 41,
  寅戌: 64,
  申辰: 27,
  巳丑: 53,
}

/** What is drawn, the strongest first: it decides how the line looks. */
const KINDS = {
  liuhe: ['合', 'harmony'],
  banhe: ['半合', 'half'],
  sanhe: ['三合', 'trine'],
  sanhui: ['三会', 'frame'],
  xing3: ['三刑', 'triple punish'],
  chong: ['冲', 'clash'],
  xing: ['刑', 'punish'],
  hai: ['害', 'harm'],
  po: ['破', 'break'],
  anhe: ['暗合', 'hidden'],
  zixing: ['自刑', 'self-punish'],
} as const
type Kind = keyof typeof KINDS
const HOLDS: readonly Kind[] = ['liuhe', 'banhe', 'sanhe', 'sanhui', 'anhe']

/** Somebody with the branches of their pillars. */
export interface Sitting {
  key: string
  z: readonly Branch[]
}

/** What a pair or three people have among their branches. `by`: three people, one branch each. */
export type Drawn = TwoRelation | { cat: GroupCat | 'xing3'; label: string; by?: unknown }

export interface WheelOptions {
  en?: boolean
  /** The letter of a pillar. */
  pos(i: number): string
  /** Three people: each triangle is filled and named once. */
  trio?: boolean
  /** The branch of a year, stamped; that of a luck pillar, framed. */
  here?: string
  luck?: string
  /** Few lines are drawn: their words stand near the middle, off the characters. */
  few?: boolean
  cls?: string
}

const round = (n: number) => Number(n.toFixed(1))

function seat(branch: string, radius = RING): Point {
  const angle = (90 + 30 * branchIndex(branch)) * (Math.PI / 180)
  return [WIDTH / 2 + radius * Math.cos(angle), HEIGHT / 2 + radius * Math.sin(angle)]
}

const place = ([x, y]: Point) => `left:${round((x / WIDTH) * 100)}%;top:${round((y / HEIGHT) * 100)}%`
const lineOf = (x: string, y: string) => (x + y in WORD ? x + y : y + x)
const path = (points: readonly Point[]) => points.map(point => point.map(round).join(' ')).join('L')

interface Line {
  kinds: Set<Kind>
  /** Day branch meets day branch: the heart of the match. */
  core: boolean
}

/** All lines between two branches; several relations of the same two share one. */
function linesOf(relations: readonly Drawn[]): Map<string, Line> {
  const lines = new Map<string, Line>()
  const join = (x: string, y: string, kind: Kind, core = false) => {
    const line = lines.get(lineOf(x, y)) ?? { kinds: new Set(), core: false }
    line.kinds.add(kind)
    line.core ||= core
    lines.set(lineOf(x, y), line)
  }
  for (const relation of relations) {
    if (isGroup(relation)) {
      const [x, y, z] = Array.from(relation.label) as [string, string, string]
      if (relation.cat === 'sanhui') continue
      for (const [p, q] of [x + y, y + z, x + z] as const) join(p!, q!, relation.cat)
    } else if (relation.cat !== 'zixing') {
      const core = relation.ps.some(([i, j]) => i === 2 && j === 2)
      join(relation.a.ch, relation.b.ch, relation.cat as Exclude<TwoCat, 'ganhe' | 'ganchong'>, core)
    }
  }
  return lines
}

const isGroup = (relation: Drawn): relation is Exclude<Drawn, TwoRelation> => !('ps' in relation)

/** What all that is drawn on one wheel goes by. */
interface Pen {
  en: boolean
  word(kind: Kind): string
  /** The spot with most room for lines of English text, which has little of it on a narrow phone. */
  roomFor(spots: readonly Spot[], rows: readonly string[], size: number): Spot
}

function penFor(
  people: readonly Sitting[],
  relations: readonly Drawn[],
  { en = false, here = '', luck = '' }: WheelOptions,
): Pen {
  const held = new Set<string>([...people.flatMap(({ z }) => z), here, luck])
  const sizeOf = (branch: string) => (branch === here ? 36 : held.has(branch) ? 26 : 14)
  const seats = BRANCHES.map(c => ({ at: seat(c), width: sizeOf(c), height: sizeOf(c) }))
  // "self-punish" below the letters at the sides
  const beside = BRANCHES.flatMap((c, i) => {
    const [side, [x, y]] = letters(i, 0)
    const way = side === 'left' ? -1 : side === 'right' ? 1 : 0
    return way && alone(relations).includes(c) ? [{ at: [x + way * 22, y] as const, width: 44, height: 60 }] : []
  })
  const findRoom = roomBeside([...seats, ...beside])
  return {
    en,
    word: kind => KINDS[kind][en ? 1 : 0],
    roomFor: (spots, rows, size) =>
      findRoom(spots, Math.max(...rows.map(text => text.length)) * size * 0.56 + 4, rows.length * size * 1.2),
  }
}

/** Shapes on the wheel, and the words that stand over them. */
interface Shapes {
  shapes: Markup[]
  words: Markup[]
  /** The grounds of the words: lines pass below them. */
  grounds: Markup[]
}

/** The ground of a word as a shape: a PDF draws shapes above the grounds of texts. */
function ground([x, y]: Point, rows: readonly string[], size: number, { en }: Pen): Markup {
  const width = Math.max(...rows.map(text => text.length)) * size * (en ? 0.5 : 1) + 2
  const height = rows.length * size * 1.1
  return html`<path class="under" d="M${round(x - width / 2)} ${round(y - height / 2)}h${round(width)}v${round(height)}h${round(-width)}z"/>`
}

/** Three branches together: the arc of a season, or the triangle of three people. */
function drawGroups(relations: readonly Drawn[], pen: Pen): Shapes {
  const { en, word, roomFor } = pen
  const shapes: Markup[] = []
  const words: Markup[] = []
  const grounds: Markup[] = []
  for (const relation of relations.filter(isGroup)) {
    const [x, y, z] = Array.from(relation.label) as [string, string, string]
    if (relation.cat === 'sanhui') {
      shapes.push(html`<path class="hui" d="M${path([seat(x, 88)])}A88 88 0 0 1 ${path([seat(z, 88)])}"/>`)
      const spots = [74, 66, 58, 50].map(radius => ({ at: seat(y, radius) }))
      const { at } = en ? roomFor(spots, [word('sanhui')], 12) : spots[0]!
      words.push(html`<em class="w he hui" style="${place(at)}">${word('sanhui')}</em>`)
      grounds.push(ground(at, [word('sanhui')], 12, pen))
    } else if (relation.by) {
      shapes.push(html`<path class="fill ${relation.cat}" d="M${path([x, y, z].map(c => seat(c, RING - 8)))}Z"/>`)
    }
  }
  return { shapes, words, grounds }
}

function lengthOf(line: string): number {
  const [[x, y], [toX, toY]] = [seat(line.charAt(0)), seat(line.charAt(1))]
  return Math.hypot(x - toX, y - toY)
}

/** The lines between two branches, the strongest on top. */
function drawLines(relations: readonly Drawn[], pen: Pen, { trio, few }: WheelOptions): Shapes {
  const shapes: Markup[] = []
  const words: Markup[] = []
  const grounds: Markup[] = []
  const named = new Set<Kind>()
  // the heart of the match chooses the place of its word first, then short lines; it is drawn over the others
  const lines = Array.from(linesOf(relations)).sort(
    ([p, a], [q, b]) => Number(b.core) - Number(a.core) || lengthOf(p) - lengthOf(q),
  )
  for (const [ends, { kinds, core }] of lines) {
    const all = (Object.keys(KINDS) as Kind[]).filter(kind => kinds.has(kind))
    const look = all[0]!
    const said = !trio || !named.has(look)
    named.add(look)
    // several English words stand one below the other
    const rows = pen.en ? all.map(pen.word) : [all.map(pen.word).join('')]
    const size = core ? 14 : 12
    const { d, at } = lineWith(said ? rows : [], ends, size, pen, few)
    shapes.unshift(html`<path class="${look}${core && ' core'}" d="${d}"/>`)
    if (!said) continue
    grounds.push(ground(at, rows, size, pen))
    const tone = HOLDS.includes(look) && ' he'
    const text = rows.map((row, i) => html`${i > 0 && html`<br>`}${row}`)
    words.unshift(html`<em class="w${core && ' core'}${tone}" style="${place(at)}">${text}</em>`)
  }
  return { shapes, words, grounds }
}

/** A line that leaves room for the rows of its word, and where they stand. Without any it goes through. */
function lineWith(
  rows: readonly string[],
  ends: string,
  size: number,
  pen: Pen,
  few = false,
): { d: string; at: Point } {
  const [from, to] = [seat(ends.charAt(0)), seat(ends.charAt(1))] as const
  const [w, h] = [to[0] - from[0], to[1] - from[1]]
  const on = (t: number): Point => [from[0] + w * t, from[1] + h * t]
  const [least, most] = few ? [46, 60] : [0, 100]
  const wanted = Math.min(most, Math.max(least, WORD[ends]!)) / 100
  const spots = spotsOn([from, to], wanted, [WIDTH / 2, HEIGHT / 2])
  const { at, along } = pen.en && rows.length ? pen.roomFor(spots, rows, size) : spots[0]!
  const longest = Math.max(0, ...rows.map(text => text.length)) * size * (pen.en ? 0.25 : 0.5)
  const wide = (longest + 2) / Math.max(Math.abs(w), 0.01)
  const high = ((size * rows.length) / 2 + 1) / Math.max(Math.abs(h), 0.01)
  const room = rows.length && along !== undefined ? Math.min(wide, high) : 0
  const middle = along ?? 0.5
  const gap = GAP / Math.hypot(w, h)
  const parts = [
    [gap, middle - room],
    [middle + room, 1 - gap],
  ] as const
  const drawn = parts.filter(([start, end]) => end - start > 0.02)
  return { d: drawn.map(([start, end]) => `M${path([on(start), on(end)])}`).join(''), at }
}

/** The branches that punish themselves. */
const alone = (relations: readonly Drawn[]) =>
  relations.filter(({ cat }) => cat === 'zixing').map(({ label: name }) => name.charAt(0))

/** The twelve branches, with the letters of whoever sits there. */
function drawSeats(
  people: readonly Sitting[],
  relations: readonly Drawn[],
  { word }: Pen,
  { pos, here, luck }: WheelOptions,
): Markup[] {
  const punished = alone(relations)
  return BRANCHES.map((branch, i) => {
    const sitting = people
      .map(({ key, z }) => ({ key, at: z.flatMap((own, n) => (own === branch ? [n] : [])) }))
      .filter(({ at }) => at.length)
    const stamped = branch === here ? 'in-year' : branch === luck ? 'luck' : ''
    if (!sitting.length && !stamped) return html`<b class="off" style="${place(seat(branch))}">${branch}</b>`
    const self = sitting.some(({ at }) => at.includes(2))
    const who = sitting.map(
      ({ key, at }) =>
        html`<span class="k${key}${at.includes(2) && ' day'}">${key && html`<b>${key}</b>`}${at.map(pos)}</span>`,
    )
    const [side, beside] = letters(i, stamped ? 5 : self ? 3 : 0)
    return html`<b class="${stamped}${self && ' self'}" style="${place(seat(branch))}">${coloured(branch)}</b>${
      who.length > 0 &&
      html`<span class="who ${side}" style="${place(beside)}">${who}${punished.includes(branch) && html`<em>${word('zixing')}</em>`}</span>`
    }`
  })
}

/** What stands on the lying line between two stems. */
export const tieWord = (word: string): Markup => html`<em><i></i>${word}<i></i></em>`

/** `label` says what the picture shows; without one it is hidden from screen readers. */
export function wheel(
  people: readonly Sitting[],
  relations: readonly Drawn[],
  label: string,
  options: WheelOptions,
): Markup {
  const pen = penFor(people, relations, options)
  const groups = drawGroups(relations, pen)
  const lines = drawLines(relations, pen, options)
  const seats = drawSeats(people, relations, pen, options)
  const { cls = '', trio } = options
  const role = label ? html`role="img" aria-label="${label}"` : html`aria-hidden="true"`
  return html`<div class="ring wx ${cls}${trio && ' trio'}" ${role}><svg viewBox="0 0 ${WIDTH} ${HEIGHT}" aria-hidden="true">${groups.shapes}${lines.shapes}${groups.grounds}${!trio && lines.grounds}</svg>${lines.words}${groups.words}${seats}</div>`
}

const SIDES = 'bottom bottom left left left top top top right right right bottom'.split(' ')

/** Letters stand beside the six seats at the sides, above and below the others; `out` further from a larger character. */
function letters(i: number, out: number): [side: string, at: Point] {
  const [x, y] = seat(BRANCHES[i]!)
  const side = SIDES[i]!
  if (side === 'left') return [side, [x - 17 - out, y]]
  if (side === 'right') return [side, [x + 17 + out, y]]
  return [side, [x, side === 'top' ? y - 13 - out : y + 12 + out]]
}

/** The figure of a match alone, small: by it one saved match is told from another. */
export function mark(people: readonly Sitting[], relations: readonly Drawn[]): Markup {
  const held = new Set(people.flatMap(({ z }) => z))
  const small = (branch: string): Point => {
    const [x, y] = seat(branch)
    return [28 + (x - WIDTH / 2) * 0.215, 28 + (y - HEIGHT / 2) * 0.215]
  }
  const lines = (...kinds: string[]) =>
    relations
      .filter(({ cat }) => kinds.includes(cat))
      .map(relation => {
        const chars = Array.from(relation.label.slice(0, isGroup(relation) ? 3 : 2))
        return `M${path([...chars, chars[0]!].map(small))}`
      })
      .join('')
  const dots = BRANCHES.map(branch => {
    const [x, y] = small(branch).map(round)
    const on = held.has(branch)
    return html`<circle cx="${x!}" cy="${y!}" r="${on ? 2 : 1}"${on && html` class="on"`}/>`
  })
  return html`<svg class="cmk" viewBox="0 0 56 56" aria-hidden="true"><path class="h" d="${lines('sanhe', 'liuhe', 'banhe')}"/><path class="c" d="${lines('xing3', 'chong')}"/>${dots}</svg>`
}
