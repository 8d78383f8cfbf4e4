/** Phone numbers as people type them, brought into international form: "+", calling code, number. */
import { PHONE_REGIONS } from './phone_regions.data.ts'

export interface PhoneRegion {
  /** Two capitals; "ZZ" for every region that the list lacks. */
  iso: string
  /** The calling code without "+"; empty for "ZZ". */
  cc: string
  zh: string
  en: string
  /** The numbers that phones have there; none for "ZZ". */
  rule: RegExp | null
  /** An example number. */
  ex: string
  /** Inside the country a 0 is dialled before the number. */
  trunk: boolean
}

interface PhoneNumber {
  ok: true
  e164: string
  iso: string
  cc: string
  /** The number without calling code and without the 0 before it. */
  nsn: string
}

export type PhoneResult = PhoneNumber | { ok: false; code: 'empty' | 'invalid' | 'cc_unknown' }

const REGIONS: readonly PhoneRegion[] = [
  ...PHONE_REGIONS.trim()
    .split('\n')
    .map((line): PhoneRegion => {
      const [, iso, cc, zh, en, rule, ex, trunk] = /^(\w+) (\d+) ([^|]+)\|(.+?) (\S+) (\d+)( 0)?$/.exec(line)!
      const number = new RegExp(`^(?:${rule})$`)
      return { iso: iso!, cc: cc!, zh: zh!, en: en!, rule: number, ex: ex!, trunk: !!trunk }
    }),
  {
    iso: 'ZZ',
    cc: '',
    zh: '其他（手动输入区号）',
    en: 'Other (enter country code)',
    rule: null,
    ex: '+00 0000 0000',
    trunk: false,
  },
]

const BY_ISO = new Map(REGIONS.map(region => [region.iso, region]))
const CODES = new Set(REGIONS.map(({ cc }) => cc).filter(Boolean))

const INVALID: PhoneResult = { ok: false, code: 'invalid' }

/** Without blanks, dashes, dots, slashes and brackets, and with ASCII digits. */
function clean(value: unknown): string {
  return String(value ?? '')
    .replace(/[０-９＋]/g, sign => String.fromCharCode(sign.charCodeAt(0) - 0xfee0))
    .replace(/[\s\-‐-―./()（）[\]]/g, '')
}

function region(iso: unknown): PhoneRegion | null {
  return BY_ISO.get(String(iso ?? '').toUpperCase()) ?? null
}

const found = ({ iso, cc }: PhoneRegion, nsn: string): PhoneNumber => ({ ok: true, e164: `+${cc}${nsn}`, iso, cc, nsn })

/** The region with this calling code that has such a number: the preferred one, else the first in the list. */
function byCode(cc: string, rest: string, preferred?: string): PhoneNumber | null {
  let first: PhoneNumber | null = null
  for (const entry of REGIONS) {
    if (entry.cc !== cc) continue
    const nsn = entry.trunk ? rest.replace(/^0/, '') : rest
    if (!entry.rule?.test(nsn)) continue
    if (entry.iso === preferred) return found(entry, nsn)
    first ??= found(entry, nsn)
  }
  return first
}

/** Reads what stands behind the "+". */
function international(digits: string, preferred?: string): PhoneResult {
  if (!/^[1-9]\d{6,14}$/.test(digits)) return INVALID
  const cc = [3, 2, 1].map(length => digits.slice(0, length)).find(code => CODES.has(code))
  if (cc) return byCode(cc, digits.slice(cc.length), preferred) ?? INVALID
  return digits.length < 8 ? INVALID : { ok: true, e164: `+${digits}`, iso: 'ZZ', cc: '', nsn: digits }
}

/** A typed number, with the region that is chosen beside it. */
function normalize(value: unknown, iso?: string): PhoneResult {
  const number = clean(value).replace(/^00/, '+')
  if (!number) return { ok: false, code: 'empty' }
  if (/^\+\d*$/.test(number)) return international(number.slice(1), iso)
  if (!/^\d+$/.test(number)) return INVALID
  const chosen = region(iso)
  if (!chosen?.rule) return { ok: false, code: 'cc_unknown' }
  const nsn = chosen.trunk ? number.replace(/^0/, '') : number
  if (chosen.rule.test(nsn)) return found(chosen, nsn)
  return (nsn.startsWith(chosen.cc) && byCode(chosen.cc, nsn.slice(chosen.cc.length), iso)) || INVALID
}

/** A stored number that says nothing of its region. */
function legacy(value: unknown): PhoneResult {
  const number = clean(value)
  if (!number || /^(\+|00)/.test(number)) return normalize(number)
  const mainland = normalize(number, 'CN')
  if (mainland.ok || !/^\d+$/.test(number)) return mainland
  const abroad = international(number.replace(/^0+/, ''))
  return abroad.ok && abroad.iso !== 'ZZ' ? abroad : INVALID
}

/** Region and number of an international one; null for any other text. */
function split(e164: unknown): { iso: string; cc: string; nsn: string } | null {
  const digits = /^\+(\d{7,15})$/.exec(String(e164 ?? ''))?.[1]
  const number = digits ? international(digits) : INVALID
  return number.ok ? { iso: number.iso, cc: number.cc, nsn: number.nsn } : null
}

/** "中国大陆 +86" */
function label(entry: PhoneRegion | null | undefined, lang?: string): string {
  if (!entry) return ''
  return (lang === 'en' ? entry.en : entry.zh) + (entry.cc && ` +${entry.cc}`)
}

export const QWPhone = { REGIONS, clean, region, normalize, legacy, split, label }
