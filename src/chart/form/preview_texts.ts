/** What the form says about a chart before it is cast. */
import { html, type Markup } from '../../base/html.ts'
import { hm, hms, ppCorrLab, ppUtcLab, ymd } from '../../calendar/date_text.ts'
import { BRANCHES, isStem, type Stem } from '../../calendar/ganzhi.ts'
import type { PlaceSummary, TrueSolarResult } from '../../engine/birth_chart.ts'
import { animalOf, GAN_WX, QN_WX_EN } from '../../engine/elements.ts'
import { dateEn, dayEn, timeEn } from '../../i18n/en_dates.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { isPillar, ppGZPaintHtml } from '../pillar_markup.ts'
import { ppHuLab } from '../unknown_hour.ts'

export interface FormPreview {
  t: TrueSolarResult & { place: PlaceSummary }
  /** The hour is unknown. */
  hu: boolean
  /** The four pillars; null without a birthplace. */
  g: readonly string[] | null
}

/** The time that the chart stands on, in one line under the birthplace and in full among the details. */
export function timeTexts({ t, hu }: Pick<FormPreview, 't' | 'hu'>): { line: Markup; detail: Markup } {
  const { solar, bj, place } = t
  const { h, mi } = solar
  const date = qnT(ymd(solar), dateEn(solar))
  const second = hu ? ppHuLab() : qnT(hms(solar), timeEn(solar))
  const minute = hu ? second : qnT(hm(solar), timeEn({ h, mi }))
  const day = !hu && ymd(bj) !== ymd(solar) ? `${qnT(ymd(solar).slice(5), dayEn(solar))} ` : ''
  const zone = ppUtcLab(place.off) + (place.dst ? qnT('（夏令时）', ' (DST)') : '')

  if (place.clk) {
    const name = qnT('钟表时间', 'Clock time')
    const saving = place.dst && !hu && qnT('已扣夏令时 · ', 'DST removed · ')
    return {
      line: html`${name} <b>${day}${minute}</b> · ${saving}${qnT('未做真太阳时校正', 'no solar correction')}`,
      detail: html`${name} <b>${date} ${minute}</b> · ${zone}`,
    }
  }
  const lng = longitude(place.lng)
  const correction = !hu && ` · ${qnT('校正', 'offset')} ${ppCorrLab(t.corrSec, qnEn())}`
  return {
    line: html`${qnT('真太阳时', 'True solar')} <b>${day}${second}</b>${lng && ` · ${lng}`}${correction}`,
    detail: html`${qnT('真太阳时', 'True solar time')} <b>${date} ${second}</b> · ${lng || qnT('无经度', 'no longitude')} · ${zone}`,
  }
}

function longitude(lng: number | null): string {
  if (lng === null) return ''
  return `${lng < 0 ? qnT('西经', 'W') : qnT('东经', 'E')} ${Math.abs(lng)}°`
}

/** Four pillars, or undefined when one of them is missing. */
export function whole(pillars: readonly string[] | null): readonly string[] | undefined {
  return pillars?.length === 4 && pillars.every(isPillar) ? pillars : undefined
}

/** The day master of a day pillar, such as 甲木, with its stem. */
export function dayMaster(pillar = ''): { stem: Stem; name: string } | null {
  const stem = pillar.charAt(0)
  if (!isPillar(pillar) || !isStem(stem)) return null
  const wx = GAN_WX[stem]
  return { stem, name: stem + qnT(wx, ` ${QN_WX_EN[wx]}`) }
}

const hourName = (branch: string) => qnT(`${branch}时`, `${animalOf(branch)} hour`)

/** The double hour that the clock shows, where the chart has another one: who knows no more than that must see it. */
function clockHour({ t, hu, g }: Pick<FormPreview, 'hu' | 'g'> & { t: Pick<FormPreview['t'], 'bj'> }): string | null {
  const branch = BRANCHES[Math.floor((t.bj.h + 1) / 2) % 12]!
  return hu || !g || g[3]!.charAt(1) === branch ? null : branch
}

/** Says below the time that the chart's double hour is not that of the clock; nothing where they agree. */
export function hourWarning(preview: FormPreview): Markup | null {
  const clock = clockHour(preview)
  if (!clock) return null
  const chart = preview.g![3]!.charAt(1)
  // the day of a chart begins with 子
  const day = /亥[子丑]|[子丑]亥/.test(clock + chart)
  const [before, by, after] = preview.t.place.clk
    ? [qnT('钟表上是', ''), qnT('，扣除夏令时后是', ' by the clock, '), qnT('', ' without summer time')]
    : [qnT('钟表上是', ''), qnT('，按太阳是', ' by the clock, '), qnT('', ' by the sun')]
  return html`${before}${hourName(clock)}${by}<b>${hourName(chart)}</b>${after}${day && qnT('，日柱也不同', ', and another day pillar')}`
}

/** The pillars below the wheels of date and time. */
export function wheelRow(preview: Pick<FormPreview, 't' | 'hu' | 'g'> | null, otherwise: string): Markup {
  const caption = html`<span class="soft">${qnT('四柱', 'Pillars')}</span>`
  if (!preview?.g) return html`${caption}<span class="soft">${otherwise}</span>`
  const { hu, g } = preview
  const hour = hu ? qnT('时柱 未知', 'Hour —') : hourName(g[3]!.charAt(1))
  const clock = clockHour(preview)
  const last = clock
    ? html`<span class="ws-gap"><strong>${hour}</strong><small>${qnT(`钟表是${clock}时`, `Clock: ${animalOf(clock)}`)}</small></span>`
    : html`<span class="soft">${hour}</span>`
  return html`${caption}${g.slice(0, hu ? 3 : 4).map(ppGZPaintHtml)}${last}`
}
