/** What a part of a text may hold of somebody's birth. */
import type { Time } from './time_forms.ts'

export type Way = [y: number, m: number, d: number]

export type PartHeld =
  | {
      kind: 'date'
      /** The likeliest first. */
      ways: Way[]
      leap: boolean
      /** 一九九〇年五月六日 is written of days in either calendar, and so is whatever stands on a temple's lamp. */
      isOpen?: boolean
      /** The last day of the lunar year. */
      isEve?: true
      /** The calendar of the feast by which it is called. */
      feastIn?: 'lunar' | 'solar'
    }
  | { kind: 'day'; m: number; d: number; leap: boolean; isEve?: true }
  | { kind: 'year'; years: number[] }
  | { kind: 'month'; m: number }
  | { kind: 'dayOfMonth'; d: number }
  | { kind: 'time' /** The likeliest first. */; times: Time[] }
export type Part = PartHeld & { from: number; to: number }
