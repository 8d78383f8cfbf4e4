/**
 * Prints the deep readings of random charts, for whoever writes their texts:
 *
 *     node tools/run.mjs tools/readings.ts          200 charts: the sentences that stand in more than a third of them
 *     node tools/run.mjs tools/readings.ts 5 text   5 whole readings; with `english` in English
 *
 * A third word starts the dice elsewhere. Sentences of the report itself, which stand in every reading, are left out.
 */
import { wordingFor } from '../service/readings/wording.ts'
import { ppTstOf, ppYunOf } from '../src/engine/birth_chart.ts'
import type { ChartInput } from '../src/engine/chart_input.ts'
import { type ReadingInput, readingInput } from '../src/reading/input.ts'
import { render } from '../src/reading/report/render.ts'

const [count = '200', what = 'often', seed = '1'] = process.argv.slice(2)
const lang = what === 'english' ? 'en' : 'zh'

/** The same dice for the same seed. */
let state = Number(seed) || 1
function dice(sides: number): number {
  state = (Math.imul(state, 1664525) + 1013904223) >>> 0
  return Math.floor((state / 2 ** 32) * sides)
}

function randomInput(i: number): ReadingInput {
  const gender = dice(2) as 0 | 1
  const birth: ChartInput = { cal: 'solar', y: 1940 + dice(85), m: 1 + dice(12), d: 1 + dice(28), h: dice(24), mi: 0 }
  const { core } = ppTstOf(birth)!
  return readingInput(
    { gz4: core.gz, gender, hu: dice(8) === 0, birthYear: birth.y!, luck: ppYunOf(core, gender)?.dayun ?? [] },
    { year: 2026, gan: '丙', zhi: '午' },
    { name: `案主 ${i + 1}`, showAnhe: false, famousMatch: null, lang },
  )
}

const pillarsOf = ({ gans, zhis }: ReadingInput) => gans.map((stem, i) => stem + zhis[i]).join('')

const textOf = (html: string) =>
  html
    .replace(/<(style|svg)[\s\S]*?<\/\1>/g, '')
    .replace(/<\/(p|h\d|div|section)>/g, '\n')
    .replace(/<[^>]+>/g, '')
    .replace(/&quot;/g, '"')
    .replace(/&#39;/g, "'")
    .replace(/\n\s*/g, '\n')

const inputs = Array.from({ length: Number(count) }, (_, i) => randomInput(i))
const written = inputs.map(input => textOf(String(render(input, wordingFor(pillarsOf(input), lang)).html)))

if (what !== 'often') {
  console.log(written.join('\n\n================\n'))
} else {
  const sentences = (text: string) => new Set(text.split(/(?<=[。；？])|\n/).filter(sentence => sentence.length > 4))
  const fixed = new Set(inputs.flatMap(input => [...sentences(textOf(String(render(input, null).html)))]))
  const seen = new Map<string, number>()
  for (const text of written) {
    for (const sentence of sentences(text)) if (!fixed.has(sentence)) seen.set(sentence, (seen.get(sentence) ?? 0) + 1)
  }
  const often = [...seen].filter(([, n]) => n * 3 > inputs.length).sort((a, b) => b[1] - a[1])
  for (const [sentence, n] of often) console.log(`${Math.round((n / inputs.length) * 100)} %  ${sentence}`)
  console.log(`${often.length} of ${seen.size} sentences stand in more than a third of ${inputs.length} readings`)
}
