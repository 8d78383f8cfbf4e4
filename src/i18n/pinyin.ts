/** Chinese text in Latin letters, without tones: for searching and sorting. */
import { loadOnce } from '../base/load_once.ts'

/** One reading for each common character of both scripts; ü is written v. Empty until `loadPinyin` is done. */
export let PYMAP: ReadonlyMap<string, string> = new Map()

export const loadPinyin = loadOnce(async () => {
  const { PINYIN_TEXT } = await import('./pinyin.data.ts')
  const map = new Map<string, string>()
  for (const group of PINYIN_TEXT.match(/[a-z]+[^a-z]+/g)!) {
    const reading = /^[a-z]+/.exec(group)![0]
    for (const char of group.slice(reading.length)) map.set(char, reading)
  }
  PYMAP = map
})

function letters(text: string, of: (reading: string) => string): string {
  let result = ''
  for (const char of text.split('')) {
    const reading = PYMAP.get(char)
    if (reading) result += of(reading)
    else if (/[A-Za-z0-9]/.test(char)) result += char.toLowerCase()
  }
  return result
}

/** The full pinyin in small letters, run together: 张三 gives zhangsan. Of other signs only letters and digits stay. */
export function pyOf(text: string): string {
  return letters(text, reading => reading)
}

/** The initials of the pinyin: 张三 gives zs. */
export function pyIni(text: string): string {
  return letters(text, reading => reading.charAt(0))
}
