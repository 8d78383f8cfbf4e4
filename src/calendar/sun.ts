/** When the Sun stands at a given longitude, good to a quarter of an hour. */

const rad = Math.PI / 180

/** Apparent longitude of the Sun in degrees; t in Julian centuries since 2000-01-01 12:00, dynamical time. */
function longitude(t: number): number {
  const m = (357.52911 + 35999.05029 * t - 0.0001537 * t * t) * rad
  const centre =
    (1.914602 - 0.004817 * t) * Math.sin(m) + (0.019993 - 0.000101 * t) * Math.sin(2 * m) + 0.000289 * Math.sin(3 * m)
  const node = (125.04 - 1934.136 * t) * rad
  return 280.46646 + 36000.76983 * t + 0.0003032 * t * t + centre - 0.00569 - 0.00478 * Math.sin(node)
}

/** Seconds by which the Earth's rotation lags behind uniform time. */
function deltaT(t: number): number {
  return -320 + 32.5 * (t + 1.75) ** 2
}

/** The moment (ms since 1970 UTC) at which the Sun has gone `turns` whole turns since the equinox of 2000. */
export function sunAt(turns: number): number {
  const target = 360 * (turns + 1)
  let t = (target - 280.46646) / 36000.76983
  for (let i = 0; i < 4; i++) t += (target - longitude(t)) / 36000.76983
  return Math.round(946728000 + t * 3155760000 - deltaT(t)) * 1000
}
