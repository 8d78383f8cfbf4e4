/** True solar time: how far a sundial stands from the clock, and the face on which day and hour are read. */
import { DAY_MS } from '../calendar/dates.ts'
import type { BirthInstant, Place } from './birth_instant.ts'
import { warStandard } from './zones.ts'

/** What the sundial shows; times are face ms. */
export interface SolarTime {
  /** The face on which the day and hour pillars are read. */
  tstMs: number
  /** Local mean time of the birthplace's longitude; null without one. */
  lmtMs: number | null
  eotMin: number
  /** Whole days added to keep the sundial within twelve hours of the clock. */
  dayShift: number
  /** Seconds of summer time taken off the clock. */
  saving: number
}

/**
 * The true solar time of a birth, or standard time where the longitude is unknown. On the clock basis it is the
 * entered time (`wall`, face ms) less summer time, and also less what war-time clocks stood ahead all year.
 */
export function solarTime(wall: number, year: number, birth: BirthInstant, place: Place, onClock: boolean): SolarTime {
  const eotMin = equationOfTime(birth.utcMs)
  let lmtMs: number | null = null
  let tstMs = wall - birth.saving * 1000
  let dayShift = 0
  if (place.lng !== null) {
    const mean = birth.utcMs + place.lng * 240_000
    const sundial = mean + eotMin * 60_000
    dayShift = 0 - Math.ceil((sundial - wall - DAY_MS / 2) / DAY_MS)
    lmtMs = mean + dayShift * DAY_MS
    tstMs = sundial + dayShift * DAY_MS
  }
  if (!onClock) return { tstMs, lmtMs, eotMin, dayShift, saving: birth.saving }

  const standard = birth.mode === 'auto' ? warStandard(birth.tzid, year) : null
  const saving = standard === null ? birth.saving : Math.max(birth.saving, birth.offset - standard)
  return { tstMs: wall - saving * 1000, lmtMs, eotMin, dayShift: 0, saving }
}

const rad = Math.PI / 180

/**
 * Terrestrial minus universal time in seconds, for a decimal year: the fits of Espenak and Meeus from 1900 on, the
 * long-term parabola alone before.
 */
export function deltaT(year: number): number {
  const parabola = -20 + 32 * ((year - 1820) / 100) ** 2
  if (year < 1900) return parabola
  if (year < 1920) return series(year - 1900, -2.79, 1.494119, -0.0598939, 0.0061966, -0.000197)
  if (year < 1941) return series(year - 1920, 21.2, 0.84493, -0.0761, 0.0020936)
  if (year < 1961) return series(year - 1950, 29.07, 0.407, -1 / 233, 1 / 2547)
  if (year < 1986) return series(year - 1975, 45.45, 1.067, -1 / 260, -1 / 718)
  if (year < 2005) return series(year - 2000, 63.86, 0.3345, -0.060374, 0.0017275, 0.000651814, 0.00002373599)
  if (year < 2050) return series(year - 2000, 62.92, 0.32217, 0.005589)
  return year < 2150 ? parabola - 0.5628 * (2150 - year) : parabola
}

/** c0 + c1 t + c2 t² + … */
function series(t: number, ...factors: number[]): number {
  return factors.reduceRight((sum, factor) => sum * t + factor, 0)
}

/**
 * The equation of time in minutes at an instant (ms since 1970 UTC): apparent minus mean solar time, positive when the
 * sundial is ahead. After Meeus, Astronomical Algorithms, chapters 22, 25 and 28. Angles are in degrees.
 */
export function equationOfTime(ms: number): number {
  const days = ms / 86_400_000 - 10_957.5 // since 2000-01-01 12:00
  const t = (days + deltaT(2000 + days / 365.25) / 86_400) / 36_525
  const meanLongitude = series(t, 280.46646, 36000.76983, 0.0003032)
  const anomaly = series(t, 357.52911, 35999.05029, -0.0001537) * rad
  const centre =
    series(t, 1.914602, -0.004817, -0.000014) * Math.sin(anomaly) +
    series(t, 0.019993, -0.000101) * Math.sin(2 * anomaly) +
    0.000289 * Math.sin(3 * anomaly)
  const longitude = (meanLongitude + centre - 0.00569 - 0.00478 * Math.sin((125.04 - 1934.136 * t) * rad)) * rad

  const sun2 = 2 * (280.4665 + 36000.7698 * t) * rad
  const moon2 = 2 * (218.3165 + 481267.8813 * t) * rad
  const node = (125.04452 - 1934.136261 * t) * rad
  const nutation =
    (-17.2 * Math.sin(node) - 1.32 * Math.sin(sun2) - 0.23 * Math.sin(moon2) + 0.21 * Math.sin(2 * node)) / 3600
  const wobble =
    (9.2 * Math.cos(node) + 0.57 * Math.cos(sun2) + 0.1 * Math.cos(moon2) - 0.09 * Math.cos(2 * node)) / 3600
  const obliquity = (23 + 26 / 60 + series(t, 21.448, -46.815, -0.00059, 0.001813) / 3600 + wobble) * rad
  const ascension = Math.atan2(Math.cos(obliquity) * Math.sin(longitude), Math.cos(longitude)) / rad

  const mean = series(t / 10, 280.4664567, 360007.6982779, 0.03032028, 1 / 49_931, -1 / 15_300, -1 / 2_000_000)
  const angle = (mean - 0.0057183 - ascension + nutation * Math.cos(obliquity)) % 360
  const turn = angle < 0 ? angle + 360 : angle
  return 4 * (turn > 180 ? turn - 360 : turn)
}
