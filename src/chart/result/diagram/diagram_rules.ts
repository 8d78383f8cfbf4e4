/** How neighbouring characters of a chart act on each other, and whom they stand for. */
import type { Gender } from '../../../engine/chart_input.ts'
import { type ShiShen, WX_KE, WX_SHENG, wxOf } from '../../../engine/elements.ts'
import { LIUQIN } from '../../../engine/readings.ts'

/** One character produces, controls or helps another. */
export interface Flow {
  readonly from: string
  readonly verb: '生' | '克' | '助'
  readonly to: string
}

/** What passes between two stems or branches. Equal elements help each other. */
export function flowOf(a: string, b: string): Flow {
  const [x, y] = [wxOf(a)!, wxOf(b)!]
  if (x === y) return { from: a, verb: '助', to: b }
  if (WX_SHENG[x] === y) return { from: a, verb: '生', to: b }
  if (WX_SHENG[y] === x) return { from: b, verb: '生', to: a }
  return WX_KE[x] === y ? { from: a, verb: '克', to: b } : { from: b, verb: '克', to: a }
}

export interface Flows {
  /** Between neighbouring stems. */
  readonly stems: readonly Flow[]
  /** Between neighbouring branches. */
  readonly branches: readonly Flow[]
  /** Between the stem and the branch of each pillar. */
  readonly pillars: readonly Flow[]
}

/** All flows of a chart; an unknown hour is left out by leaving out its stem and branch. */
export function flowsOf(stems: readonly string[], branches: readonly string[]): Flows {
  const along = (chars: readonly string[]) => chars.slice(1).map((char, i) => flowOf(chars[i]!, char))
  return { stems: along(stems), branches: along(branches), pillars: stems.map((stem, i) => flowOf(stem, branches[i]!)) }
}

/** The relative that a ten god stands for. The day stem, 元男 or 元女, is the person. */
export function relativeOf(god: string, gender: Gender): string {
  return god.startsWith('元') ? '自己' : (LIUQIN[gender][god as ShiShen] ?? '—')
}
