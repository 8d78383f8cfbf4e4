/** How wide a text will be on paper, and what of it has room. Asked before there is any markup. */
import { ppNameTidy } from '../base/text.ts'

const QWDOC_SERIF = '"Songti SC", STSong, "Noto Serif CJK SC", "Noto Serif SC", "Source Han Serif SC", serif'
/** What stands in for the app's own face of plain words. */
export const QWDOC_SANS = '"PingFang SC", "Hiragino Sans GB", "Noto Sans CJK SC", "Microsoft YaHei", sans-serif'

let context: CanvasRenderingContext2D | null = null

function measured(text: string, font: string): number {
  try {
    context ??= document.createElement('canvas').getContext('2d')
    if (!context) return 0
    context.font = font
    return context.measureText(text).width
  } catch {
    return 0
  }
}

/** The width of a character in parts of its size, where nothing can be measured. */
function estimated(char: string): number {
  if (char >= '\u2e80') return 1
  if (/[A-Z0-9@%]/.test(char)) return 0.72
  return /\s/.test(char) ? 0.3 : 0.6
}

/** The width of a text in px, with a little to spare. */
export function qwdMeasure(text: unknown, px: number, weight = 400, sans = false): number {
  const shown = String(text ?? '')
  const width =
    measured(shown, `${weight} ${px}px ${sans ? QWDOC_SANS : QWDOC_SERIF}`) ||
    Array.from(shown).reduce((sum, char) => sum + px * estimated(char), 0)
  return width * 1.04
}

/** A name in the largest size that fits; one that is too long for the smallest size is cut. */
export function qwdFit(text: unknown, room: number, largest: number, smallest: number): { t: string; px: number } {
  const whole = ppNameTidy(text)
  const fits = (shown: string, size: number) => qwdMeasure(shown, size, 600) <= room
  let px = largest
  while (px > smallest && !fits(whole, px)) px--
  if (fits(whole, px)) return { t: whole, px }
  const chars = Array.from(whole)
  while (chars.length > 1 && !fits(`${chars.join('')}…`, px)) chars.pop()
  return { t: `${chars.join('').trimEnd()}…`, px }
}
