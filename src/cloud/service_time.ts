import { asText } from '../base/storage.ts'

/**
 * A time as the service writes it, in ms since 1970; NaN for what is none. A blank stands between date and time, which
 * old engines do not read.
 */
export function serviceTime(text: unknown): number {
  return Date.parse(asText(text).trim().replace(' ', 'T'))
}
