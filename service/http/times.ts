export const SECOND = 1000
export const MINUTE = 60 * SECOND
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR

/** A time as the app reads it: "2025-01-31 08:00:00.000Z", '' for none. */
export function timeText(time: number | null): string {
  return time ? new Date(time).toISOString().replace('T', ' ') : ''
}
