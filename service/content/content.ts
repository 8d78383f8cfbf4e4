/** A line and a term for every day. They take turns by the date of whoever asks, and begin again after the last one. */
import { asRecord } from '../../src/base/storage.ts'
import { dayNumber, isDate, localDay } from '../../src/calendar/dates.ts'
import { mod } from '../../src/calendar/ganzhi.ts'
import type { ContentAnswer, ContentKind } from '../../src/cloud/wire.ts'
import { notFound, refuse, wrong } from '../http/refusal.ts'
import { type Call, type Route, route } from '../http/route.ts'
import { CONTENT } from './texts.ts'

type Asked = Pick<Call, 'param' | 'config'>

/** The kind that is asked for. One that the home layout takes down is refused, so that open pages read the layout anew. */
async function kindOf({ param, config }: Asked): Promise<ContentKind> {
  const k = param('k')
  if (k !== 'read' && k !== 'word') throw wrong('k', 'invalid', 'k 不对 · k is not valid')
  const { modules } = asRecord((await config('home')).live)
  const off = Array.isArray(modules) && modules.map(asRecord).some(({ id, off }) => id === k && off === true)
  if (off) throw refuse(404, 'off', '该功能暂未开放 · Not available right now')
  return k
}

function at(k: ContentKind, place: number): ContentAnswer {
  const n = CONTENT[k].length
  const pos = mod(place, n)
  return { item: CONTENT[k][pos]!, pos, n }
}

/** Days by the asker's own calendar; by the service's where none is given. */
function dayOf(date: string, now: number): number {
  const [y = 0, m = 0, d = 0] = (/^(\d{4})-(\d\d)-(\d\d)$/.exec(date) ?? []).slice(1).map(Number)
  const day = isDate(y, m, d) ? { y, m, d } : localDay(new Date(now))
  return dayNumber(day.y, day.m, day.d)
}

export const content: Route[] = [
  route('GET /content/today', {
    answer: async call => at(await kindOf(call), dayOf(call.param('d'), call.now())),
  }),

  route('GET /content/item', {
    async answer(call) {
      const k = await kindOf(call)
      const pos = CONTENT[k].findIndex(({ id }) => id === call.param('id'))
      if (pos < 0) throw notFound()
      return at(k, pos)
    },
  }),

  route('GET /content/at', {
    async answer(call) {
      const k = await kindOf(call)
      const pos = Number(call.param('pos') || Number.NaN)
      if (!Number.isSafeInteger(pos)) throw wrong('pos', 'invalid', 'pos 不对 · pos is not valid')
      return at(k, pos)
    },
  }),
]
