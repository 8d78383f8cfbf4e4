/** Numbers in Chinese and in ASCII digits, as they stand in dates and times. */
import { textOf } from './texts.ts'

const DIGITS = '〇一二三四五六七八九'

function digit(char: string): number {
  if (char === '零' || char === '○') return 0
  return char === '两' ? 2 : DIGITS.indexOf(char)
}

/** A number up to 99 in Chinese or ASCII digits; not-a-number for anything else. */
export function cnNum(value: unknown): number {
  const text = textOf(value)
    .trim()
    .replace(/^半$/, '十五')
    .replace(/^初/, '')
    .replace(/^廿/, '二十')
    .replace(/^卅/, '三十')
    .replace('十十', '十')
  if (/^\d+$/.test(text)) return Number(text)
  const [, tens, units] = /^([一二两三四五六七八九]?)十([一二两三四五六七八九]?)$/.exec(text) ?? []
  if (tens !== undefined) return (tens ? digit(tens) : 1) * 10 + (units ? digit(units) : 0)
  return /^[零○〇一二两三四五六七八九]$/.test(text) ? digit(text) : Number.NaN
}

/** A number written digit by digit: 一九八八, 八八; not-a-number for anything else. */
export function cnDigits(text: string): number {
  if (/^\d+$/.test(text)) return Number(text)
  if (!/^[〇零○一二三四五六七八九]+$/.test(text)) return Number.NaN
  return Number(text.replace(/./g, char => String(digit(char))))
}

/** A month by its name, or by its number. */
export function cnMonth(text: string): number {
  return { 正: 1, 端: 1, 冬: 11, 腊: 12 }[text] ?? cnNum(text)
}
