/**
 * The texts of matching. They stand in the `.txt` files beside this one, an entry a line: its key, the Chinese, the English.
 * A line with # begins a group; old verses have no English. {word} is filled in; the same word may stand in a text twice.
 * Where a key has several texts, each says behind it which characters it is for, or is numbered.
 */
import { pillarIndex } from '../../calendar/ganzhi.ts'
import meeting from './meeting.txt?raw'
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
      const [keys = '', zh, en = ''] = line.split(' | ')
      if (!zh) continue
      const [key, ...of] = keys.split(' ')
      for (const one of of.length ? of : ['']) texts.set(`${group} ${key} ${one}`.trim(), [zh, en])
    }
  }
  return texts
}

const TEXTS = read(meeting, scenes, rules, notes, tenGods, stars, stems)

/** A text by its group and key, in Chinese or English. */
export function text(name: string, en: boolean, values?: Values): string {
  return fill(TEXTS.get(name)?.[en ? 1 : 0] ?? '', values)
}

/**
 * One of the numbered texts of a key, by the pillars that it is said of: so other people read other scenes. The tens of the
 * sixty pillars decide, for stems and branches alone have brought the text here already. Who says `turn` by `turn` something
 * of the same pillars gets another text each time.
 */
export function textFor(name: string, en: boolean, pillars: readonly string[], turn = 0): string {
  let count = 1
  while (TEXTS.has(`${name} ${count + 1}`)) count++
  const tens = pillars.reduce((sum, pillar) => sum + Math.floor(pillarIndex(pillar) / 10), turn)
  return text(`${name} ${(tens % count) + 1}`, en)
}

/** All texts of a group, in their order. */
export function groupOf(group: string, en: boolean): string[] {
  return Array.from(TEXTS.keys())
    .filter(name => name.startsWith(`${group} `))
    .map(name => text(name, en))
}

/** Every text with its name, for whoever checks them. */
export const allTexts = (): readonly (readonly [name: string, text: Text])[] => Array.from(TEXTS)
