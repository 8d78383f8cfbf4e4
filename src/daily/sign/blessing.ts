/** Which blessing a day has. It is chosen once a day and kept, so that home and the sign say the same. */
import { qwHash } from '../../base/hash.ts'
import { local } from '../../base/storage.ts'
import { mod, pillarIndex } from '../../calendar/ganzhi.ts'
import type { Wx } from '../../engine/elements.ts'
import { type Blessing, GZBLESS, GZDAY } from '../texts/sign_texts.ts'
import type { DailyContext } from './day.ts'
import { keepBlessing } from './kept_blessing.ts'

/** The weather in one word: 雪 雨 热 冷 晴 阴, or none when nothing recent is known. */
export function qwWeatherBucket(now = Date.now()): string {
  const { d, code, t } = (local.readJson('qw_wx_cache') ?? {}) as { d?: string; code?: number; t?: unknown }
  const age = (Date.parse(new Date(now).toISOString().slice(0, 10)) - Date.parse(d ?? '')) / 86_400_000
  if (!(age >= 0 && age <= 2) || typeof code !== 'number') return ''
  if ((code >= 71 && code <= 77) || code === 85 || code === 86) return '雪'
  if ((code >= 51 && code <= 67) || (code >= 80 && code <= 82) || code >= 95) return '雨'
  if (typeof t === 'number' && t >= 30) return '热'
  if (typeof t === 'number' && t <= 3) return '冷'
  return code <= 1 ? '晴' : '阴'
}

/** What suits the weather. */
const MOODS: Readonly<Record<string, string>> = {
  雪: '清醒 沉淀',
  雨: '沉静 安顿',
  热: '从容 宽和',
  冷: '担当 稳健',
  晴: '生长 踏实',
  阴: '从容 积累',
}

/** In sixty days an element has six that are not left to their own line. */
const IN_A_CYCLE = 6

/**
 * The blessing of an element for the `turn`-th time: two at a time from a shuffled list, of which the one comes that suits
 * the weather, else the one that did not come in the last round. So none is back within four months.
 */
function blessingAt(turn: number, element: Wx, weather: string): Blessing {
  const all = GZBLESS.filter(({ wx }) => wx === element).sort((a, b) => qwHash(a.id) - qwHash(b.id))
  const pairs = all.length / 2
  const pair = [all[mod(turn, pairs) * 2]!, all[mod(turn, pairs) * 2 + 1]!]
  const suits = pair.filter(({ mood }) => MOODS[weather]?.split(' ').includes(mood))
  return suits.length === 1 ? suits[0]! : pair[mod(Math.floor(turn / pairs), 2)]!
}

/** The day's own line and a blessing take turns; a line that was left out has its turn sixty days later. */
export function qwPickBless(day: DailyContext): string {
  const cycle = Math.floor((Date.parse(day.date) / 86_400_000 + 17) / 60)
  const place = pillarIndex(day.gz)
  if (mod(cycle + place, 2) === 0) return GZDAY[day.gz]!
  return blessingAt(cycle * IN_A_CYCLE + Math.floor(place / 10), day.wx, qwWeatherBucket()).text
}

/** The day's blessing as it was chosen, with the places that it leaves for names. */
export function blessingOf(day: DailyContext): string {
  const template = qwPickBless(day)
  keepBlessing(day, template)
  return template
}
