/** English words are long for the wheel: each finds a place of its own on its line, or beside a line that is too short. */

export type Point = readonly [x: number, y: number]

interface Box {
  at: Point
  width: number
  height: number
}

export interface Spot {
  at: Point
  /** How far along its line, from 0 to 1; a word beside the line has none. */
  along?: number
}

/** The part of one box that another covers. */
function shared(a: Box, b: Box): number {
  const across = (a.width + b.width) / 2 - Math.abs(a.at[0] - b.at[0])
  const down = (a.height + b.height) / 2 - Math.abs(a.at[1] - b.at[1])
  return Math.max(0, across) * Math.max(0, down)
}

/** Gives each word the first of its spots that is free, or the one that covers least of what stands there already. */
export function roomBeside(taken: Box[]): (spots: readonly Spot[], width: number, height: number) => Spot {
  return (spots, width, height) => {
    let [best, least] = [spots[0]!, Number.POSITIVE_INFINITY]
    for (const spot of spots) {
      const covered = taken.reduce((sum, box) => sum + shared({ at: spot.at, width, height }, box), 0)
      if (covered < least) [best, least] = [spot, covered]
      if (!covered) break
    }
    taken.push({ at: best.at, width, height })
    return best
  }
}

/** The spots of a line's word, the wanted one first, then those around it; at last those towards the middle of the wheel. */
export function spotsOn([from, to]: readonly [Point, Point], wanted: number, centre: Point): Spot[] {
  const on = (t: number): Point => [from[0] + (to[0] - from[0]) * t, from[1] + (to[1] - from[1]) * t]
  const steps = Array.from({ length: 40 }, (_, i) => wanted + (i % 2 ? -1 : 1) * Math.ceil(i / 2) * 0.03)
  const [x, y] = on(0.5)
  return [
    ...steps.filter(t => t === wanted || (t > 0.14 && t < 0.86)).map(along => ({ at: on(along), along })),
    ...[0.28, 0.2, 0.36, 0.44, 0.52, 0.6, 0.7].map(part => ({
      at: [x + (centre[0] - x) * part, y + (centre[1] - y) * part] as const,
    })),
  ]
}
