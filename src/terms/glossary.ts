/**
 * The glossary: every term that the app shows, with a short explanation. The texts stand in `texts/`, a term a line with
 * its Chinese and English side by side. Loaded when somebody asks for a term.
 */
import almanac from './texts/almanac.txt?raw'
import characters from './texts/characters.txt?raw'
import knowledge from './texts/knowledge.txt?raw'
import starTexts from './texts/stars.txt?raw'

export interface GlossaryEntry {
  /** Category and description. */
  c: string
  d: string
  /** What a character of a pillar stands for: 阳水. */
  is?: string
  /** The same in English, with the term's English name. */
  en: { c: string; name: string; d: string }
}

export interface StarGlossaryEntry {
  d: string
  e: string
}

/** What English texts call the sources that Chinese ones end with. */
const SOURCES: [RegExp, string][] = [
  [/^.*——/, ''],
  [/；所主事项为通书通说/, '; what it stands for, from common almanacs'],
  [/并通书通说/, ' and common almanacs'],
  [/通书通说/, 'common almanacs'],
  [/》《/, ' and '],
  [/《?协纪辨方书》?/, 'Xieji Bianfang Shu'],
  [/《?钦定星历考原》?/, 'Xingli Kaoyuan'],
]

const sourceOf = (text: string) => SOURCES.reduce((source, [zh, en]) => source.replace(zh, en), text)

/**
 * Headings are `# category | English`, terms `term | English name | text | English text`, another way to write a term
 * `this = that`. A character of a pillar has what it stands for before its English name.
 */
function entries(text: string): Map<string, GlossaryEntry> {
  const table = new Map<string, GlossaryEntry>()
  let heading: string[] = []
  for (const line of text.split('\n').filter(Boolean)) {
    const fields = line.split(' | ')
    const is = fields.length > 4 ? fields.splice(1, 1)[0] : undefined
    const [term = '', name = '', d = '', en = ''] = fields
    const [other = '', known] = line.split(' = ')
    if (line.startsWith('# ')) heading = line.slice(2).split(' | ')
    else if (known) table.set(other, table.get(known)!)
    else {
      const source = d.includes('——') ? ` (${sourceOf(d)})` : ''
      table.set(term, { c: heading[0]!, d, is, en: { c: heading[1]!, name, d: en + source } })
    }
  }
  return table
}

/** Terms of the almanac. */
const HL_KB = entries(almanac)

/**
 * The symbolic stars by the names of their rules. The almanac has gods of the same name with texts of their own. Those
 * without a text here have that of the glossary.
 */
export const SS_KB = new Map<string, StarGlossaryEntry>()

/** All terms. Where several tables explain one, that of charts goes before the almanac's and the stars'. */
export const KB = entries(`${knowledge}\n${characters}`)

for (const [term, entry] of HL_KB) if (!KB.has(term)) KB.set(term, entry)
for (const line of starTexts.trim().split('\n')) {
  const [star = '', own = '', e = ''] = line.split('|').map(part => part.trim())
  // 文昌贵人 and 国印贵人 stand there without their last word
  const d = own || (KB.get(star) ?? KB.get(star.replace('贵人', '')))!.d
  SS_KB.set(star, { d, e })
  if (!KB.has(star)) KB.set(star, { c: '神煞', d, en: { c: 'Stars', name: '', d: e } })
}
