/** When the Sun reaches the points of its way that make the solar terms. */

const CENTURY = 3_155_760_000
/** 2000-01-01 12:00 in seconds since 1970. */
const EPOCH = 946_728_000
/** Degrees that the mean Sun goes in a century. */
const SPEED = 36000.76983
const TURN = 2 * Math.PI
const DEGREE = TURN / 360

/**
 * The moment (seconds since 1970 UTC, with a fraction) at which the Sun has gone so many turns since the spring
 * equinox of the year 0. It knows the ellipse of the Earth's orbit, not the pull of the Moon and the planets, and is
 * good to a quarter of an hour.
 */
export function sunAt(turn: number): number {
  const target = 360 * (turn - 1999)
  let t = (target - 280) / SPEED
  for (let i = 0; i < 2; i++) {
    const anomaly = (357.52911 + 35999.05029 * t - 0.0001537 * t * t) * DEGREE
    const c1 = 1.914602 - 0.004817 * t - 0.000014 * t * t
    const c2 = 0.019993 - 0.000101 * t
    const centre = c1 * Math.sin(anomaly) + c2 * Math.sin(2 * anomaly) + 0.000289 * Math.sin(3 * anomaly)
    const speed = 1 + (c1 * Math.cos(anomaly) + 2 * c2 * Math.cos(2 * anomaly)) * DEGREE
    // 20.5 seconds of arc less, since its light is on the way for 8 minutes
    const longitude = 280.46646 - 0.00569 + SPEED * t + 0.0003032 * t * t + centre
    t += (target - longitude) / SPEED / speed
  }
  // clocks follow the Earth, which the tides brake evenly in the long run
  return EPOCH + t * CENTURY - (32.5 * (t + 1.75) ** 2 - 320)
}

/**
 * A wave through the moments of all terms, one after the other: how far it turns from term to term (in 1e-8 turns), its
 * size in hundredths of a second, and where it stands at the first term (in 1e-5 turns).
 */
export type Wave = readonly [turns: number, size: number, phase: number]

/** What the waves add to a row of terms, in seconds; `first` is the number of the first one. */
export function sumOfWaves(waves: readonly Wave[], first: number, count: number): number[] {
  const sums = new Array<number>(count).fill(0)
  for (const wave of waves) {
    const step = (wave[0] * TURN) / 1e8
    const start = (((wave[0] * first + wave[2] * 1000) % 1e8) * TURN) / 1e8
    // each height follows from the two before it, which is much faster than a cosine for each
    const twice = 2 * Math.cos(step)
    let before = wave[1] * Math.cos(start - step)
    let height = wave[1] * Math.cos(start)
    for (let i = 0; i < count; i++) {
      sums[i]! += height
      const next = twice * height - before
      before = height
      height = next
    }
  }
  return sums.map(sum => sum / 100)
}
