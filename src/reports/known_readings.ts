/** Which charts the account keeps a reading of, as far as this device has heard. */
import { asRecord, local } from '../base/storage.ts'
import { QC } from '../cloud/client.ts'

const MOST = 500

const qwRqGenKey = () => `qw_rq_gen_${QC.user()?.id ?? '-'}`

interface Known {
  id: string
  /** When that was heard, in ms. */
  at: number
}

const known = () => asRecord(local.readJson(qwRqGenKey())) as Record<string, Known | undefined>

/** The reading of a chart by its key; undefined when none is known. */
export function qwRqGenGet(chartKey: string): Known | undefined {
  const entry = known()[chartKey]
  return typeof entry?.id === 'string' ? entry : undefined
}

export function qwRqGenSet(chartKey: string, id: string): void {
  if (chartKey && id) heardOf([{ chartKey, id }])
}

/** The account keeps these; of several for one chart the first counts. */
export function heardOf(readings: readonly { chartKey: string; id: string }[]): void {
  const heard: Record<string, Known> = {}
  for (const { chartKey, id } of readings) heard[chartKey] ??= { id, at: Date.now() }
  const all = Object.entries({ ...known(), ...heard })
  const newest = all.sort(([, a], [, b]) => Number(a?.at) - Number(b?.at)).slice(-MOST)
  local.writeJson(qwRqGenKey(), Object.fromEntries(newest))
}

/** It was deleted. */
export function qwRqGenForget(id: string): void {
  const left = Object.entries(known()).filter(([, entry]) => entry?.id !== id)
  local.writeJson(qwRqGenKey(), Object.fromEntries(left))
}
