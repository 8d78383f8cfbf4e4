/**
 * The leaf of the sign-in page, with its five lobes as long as somebody's elements are strong. It is drawn about the
 * point where its veins meet; a missing element keeps a short lobe.
 */
import leaf from '../../account/splash/leaf.html?raw'
import type { Wx } from '../../engine/elements.ts'
import { ORDER } from '../../engine/profiles.ts'

export type Counts = Readonly<Record<Wx, number>>

interface Lobe {
  wx: Wx
  /** The middle vein, filled, and the side veins, drawn as lines. */
  vein: string
  veins: string
  /** The width of those lines, 1 in the longest lobe. */
  weight: number
  /** The end of the lobe, where its label stands. */
  tip: Point
}

export interface Leaf {
  stem: string
  rim: string
  lobes: readonly Lobe[]
  /** How far it reaches to the left, the right, up and down. */
  reach: { left: number; right: number; up: number; down: number }
}

type Point = readonly [x: number, y: number]

const [STEM = '', ...PATHS] = leaf.match(/ d="[^"]+/g)!.map(found => found.slice(4))
const RIM = PATHS.pop()!

/** Where the lobes point, in degrees clockwise from the right. */
const DIRECTIONS: readonly (readonly [Wx, number])[] = [
  ['水', 13],
  ['木', 167],
  ['火', 218],
  ['土', 270],
  ['金', 322],
]
const TIPS: Readonly<Record<Wx, Point>> = {
  木: [-243, 56],
  火: [-234, -183],
  土: [0, -324],
  金: [237, -185],
  水: [246, 57],
}

/** The leaf of a chart, or with all lobes at full length. */
export function leafOf(counts?: Counts): Leaf {
  const most = counts ? Math.max(1, ...ORDER.map(wx => counts[wx])) : 1
  const length = (wx: Wx) => (counts ? 0.46 + (0.6 * counts[wx]) / most : 1)
  const bend = counts ? bender(DIRECTIONS.map(([wx, angle]) => [angle, length(wx)])) : (point: Point) => point
  const lobes = ORDER.map((wx, i) => ({
    wx,
    vein: bent(PATHS[2 * i]!, bend),
    veins: bent(PATHS[2 * i + 1]!, bend),
    weight: 0.3 + 0.7 * Math.min(1, length(wx)),
    tip: bend(TIPS[wx]),
  }))
  const far = (a: number, b: number) => Math.max(a, b)
  const reach = {
    left: far(243 * length('木'), 234 * length('火')),
    right: far(246 * length('水'), 237 * length('金')),
    up: far(324 * length('土'), 185 * far(length('火'), length('金'))),
    down: 168,
  }
  return { stem: STEM, rim: bent(RIM, bend), lobes, reach }
}

/** Moves a point away from the middle or towards it, by the length of the lobes at both sides of it. */
function bender(lengths: (readonly [angle: number, length: number])[]): (point: Point) => Point {
  const [first] = lengths as [readonly [number, number]]
  const around = [...lengths, [first[0] + 360, first[1]] as const]
  return ([x, y]) => {
    let angle = (Math.atan2(y, x) * 180) / Math.PI
    while (angle < first[0]) angle += 360
    const next = around.findIndex(([at], i) => i > 0 && at >= angle)
    const [[from, before], [to, after]] = [around[next - 1]!, around[next]!]
    const part = (1 - Math.cos((Math.PI * (angle - from)) / (to - from))) / 2
    const scale = before + (after - before) * part
    return [x * scale, y * scale]
  }
}

/** How many points follow each command of a path. */
const POINTS: Readonly<Record<string, number>> = { M: 1, L: 1, Q: 2, C: 3 }

/** A path with every point moved. It may hold the commands M, L, Q, C and Z, in either case. */
function bent(path: string, bend: (point: Point) => Point): string {
  const parts = path.match(/[a-z]|-?\d*\.?\d+/gi) ?? []
  const round = (n: number) => Math.round(n * 10) / 10
  let out = ''
  let command = ''
  let at: Point = [0, 0]
  let start = at
  for (let i = 0; i < parts.length; ) {
    if (/[a-z]/i.test(parts[i]!)) command = parts[i++]!
    if (/z/i.test(command)) {
      out += 'Z'
      at = start
      continue
    }
    const upper = command.toUpperCase()
    const [fromX, fromY] = command === upper ? [0, 0] : at
    const points = Array.from(
      { length: POINTS[upper]! },
      (): Point => [Number(parts[i++]) + fromX, Number(parts[i++]) + fromY],
    )
    out += upper + points.map(point => bend(point).map(round).join(' ')).join(' ')
    at = points[points.length - 1]!
    if (upper === 'M') {
      start = at
      command = command === upper ? 'L' : 'l'
    }
  }
  return out
}
