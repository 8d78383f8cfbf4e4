/** Describes a long row of values as a sum of waves: the highest are looked for, then all are fitted together. */
import type { Wave } from '../src/calendar/sun.ts'

type Column = Float64Array

export function fitWaves(values: readonly number[], count: number): Wave[] {
  const wanted = Float64Array.from(values)
  const fit = new LeastSquares(wanted)
  const found: number[] = []
  while (found.length < count) {
    // close to each other waves spoil each other's place, so few are taken at a time
    for (const turns of peaks(fit.left(), found.length < 80 ? 1 : 4)) {
      found.push(turns)
      fit.add(wanted.map((_, k) => Math.cos((turns * k * 2 * Math.PI) / 1e8)))
      fit.add(wanted.map((_, k) => Math.sin((turns * k * 2 * Math.PI) / 1e8)))
    }
  }
  const sizes = fit.solve()
  const waves = found.map((turns, i): Wave => {
    const [cos, sin] = [sizes[2 * i]!, sizes[2 * i + 1]!]
    const phase = -Math.atan2(sin, cos) / (2 * Math.PI)
    return [turns, Math.round(Math.hypot(cos, sin) * 100), Math.round((phase < 0 ? phase + 1 : phase) * 1e5)]
  })
  return waves.sort((a, b) => a[0] - b[0])
}

/** Frequencies of the highest waves, in hundred-millionths of a turn from one value to the next. */
function peaks(values: Column, count: number): number[] {
  const size = 2 ** 17
  const heights = spectrum(values, size)
  const order = Array.from(heights.keys()).sort((a, b) => heights[b]! - heights[a]!)
  const taken: number[] = []
  for (const at of order) {
    if (taken.length === count) break
    if (taken.every(other => Math.abs(other - at) > 30)) taken.push(at)
  }
  return taken.map(at => {
    let best = at / size
    for (let step = 0.5 / size; step > 2e-9; step /= 2) {
      const around = [best - step, best, best + step].map(turns => heightAt(values, turns))
      best += (around.indexOf(Math.max(...around)) - 1) * step
    }
    return Math.round(Math.abs(best) * 1e8)
  })
}

function heightAt(values: Column, turns: number): number {
  let [re, im] = [0, 0]
  values.forEach((value, k) => {
    re += value * Math.cos(2 * Math.PI * turns * k)
    im += value * Math.sin(2 * Math.PI * turns * k)
  })
  return Math.hypot(re, im)
}

/** The heights of all waves up to half a turn from value to value (fast Fourier transform; `size` is a power of 2). */
function spectrum(values: Column, size: number): Column {
  const re = new Float64Array(size)
  const im = new Float64Array(size)
  const bits = Math.log2(size)
  for (let k = 0; k < values.length; k++) {
    let reversed = 0
    for (let bit = 0; bit < bits; bit++) if (k & (1 << bit)) reversed |= 1 << (bits - 1 - bit)
    re[reversed] = values[k]!
  }
  for (let half = 1; half < size; half *= 2) {
    for (let j = 0; j < half; j++) {
      const [cos, sin] = [Math.cos((Math.PI * j) / half), -Math.sin((Math.PI * j) / half)]
      for (let a = j, b = j + half; b < size; a += 2 * half, b += 2 * half) {
        const [x, y] = [re[b]! * cos - im[b]! * sin, re[b]! * sin + im[b]! * cos]
        re[b] = re[a]! - x
        im[b] = im[a]! - y
        re[a]! += x
        im[a]! += y
      }
    }
  }
  return re.slice(0, size / 2).map((x, i) => Math.hypot(x, im[i]!))
}

/** Sizes of columns whose sum comes nearest to the wanted values. */
class LeastSquares {
  private readonly columns: Column[] = []
  private readonly products: number[][] = []
  private readonly wantedProducts: number[] = []
  constructor(private readonly wanted: Column) {}

  add(column: Column): void {
    this.columns.push(column)
    this.products.push(this.columns.map(other => dot(column, other)))
    this.wantedProducts.push(dot(column, this.wanted))
  }

  /** By Cholesky's decomposition; a touch on the diagonal keeps near twins from growing against each other. */
  solve(): number[] {
    const n = this.columns.length
    const touch = this.wanted.length * 1e-6
    const lower: Column[] = []
    for (let i = 0; i < n; i++) {
      const row = new Float64Array(i + 1)
      lower.push(row)
      for (let j = 0; j <= i; j++) {
        let sum = this.products[i]![j]!
        for (let k = 0; k < j; k++) sum -= row[k]! * lower[j]![k]!
        row[j] = i === j ? Math.sqrt(sum + touch) : sum / lower[j]![j]!
      }
    }
    const x = this.wantedProducts.slice()
    for (let i = 0; i < n; i++) {
      for (let k = 0; k < i; k++) x[i]! -= lower[i]![k]! * x[k]!
      x[i]! /= lower[i]![i]!
    }
    for (let i = n - 1; i >= 0; i--) {
      for (let k = i + 1; k < n; k++) x[i]! -= lower[k]![i]! * x[k]!
      x[i]! /= lower[i]![i]!
    }
    return x
  }

  /** What is wanted less what the columns give. */
  left(): Column {
    const left = this.wanted.slice()
    this.solve().forEach((size, i) => {
      const column = this.columns[i]!
      for (let k = 0; k < left.length; k++) left[k]! -= size * column[k]!
    })
    return left
  }
}

function dot(a: Column, b: Column): number {
  let sum = 0
  for (let k = 0; k < a.length; k++) sum += a[k]! * b[k]!
  return sum
}
