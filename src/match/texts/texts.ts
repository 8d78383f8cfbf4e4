/**
 * The texts of matching. They stand in the `.txt` files beside this one, an entry a line: its key, the Chinese, the English.
 * A line with # begins a group; old verses have no English. {word} is filled in; the same word may stand in a text twice.
 */
import notes from './notes.txt?raw'
import rules from './rules.txt?raw'
import scenes from './scenes.txt?raw'
import stars from './stars.txt?raw'
import stems from './stems.txt?raw'
import tenGods from './ten_gods.txt?raw'

type Text = readonly [zh: string, en: string]
export type Values = Readonly<Record<string, string | number | null | undefined>>

/** Puts values into a text. A word without one stays as it stands; what is put in is not looked through again. */
export function fill(text: string, values: Values = {}): string {
  return text.replace(/\{(\w+)\}/g, (whole, word: string) => String(values[word] ?? whole))
}

function read(...files: string[]): Map<string, Text> {
  const texts = new Map<string, Text>()
  for (const file of files) {
    let group = ''
    for (const line of file.split('\n')) {
      if (line.startsWith('# ')) group = line.slice(2).trim()
      const [key, zh, en = ''] = line.split(' | ')
      if (key && zh) texts.set(`${group} ${key}`, [zh, en])
    }
  }
  return texts
}

const TEXTS = read(scenes, rules, notes, tenGods, stars, stems)

/** A text by its group and key, in Chinese or English. */
export function text(name: string, en: boolean, values?: Values): string {
  return fill(TEXTS.get(name)?.[en ? 1 : 0] ?? '', values)
}

/** All texts of a group, in their order. */
export function groupOf(group: string, en: boolean): string[] {
  return Array.from(TEXTS.keys())
    .filter(name => name.startsWith(`${group} `))
    .map(name => text(name, en))
}

/** Every text with its name, for whoever checks them. */
export const allTexts = (): readonly (readonly [name: string, text: Text])[] => Array.from(TEXTS)
