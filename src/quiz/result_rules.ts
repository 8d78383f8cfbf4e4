/** From the answers of a quiz to its result. */
import type { Wx } from '../engine/elements.ts'
import { ORDER } from '../engine/profiles.ts'
import type { ElementCounts } from './radar.ts'

export interface QuizResult {
  /** The answers counted by element. */
  c: ElementCounts
  /** The strongest and the weakest element; among equal ones the first in the order of the elements. */
  dom: Wx
  weak: Wx
  /** All elements, the strongest first. */
  order: Wx[]
}

/** Each element wears the drawing of its season. */
export const DRAWING: Readonly<Record<Wx, string>> = { 木: 'liu', 火: 'he', 土: 'mai', 金: 'fengye', 水: 'xue' }

/** Whether all elements were chosen equally often: then none is dominant, and none is weak. */
export function inBalance(c: ElementCounts): boolean {
  return ORDER.every(wx => c[wx] === c[ORDER[0]])
}

export function resultOf(answers: readonly Wx[]): QuizResult {
  const c = Object.fromEntries(ORDER.map(wx => [wx, answers.filter(answer => answer === wx).length])) as ElementCounts
  const order = [...ORDER].sort((a, b) => c[b] - c[a] || ORDER.indexOf(a) - ORDER.indexOf(b))
  const least = Math.min(...ORDER.map(wx => c[wx]))
  return { c, order, dom: order[0]!, weak: ORDER.find(wx => c[wx] === least)! }
}
