/**
 * The trained reader of texts: a small recurrent network that goes over a text forwards and backwards and then answers,
 * for any place in it, what belongs to whoever is told of there. Nothing here knows what the answers mean.
 */

/** What each sign is to the network, row by row. */
interface Table {
  rows: number
  columns: number
  weights: Float32Array
}

/** A matrix, and what is added to its results. Four rows lie side by side, for they are multiplied together. */
interface Layer extends Table {
  bias: Float32Array
}
const SIDE_BY_SIDE = 4

/** One direction of a recurrent layer: what it makes of its input, and of what it remembers. */
interface Memory {
  input: Layer
  own: Layer
}

export interface Network {
  /** What each character, and each word, is to the network; then what kind of part it stands in, and its case. */
  chars: Table
  words: Table
  kinds: Table
  cases: Table
  memories: Memory[]
  asks: Layer
  keys: Layer
  hidden: Layer
  answers: Layer
}

/** A network with the characters that it knows, each by its number. */
export interface Trained {
  network: Network
  known: ReadonlyMap<string, number>
}

/** What the network is told of each character of a text. */
export interface Signs {
  chars: number[]
  kinds: number[]
  cases: number[]
  /** The word in which it stands, or the pairs that it forms with the characters beside it. */
  after: number[]
  before: number[]
}

/** A text as the network remembers it: so many numbers for each character. */
export interface Memorised {
  length: number
  width: number
  states: Float32Array
  keys: Float32Array
}

/** How many questions are put to all characters at once: what to attend to, and which begins or ends what is sought. */
export const QUESTIONS = 5

function multiply(
  { rows, columns, weights, bias }: Layer,
  from: Float32Array,
  at: number,
  to: Float32Array,
  into: number,
) {
  for (let row = 0, place = 0; row < rows; row += SIDE_BY_SIDE) {
    let [a, b, c, d] = [bias[row]!, bias[row + 1]!, bias[row + 2]!, bias[row + 3]!]
    for (let i = 0; i < columns; i++, place += SIDE_BY_SIDE) {
      const value = from[at + i]!
      a += weights[place]! * value
      b += weights[place + 1]! * value
      c += weights[place + 2]! * value
      d += weights[place + 3]! * value
    }
    to[into + row] = a
    to[into + row + 1] = b
    to[into + row + 2] = c
    to[into + row + 3] = d
  }
}

const sigmoid = (x: number) => 1 / (1 + Math.exp(-x))

/** So many characters are gone over in a moment, also on a slow phone. */
const MOMENT = 16

/** Goes over a text in one direction, and writes what it remembers at each character. */
function* remember(
  { input, own }: Memory,
  from: Float32Array,
  length: number,
  to: Float32Array,
  offset: number,
): Generator<void> {
  const { columns: size } = own
  const width = to.length / length
  const isBackward = offset > 0
  const [given, kept, state] = [new Float32Array(size * 3), new Float32Array(size * 3), new Float32Array(size)]
  for (let step = 0; step < length; step++) {
    if (step % MOMENT === 0) yield
    const at = isBackward ? length - 1 - step : step
    multiply(input, from, at * input.columns, given, 0)
    multiply(own, state, 0, kept, 0)
    for (let i = 0; i < size; i++) {
      const reset = sigmoid(given[i]! + kept[i]!)
      const keep = sigmoid(given[size + i]! + kept[size + i]!)
      const fresh = Math.tanh(given[size * 2 + i]! + reset * kept[size * 2 + i]!)
      state[i] = (1 - keep) * fresh + keep * state[i]!
    }
    to.set(state, at * width + offset)
  }
}

/** Reads a text, in steps. */
export function* memorise(network: Network, signs: Signs): Generator<void, Memorised> {
  const { chars, words, kinds, cases, memories, keys } = network
  const length = signs.chars.length
  const tables: [Table, number[]][] = [
    [chars, signs.chars],
    [kinds, signs.kinds],
    [cases, signs.cases],
    [words, signs.after],
    [words, signs.before],
  ]
  const size = tables.reduce((sum, [{ columns }]) => sum + columns, 0)
  let states = new Float32Array(length * size)
  for (let at = 0, into = 0; at < length; at++) {
    for (const [{ columns, weights }, numbers] of tables) {
      const row = numbers[at]! * columns
      states.set(weights.subarray(row, row + columns), into)
      into += columns
    }
  }
  const width = memories[0]!.own.columns * 2
  for (let i = 0; i < memories.length; i += 2) {
    const next = new Float32Array(length * width)
    yield* remember(memories[i]!, states, length, next, 0)
    yield* remember(memories[i + 1]!, states, length, next, width / 2)
    states = next
  }
  const result = new Float32Array(length * keys.rows)
  for (let at = 0; at < length; at++) multiply(keys, states, at * width, result, at * keys.rows)
  return { length, width, states, keys: result }
}

