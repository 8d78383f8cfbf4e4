/** Reads the chart that a question is about. Only stems and branches come through: no text of a person reaches the model. */
import { asRecord } from '../../src/base/storage.ts'
import { isBranch, isStem, pillarIndex } from '../../src/calendar/ganzhi.ts'
import type { AiChartSummary } from '../../src/cloud/wire.ts'
import { wuxingDist } from '../../src/reading/strength.ts'
import type { Field } from '../http/fields.ts'
import { refuse } from '../http/refusal.ts'

const bad = () => refuse(400, 'bad_chart', '这张盘读不出来 · This chart cannot be read')

function four(value: unknown, known: (text: string) => boolean): string[] {
  if (!Array.isArray(value) || value.length !== 4) throw bad()
  if (!value.every(sign => typeof sign === 'string' && known(sign))) throw bad()
  return value
}

function pillar(value: unknown): string | undefined {
  return typeof value === 'string' && pillarIndex(value) >= 0 ? value : undefined
}

/** The summary with what follows from its pillars worked out here. */
export const chartSummary: Field<AiChartSummary | null> = value => {
  if (value === undefined || value === null) return null
  const sent = asRecord(value)
  const gans = four(sent.gans, isStem)
  const zhis = four(sent.zhis, isBranch)
  const dayun = pillar(sent.dayun)
  const liunian = pillar(sent.liunian)
  return {
    gans,
    zhis,
    dayGan: gans[2]!,
    wx: wuxingDist(gans, zhis).count,
    south: sent.south === true,
    ...(sent.hourUnknown === true && { hourUnknown: true }),
    ...(dayun && { dayun }),
    ...(liunian && { liunian }),
  }
}
