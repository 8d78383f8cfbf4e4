/** Cells that hold a single word: gender, calendar, yes and no. */
import { LUNAR, SOLAR, textOf } from './texts.ts'

export type Calendar = 'lunar' | 'ganzhi' | 'solar' | ''

export function parseGender(value: unknown): 0 | 1 | undefined {
  const text = textOf(value).trim().toLowerCase()
  // a form on which nothing was chosen
  if (/^[男女][\s/|、]{1,3}[男女]$/.test(text)) return undefined
  // 男（名字像女的）
  const [said = text] = /^[男女]/.exec(text) ?? []
  if (/女|坤|female|woman|^[fw02]$/.test(said)) return 0
  return /男|乾|male|^(?:man|[m1])$/.test(said) ? 1 : undefined
}

export function parseCal(value: unknown): Calendar {
  const text = textOf(value).trim().toLowerCase()
  if (LUNAR.test(text) || /^(?:[农阴旧老夏]|l|lun\.?|chinese)$/.test(text)) return 'lunar'
  if (/干支|四柱|八字|ganzhi|pillar|bazi/.test(text)) return 'ganzhi'
  return SOLAR.test(text) || /^(?:[公阳新西国]|s|sol\.?|g|greg\.?|western)$/.test(text) ? 'solar' : ''
}

/** Whether a cell says yes. */
export function parseFlag(value: unknown): boolean {
  if (!value) return false
  const text = textOf(value).trim().toLowerCase()
  return /^(?:[是有★☆✓√✔yt1x]|yes|true|on|leap|star|starred|闰.*)$/.test(text)
}

/** The days of a Gregorian month. */
export function monthLength(y: number, m: number): number {
  return new Date(Date.UTC(y, m, 0)).getUTCDate()
}
