/** Which blessing a day has. It is chosen once a day and kept, so that home and the sign say the same. */
import { qwHash } from '../../base/hash.ts'
import { local } from '../../base/storage.ts'
import { mod, pillarIndex } from '../../calendar/ganzhi.ts'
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

/** The blessings of the day's element in today's order, which is the same for everybody who has the same weather. */
function blessingsOf({ wx, date }: Pick<DailyContext, 'wx' | 'date'>, weather: string): Blessing[] {
  const suits = MOODS[weather]?.split(' ') ?? []
  const score = ({ id, mood }: Blessing) => (qwHash(`${id}|${date}`) % 100) + (suits.includes(mood) ? 30 : 0)
  return GZBLESS.filter(entry => entry.wx === wx).sort((a, b) => score(b) - score(a))
}

/** The day's own line and a blessing take turns; a line that was left out has its turn sixty days later. */
export function qwPickBless(day: DailyContext): string {
  const cycle = Math.floor((Date.parse(day.date) / 86_400_000 + 17) / 60)
  const own = mod(cycle + pillarIndex(day.gz), 2) === 0
  return own ? GZDAY[day.gz]! : blessingsOf(day, qwWeatherBucket())[0]!.text
}

/** The day's blessing as it was chosen, with the places that it leaves for names. */
export function blessingOf(day: DailyContext): string {
  const template = qwPickBless(day)
  keepBlessing(day, template)
  return template
}
