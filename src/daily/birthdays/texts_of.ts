/** What is said to somebody on their birthday, by their chart and the year: the same all day, another text tomorrow. */
import { mod } from '../../calendar/ganzhi.ts'
import type { ElementCounts } from '../../chart/result/shown_data.ts'
import type { Wx } from '../../engine/elements.ts'
import { ORDER } from '../../engine/profiles.ts'
import { BDAY_STRONG, BDAY_WEAK, BDAY_WISH, CELEB } from '../texts/birthday_texts.ts'

export interface BirthdayTexts {
  /** To somebody of this day master. */
  selfTxt: string
  /** What is strong in the chart, and what is weak; empty without a chart. */
  wxLine: string
  /** The wish of the year. */
  liu: string
}

const pick = (texts: readonly string[], n: number) => texts[mod(n, texts.length)]!

/** `seed`: the day's number; `place`: of the card among today's; `id`: of the record. */
export function birthdayTexts(
  chart: { wx: Wx; cnt: ElementCounts } | null,
  year: Wx | undefined,
  { seed, place, id = '' }: { seed: number; place: number; id?: string },
): BirthdayTexts {
  return {
    selfTxt: chart ? pick(CELEB.self[chart.wx], seed + id.length + place) : BDAY_WISH,
    wxLine: chart ? bdayWxLine(chart.cnt) : '',
    liu: year ? pick(CELEB.liunian[year], seed + 1 + place) : '',
  }
}

/** The strongest element and the weakest, of equal ones the first. */
export function bdayWxLine(cnt: ElementCounts): string {
  const strong = ORDER.reduce((best, wx) => (cnt[wx] > cnt[best] ? wx : best))
  const weak = ORDER.reduce((least, wx) => (cnt[wx] < cnt[least] ? wx : least))
  const little = cnt[weak] ? `${weak}稍弱，` : `五行里少了${weak}，`
  // 土气 would say that somebody is a rustic
  const most = strong === '土' ? '土的气' : `${strong}气`
  return `你的八字里${most}最足——${BDAY_STRONG[strong]}；${little}${BDAY_WEAK[weak]}。`
}
