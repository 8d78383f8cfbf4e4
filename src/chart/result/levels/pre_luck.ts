/** The years before the first luck pillar. Each has a pillar of minor luck, counted from the hour of birth. */
import { type Pillar, pillarAt, pillarIndex } from '../../../calendar/ganzhi.ts'
import { type LuckWrapper, ppLiuNianObj, type YearWrapper } from '../../../engine/pillar_wrappers.ts'
import type { PreLuckSpan } from '../shown_data.ts'

/** The span of a luck schedule; null when its first pillar starts in the year of birth, or when there is none. */
export function ppPreYunOf(
  luck: { readonly birthYear: number; readonly forward: boolean } | null | undefined,
  daYun: readonly LuckWrapper[],
  /** Empty when the hour is unknown. */
  hour: string,
): PreLuckSpan | null {
  const first = daYun[0]?.getStartYear()
  if (!luck || first === undefined || !(first > luck.birthYear)) return null
  return {
    startYear: luck.birthYear,
    endYear: first - 1,
    startAge: 1,
    endAge: first - luck.birthYear,
    hgz: pillarIndex(hour) < 0 ? '' : hour,
    forward: luck.forward,
  }
}

/** The pillar of minor luck at an age; the empty text when the hour is unknown. */
export function ppXiaoYunGz({ hgz, forward }: Pick<PreLuckSpan, 'hgz' | 'forward'>, age: number): Pillar | '' {
  return hgz && pillarAt(pillarIndex(hgz) + (forward ? age : -age))
}

/** A year; before the first luck pillar with its minor luck. */
export type AnnualCard = YearWrapper & { readonly xy?: Pillar | '' }

export function ppPreLiuNian(span: PreLuckSpan): AnnualCard[] {
  return Array.from({ length: span.endAge }, (_, i) => ({
    ...ppLiuNianObj(span.startYear + i, i + 1, i),
    xy: ppXiaoYunGz(span, i + 1),
  }))
}
