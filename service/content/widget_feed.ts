/** What the widgets on a phone's home screen show on the next days, also while the app is closed. */
import { almanacDay, termOn } from '../../src/calendar/almanac/day.ts'
import { ymd } from '../../src/calendar/date_text.ts'
import { addDays, type Day } from '../../src/calendar/dates.ts'
import { dayName, monthName } from '../../src/calendar/lunar.ts'
import type { WidgetDay } from '../../src/cloud/wire.ts'
import { wrong } from '../http/refusal.ts'
import { type Route, route } from '../http/route.ts'
import { DAY_LINES } from './day_lines.ts'

const MOST = 14

/** The date that a clock in this zone shows. */
function dayIn(zone: string, now: number): Day {
  try {
    const parts = new Intl.DateTimeFormat('en-US', {
      timeZone: zone,
      year: 'numeric',
      month: 'numeric',
      day: 'numeric',
    })
    const [m, d, y] = parts.format(now).split('/').map(Number) as [number, number, number]
    return { y, m, d }
  } catch {
    throw wrong('tz', 'invalid', '时区不对 · No such time zone')
  }
}

function widgetDay(date: Day): WidgetDay {
  const { y, m, d } = date
  const { year, month, day, lunar } = almanacDay(y, m, d)
  const [zh, tw, en] = DAY_LINES[day.charAt(0)]!
  return {
    date: ymd(date),
    pillars: [year, month, day],
    lunar: `${monthName(lunar.month, lunar.leap)}月${dayName(lunar.day)}`,
    term: termOn(y, m, d)?.name ?? '',
    line: { zh, tw, en },
  }
}

export const widgetFeed: Route[] = [
  route('GET /widget/feed', {
    async answer({ param, config, now }) {
      const first = dayIn(param('tz') || 'Asia/Shanghai', now())
      const asked = Math.floor(Number(param('days'))) || 7
      const length = Math.min(Math.max(asked, 1), MOST)
      const { ver } = await config('widget_feed')
      return {
        ok: true,
        ver: String(ver ?? ''),
        days: Array.from({ length }, (_, i) => widgetDay(addDays(first, i))),
      }
    },
  }),
]
