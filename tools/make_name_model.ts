/**
 * Teaches the import which words are names: `node tools/run.mjs tools/make_name_model.ts` learns from the texts of
 * `tools/births/lessons.tsv` and writes `src/archive/import/name_reader.data.ts`. With a number from 1 to 8
 * that part of the texts is left out of the lessons, and the tool only tells how well it finds the names in them.
 */
import { writeFileSync } from 'node:fs'
import { chancesOf, FORM, tokensWithKeys, type Weights } from '../src/archive/import/name_reader.ts'
import { making } from './made_texts.ts'
import { dice, type Example, examplesOf, varying } from './name_texts.ts'

/** Variants of each text with names, of those with Latin ones, and of those without any. */
const VARIANTS = { named: 5, latin: 15, nameless: 2 }
/** So many texts are made of words. */
const MADE = 50_000
/** Keys that are seen less often say nothing; of the others the best are kept. */
const SEEN = 3
const KEPT = 22_000
/** How far a weight moves at first, and how strongly it is drawn back to nothing. */
const RATE = 0.2
const PULL = 1e-4

interface Lesson {
  keys: number[][]
  /** Where names begin, and where they go on. */
  begins: boolean[]
  goesOn: boolean[]
}

function lessonOf({ text, names }: Example): Lesson {
  const { tokens, keys } = tokensWithKeys(text)
  return {
    keys,
    begins: tokens.map(({ from }) => names.some(name => name.from === from)),
    goesOn: tokens.map(({ from }) => names.some(name => name.from < from && name.to > from)),
  }
}

function learn(examples: readonly Example[]): Weights {
  const throws = dice(7)
  const vary = varying(examples, throws)
  const lessons = examples.flatMap(example => {
    const isLatin = example.names.some(({ from }) => /[a-z]/i.test(example.text.charAt(from)))
    const variants = VARIANTS[isLatin ? 'latin' : example.names.length ? 'named' : 'nameless']
    return [example, ...Array.from({ length: variants }, () => vary(example))].map(lessonOf)
  })
  const make = making(throws)
  for (let i = 0; i < MADE; i++) lessons.push(lessonOf(make()))
  const count = new Map<number, number>()
  for (const { keys } of lessons) {
    for (const key of keys.flat()) count.set(key, (count.get(key) ?? 0) + 1)
  }
  const all = Array.from(count.keys()).filter(key => count.get(key)! >= SEEN)
  const first = taught(lessons, weightsOf(all), throws, 7)
  // what decides most often stays, and learns to do without the others
  const worth = (key: number) => {
    const place = first.places.get(key)!
    return (Math.abs(first.begins[place]!) + Math.abs(first.goesOn[place]!)) * Math.sqrt(count.get(key)!)
  }
  const best = all.sort((a, b) => worth(b) - worth(a)).slice(0, KEPT)
  return taught(lessons, weightsOf(best, first), throws, 3)
}

function weightsOf(keys: readonly number[], from?: Weights): Weights {
  const weights = (of: 'begins' | 'goesOn') =>
    Float32Array.from(keys, key => (from ? from[of][from.places.get(key)!]! : 0))
  return { places: new Map(keys.map((key, i) => [key, i])), begins: weights('begins'), goesOn: weights('goesOn') }
}

/** Moves the weights so that what stands in the texts becomes likelier; those that have moved much move less. */
function taught(lessons: readonly Lesson[], weights: Weights, throws: () => number, rounds: number): Weights {
  const moved = { begins: new Float32Array(weights.places.size), goesOn: new Float32Array(weights.places.size) }
  const order = [...lessons]
  // the mean of many moments is steadier than the last one
  const means = { begins: new Float32Array(weights.places.size), goesOn: new Float32Array(weights.places.size) }
  let moments = 0
  const remember = () => {
    moments++
    for (const of of ['begins', 'goesOn'] as const)
      weights[of].forEach((weight, i) => {
        means[of][i]! += (weight - means[of][i]!) / moments
      })
  }
  for (let round = 0; round < rounds; round++) {
    for (let i = order.length - 1; i > 0; i--) {
      const j = Math.floor(throws() * (i + 1))
      ;[order[i], order[j]] = [order[j]!, order[i]!]
    }
    for (const [at, lesson] of order.entries()) {
      if (round >= rounds / 2 && at % 2000 === 0) remember()
      const chances = chancesOf(lesson.keys, weights)
      lesson.keys.forEach((keys, i) => {
        for (const of of ['begins', 'goesOn'] as const) {
          const by = (lesson[of][i] ? 1 : 0) - chances[of][i]!
          if (Math.abs(by) < 1e-4) continue
          for (const key of keys) {
            const place = weights.places.get(key)
            if (place === undefined) continue
            const change = by - PULL * weights[of][place]!
            moved[of][place]! += change * change + 1e-8
            weights[of][place]! += (RATE * change) / Math.sqrt(moved[of][place]!)
          }
        }
      })
    }
  }
  return { ...weights, ...means }
}

/** The weights as `name_reader.ts` reads them. */
function packed({ places, begins, goesOn }: Weights): string {
  const { sign, signs, step } = FORM
  const digit = (value: number) => String.fromCharCode(sign + Math.max(0, Math.min(signs - 1, value)))
  const weight = (value: number) => digit(Math.round(value / step) + signs / 2)
  const keys = Array.from(places.keys()).sort((a, b) => a - b)
  return keys
    .map((key, i) => {
      const [by, most] = [key - (keys[i - 1] ?? 0), signs - 1]
      const place = places.get(key)!
      const way = digit(most).repeat(Math.floor(by / most)) + digit(by % most)
      return way + weight(begins[place]!) + weight(goesOn[place]!)
    })
    .join('')
}

/** How many of the names in texts are found, and how much is taken for one that is none. */
function scoreOf(groups: readonly Example[][], weights: Weights): string {
  let [names, found, others] = [0, 0, 0]
  for (const whole of groups.flatMap(([first]) => first ?? [])) {
    const { begins, goesOn } = lessonOf(whole)
    const chances = chancesOf(lessonOf(whole).keys, weights)
    const isRight = (i: number) => chances.goesOn[i]! > 0.5 === goesOn[i]
    chances.begins.forEach((chance, i) => {
      let end = i + 1
      while (goesOn[end] || (chances.goesOn[end] ?? 0) > 0.5) end++
      const isWhole = Array.from({ length: end - i - 1 }, (_, by) => i + 1 + by).every(isRight)
      if (begins[i]) names++
      if (chance > 0.5 && begins[i] && isWhole) found++
      else if (chance > 0.5) others++
    })
  }
  return `${found} of ${names} names found, ${others} words taken for one`
}

const texts = examplesOf('tools/births/lessons.tsv')
const part = Number(process.argv[2] ?? 0)
if (part) {
  const [from, to] = [part - 1, part].map(end => Math.round((texts.length * end) / 8))
  const weights = learn([...texts.slice(0, from), ...texts.slice(to)].flat())
  console.log(scoreOf(texts.slice(from, to), weights))
} else {
  const weights = packed(learn(texts.flat()))
  writeFileSync(
    'src/archive/import/name_reader.data.ts',
    `/** What the reader of names has learned. Made by tools/make_name_model.ts. */\nexport const WEIGHTS =\n  ${JSON.stringify(weights)}\n`,
  )
  console.log(`${weights.length} characters`)
}
process.exit(0)
