/**
 * The lines and terms that take turns on people's home screens, as they stand in `texts/`.
 *
 * `readings.txt`: `# title | author | era | English source line`, below it the lines, each as
 * `chapter | line | meaning | tags | line in English | meaning in English`.
 * `terms.txt`: `# category | tag`, below it `term | reading | in a sentence | in full` and the last three in English,
 * with the English name before them.
 */
import { qwHash } from '../../src/base/hash.ts'
import type { ContentItem, ContentKind } from '../../src/cloud/wire.ts'
import readings from './texts/readings.txt?raw'
import terms from './texts/terms.txt?raw'

type Words = Omit<ContentItem, 'id'>

/** Every line below a heading, with its fields and those of the heading. */
function lines(text: string, item: (heading: string[], fields: string[]) => Words): Words[] {
  let heading: string[] = []
  const found: Words[] = []
  for (const line of text.split('\n')) {
    const fields = line.split(' | ').map(field => field.trim())
    if (line.startsWith('# ')) heading = [fields[0]!.slice(2), ...fields.slice(1)]
    else if (line.trim()) found.push(item(heading, fields))
  }
  return found
}

/** An id holds as long as the words stay the same. The order looks like chance, so that works and subjects mix. */
function inTurn(mark: string, list: readonly Words[]): readonly ContentItem[] {
  const said = ({ text, term }: Words) => text ?? term
  return [...list]
    .sort((a, b) => qwHash(`turn ${said(a)}`) - qwHash(`turn ${said(b)}`))
    .map(item => ({ id: `${mark}-${qwHash(said(item)).toString(36)}`, ...item }))
}

export const CONTENT: Readonly<Record<ContentKind, readonly ContentItem[]>> = {
  read: inTurn(
    'r',
    lines(readings, ([source, author, era, source_en], [chapter, text, gloss, tags, text_en, gloss_en]) => ({
      text,
      text_en,
      gloss,
      gloss_en,
      source,
      source_en,
      chapter,
      era,
      author,
      tags: tags?.split(',') ?? [],
    })),
  ),
  word: inTurn(
    'w',
    lines(terms, ([category, tag = ''], [term, pinyin, brief, detail, term_en, brief_en, detail_en]) => ({
      term,
      term_en,
      pinyin,
      category,
      brief,
      brief_en,
      detail,
      detail_en,
      tags: [tag],
    })),
  ),
}