export interface Answer {
  /** What is answered about the place itself. */
  about: Float32Array
  /** For a question and a character how much speaks for it. */
  points(question: number, at: number): number
}

/** Asks about the characters from one place to another. */
export function ask(network: Network, text: Memorised, from: number, to: number): Answer {
  const { asks, keys, hidden, answers } = network
  const { length, width, states } = text
  const size = keys.rows / QUESTIONS
  // the place, and behind it what it attends to
  const both = new Float32Array(width * 2)
  for (let i = 0; i < width; i++) both[i] = (states[from * width + i]! + states[(to - 1) * width + i]!) / 2
  const asked = new Float32Array(asks.rows)
  multiply(asks, both, 0, asked, 0)
  const points = (question: number, at: number) => {
    let sum = 0
    const [own, other] = [question * size, at * keys.rows + question * size]
    for (let i = 0; i < size; i++) sum += asked[own + i]! * text.keys[other + i]!
    return sum / Math.sqrt(size)
  }
  const attended = shares(Array.from({ length }, (_, at) => points(0, at)))
  attended.forEach((share, at) => {
    if (share > 1e-6) for (let i = 0; i < width; i++) both[width + i]! += share * states[at * width + i]!
  })
  const inner = new Float32Array(hidden.rows)
  multiply(hidden, both, 0, inner, 0)
  const about = new Float32Array(answers.rows)
  multiply(
    answers,
    inner.map(value => Math.max(0, value)),
    0,
    about,
    0,
  )
  return { about, points }
}

/** How likely each of several answers is, from what speaks for them. */
export function shares(points: readonly number[]): number[] {
  const most = Math.max(...points)
  const parts = points.map(one => Math.exp(one - most))
  const all = parts.reduce((sum, part) => sum + part, 0)
  return parts.map(part => part / all)
}

export const chance = sigmoid

/** The signs by which weights are written: each is a digit. */
const [FIRST, DIGITS] = [35, 90]
/** So many tables come before the matrices. */
const TABLES = 4

/**
 * Reads a network as it is kept: its characters, the size of each matrix, and the weights. A row begins with the size of
 * its steps and with its bias. A slow phone needs a while, so this goes matrix by matrix.
 */
export function* unpacking(chars: string, sizes: string, text: string): Generator<void, Trained> {
  let place = 0
  const digit = () => text.charCodeAt(place++) - FIRST
  const number = () => digit() * DIGITS * DIGITS + digit() * DIGITS + digit()
  const read = (rows: number, columns: number, besides: number): Layer => {
    const [weights, bias] = [new Float32Array(rows * columns), new Float32Array(rows)]
    for (let row = 0; row < rows; row++) {
      const step = Math.exp(number() / 40_000 - 16)
      bias[row] = number() / 20_000 - 18
      const first = (row - (row % besides)) * columns + (row % besides)
      for (let column = 0; column < columns; column++) weights[first + column * besides] = (digit() - DIGITS / 2) * step
    }
    return { rows, columns, weights, bias }
  }
  const layers: Layer[] = []
  for (const size of sizes.split(' ')) {
    const [rows, columns] = size.split('x').map(Number) as [number, number]
    layers.push(read(rows, columns, layers.length < TABLES ? 1 : SIDE_BY_SIDE))
    yield
  }
  const next = () => layers.shift()!
  const network = {
    ...{ chars: next(), words: next(), kinds: next(), cases: next() },
    memories: Array.from({ length: 4 }, (): Memory => ({ input: next(), own: next() })),
    ...{ asks: next(), keys: next(), hidden: next(), answers: next() },
  }
  // the first numbers stand for characters that it doesn't know
  return { network, known: new Map(Array.from(chars, (char, i) => [char, i + 4])) }
}
