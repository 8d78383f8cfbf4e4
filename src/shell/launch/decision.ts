/** Whether the app opens with its launch screen, and in which form: functions of what is stored on the device. */
import { asRecord } from '../../base/storage.ts'
import { two } from '../../base/text.ts'

export interface LaunchRecord {
  /** A letter from a to f. */
  style: string
  /** The longest that it stays, in ms. */
  ms: number
  /** Whether a tap ends it. */
  skip: boolean
  freq: 'every' | 'daily' | 'first'
  ver: number
  /** The address asks for it: it is looked at, and stays for its whole time. */
  pv: boolean
  /** A language that the address asks for, or ''. */
  lang: string
  t0: number
}

export interface LaunchContext {
  /** Inside the native shell. */
  nat: boolean
  /** The user wants no movement. */
  still: boolean
  /** It was shown since the app was opened; the day and the highest version shown before. */
  shown: boolean
  day: string | null
  seen: string | null
  /** The address's parameters. */
  q: string
}

/** The local date, as it is stored. */
export function qwBrandDay(now = Date.now()): string {
  const day = new Date(now)
  return `${day.getFullYear()}-${two(day.getMonth() + 1)}-${two(day.getDate())}`
}

const LONGEST = 3000
const USUAL = 1200

function display(ms: unknown): number {
  const asked = typeof ms === 'number' && !Number.isNaN(ms) ? Math.min(Math.max(Math.round(ms), 0), LONGEST) : USUAL
  // what was usual once
  return asked === 1600 ? USUAL : asked
}

/** The launch screen to show, or null. `auth` is the sign-in section of the site's configuration, unchecked. */
export function qwBrandWant(auth: unknown, now: number, context: LaunchContext): LaunchRecord | null {
  const { brand, brandStyle, brandMs, brandFreq, brandSkip, brandVer } = asRecord(auth)
  const { nat, still, shown, day, seen, q } = context
  const letter = (text: unknown) => /^[a-f]$/.test(String(text)) && String(text)
  const wanted = (name: string) => new RegExp(`[?&]${name}=(\\w+)`).exec(q)?.[1]
  const pv = wanted('brand') === '1'
  const ms = display(brandMs)
  const record: LaunchRecord = {
    style: (pv && letter(wanted('bstyle'))) || letter(brandStyle) || 'a',
    ms: pv ? ms || USUAL : ms,
    skip: brandSkip !== false,
    freq: brandFreq === 'daily' || brandFreq === 'first' ? brandFreq : 'every',
    ver: Math.max(Number(brandVer) || 1, 1),
    pv,
    lang: (pv && /^(zh|tw|en)$/.exec(wanted('blang') ?? '')?.[0]) || '',
    t0: now,
  }
  if (pv) return record
  if (!nat || still || brand === false || !ms || shown || /[?&]jq=/.test(q)) return null
  if (record.freq === 'daily' && day === qwBrandDay(now)) return null
  return record.freq === 'first' && Number(seen) >= record.ver ? null : record
}
