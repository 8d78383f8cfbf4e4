/** The rows of the luck levels and the tables above them, as markup. */
import { tapAction } from '../../../base/actions.ts'
import { guard } from '../../../base/guard.ts'
import { html, type Markup } from '../../../base/html.ts'
import { two } from '../../../base/text.ts'
import { hm } from '../../../calendar/date_text.ts'
import { animalOf, shiShen } from '../../../engine/elements.ts'
import { QWShenSha } from '../../../engine/stars.ts'
import { dayEn, hourEn, timeEn } from '../../../i18n/en_dates.ts'
import { EN_MONTHS } from '../../../i18n/en_names.ts'
import { qnT } from '../../../i18n/lang.ts'
import { ppGZPaintHtml } from '../../pillar_markup.ts'
import { ppSsOpts } from '../../stars_card.ts'
import { natalColumns, pillarColumn, pillarTableHtml, ppSyAge } from '../pillar_table.ts'
import type { PreLuckSpan, ShownChartData } from '../shown_data.ts'
import { type Chosen, cardOf, type Level } from './level_rules.ts'

/** The card of the years before the first luck pillar; nothing for a chart without them. */
export function ppPreYunCardHtml(span: PreLuckSpan | null): Markup | '' {
  if (!span) return ''
  const ages = qnT(`1~${span.endAge}岁`, `Age 1–${span.endAge}`)
  // The index is `x`, the value `Chosen.luck` has for these years; a number there would be a place
  // in `daYun`.
  return html`<button id="du-x" data-tap="ppLiuNian" data-i="x">${ages}<b>${qnT('小运', 'Minor')}</b>${span.startYear}</button>`
}

interface RowTexts {
  /** The term that names the row. */
  term: readonly [zh: string, en: string]
  /** The action of its cards. */
  tap: string
}

/**
 * Keyed by `Level`, so a level added to `LEVELS` doesn't compile until its row has a term and an
 * action here.
 */
const ROWS: Readonly<Record<Level, RowTexts>> = {
  ln: { term: ['流年', 'Years'], tap: 'ppLiuYue' },
  ly: { term: ['流月', 'Months'], tap: 'ppLiuRi' },
  lr: { term: ['流日', 'Days'], tap: 'ppLiuShi' },
  ls: { term: ['流时', 'Hours'], tap: 'ppPickShi' },
  lf: { term: ['流分', 'Minutes'], tap: 'ppPickFen' },
}

/** The name of a level as a term that explains itself. */
const termHtml = (zh: string, en: string) =>
  tapAction('showKB')
    ? html`<button class="kb" data-tap="showKB" data-term="${zh}">${qnT(zh, en)}</button>`
    : html`${qnT(zh, en)}`

/** A row with its heading. */
export function ppLvRow(level: Level, data: ShownChartData, chosen: Chosen): Markup {
  const { term, tap } = ROWS[level]
  // `i` counts the same places as `chosen[level].at`, so the cards must keep the order of the
  // row's list. The ten god is that of the pillar's stem, its first character, as seen from the
  // chart's day stem.
  const cards = CARDS[level](chosen).map(
    ({ gz, over, under }, i) =>
      html`<button ${i === chosen[level].at ? CHOSEN : OTHER} data-tap="${tap}" data-i="${i}">${over}${ppGZPaintHtml(gz)}<span>${shiShen(data.dayGan, gz.charAt(0))}</span>${under}</button>`,
  )
  return html`<h3 class="cap">${termHtml(...term)}<small>${belongsTo(level, data, chosen)}</small></h3>
<div class="card flat"><div class="strip wx num">${cards}</div></div>`
}

/** As `markCard` leaves them. */
const CHOSEN = html`class="on" aria-current="true"`
/**
 * Only the chosen card stays in the tab order, which makes a whole row one stop for the keyboard.
 */
const OTHER = html`tabindex="-1"`

/** The card above that a row belongs to. */
function belongsTo(level: Level, data: ShownChartData, chosen: Chosen): string {
  // There is no default: a new level without a case would let the function end without a string,
  // which the type checker rejects.
  switch (level) {
    case 'ln': {
      // A numeric `luck` has its pillar, because `chooseLuck` gives null for a place that `daYun`
      // lacks. This holds only while `data` is the chart that `chosen` was made from.
      const luck = chosen.luck === 'x' ? qnT('小', 'Minor') : data.daYun[chosen.luck]!.getGanZhi()
      return qnT(`${luck}运`, `Luck ${luck}`)
    }
    case 'ly': {
      // This is the pillar year, not the calendar year of the chosen day: 1 January 2027 still
      // stands under 2026.
      const year = String(cardOf(chosen, 'ln').getYear())
      return qnT(`${year}年`, year)
    }
    case 'lr':
      // The pillar is the same in both languages, but the word for the level follows it in Chinese
      // and precedes it in English, so one of the two sides is empty: 庚子月 or Month 庚子.
      return qnT('', 'Month ') + cardOf(chosen, 'ly').gz + qnT('月', '')
    case 'ls':
      return qnT('', 'Day ') + cardOf(chosen, 'lr').gz + qnT('日', '')
    case 'lf':
      return qnT('', 'Hour ') + cardOf(chosen, 'ls').gz + qnT('时', '')
  }
}

interface CardTexts {
  gz: string
  /** Above the pillar, and below its ten god. */
  over: Markup | string
  under?: string
}

const CARDS: Readonly<Record<Level, (chosen: Chosen) => CardTexts[]>> = {
  // `under` is left out when the year has no minor luck pillar, as when the hour of birth is
  // unknown; spreading an empty or undefined value adds no key.
  ln: ({ ln }) =>
    ln.list.map(year => ({
      gz: year.getGanZhi(),
      over: html`${year.getYear()}<br>${year.getAge()}岁`,
      ...(year.xy && { under: `${qnT('小运', 'Minor')} ${year.xy}` }),
    })),
  // A solar month starts at its term, not on the first of a calendar month, so the English card
  // gives its first day. The two languages yield a string and markup, hence the explicit type
  // argument.
  ly: ({ ly }) =>
    ly.list.map(({ gz, name, from }) => ({
      gz,
      over: qnT<Markup | string>(`${name}月`, html`from<br>${dayEn(from)}`),
    })),
  lr: ({ lr }) => lr.list.map(({ gz, m, d }) => ({ gz, over: qnT(`${m}/${d}`, dayEn({ m, d })) })),
  // The remainder carries the end of the double hour past midnight: 子 begins at 23 and ends at (23
  // + 2) % 24 = 1.
  ls: ({ ls }) =>
    ls.list.map(({ gz, h }) => ({
      gz,
      over: qnT(`${gz.charAt(1)}时`, animalOf(gz.charAt(1))),
      under: qnT(`${two(h)}–${two((h + 2) % 24)}`, hourEn(h)),
    })),
  // English has nothing below the ten god, since the time already stands above the pillar.
  lf: ({ lf }) =>
    lf.list.map(card => ({
      gz: card.gz,
      over: qnT(`${card.gz.charAt(1)}分`, timeEn(card)),
      under: qnT(`${hm(card)}起`, ''),
    })),
}

/** The chart's pillars with those of the chosen year and luck before them. */
export function detailTableHtml(data: ShownChartData, chosen: Chosen): Markup {
  const year = cardOf(chosen, 'ln')
  const annual = {
    gz: year.getGanZhi(),
    head: termHtml('流年', 'Annual'),
    date: ppSyAge(year.getAge(), year.getYear()),
  }
  const luck = chosen.luck === 'x' ? undefined : data.daYun[chosen.luck]!
  // In the years before the first luck pillar, the minor luck of the chosen year takes this
  // column. It belongs to that same year and so shares its age and date.
  const above = luck
    ? { gz: luck.getGanZhi(), head: termHtml('大运', 'Luck'), date: ppSyAge(luck.getStartAge(), luck.getStartYear()) }
    : { gz: year.xy ?? '', head: html`${qnT('小运', 'Minor')}`, date: annual.date }
  // Minor luck without a known hour has an empty pillar, and its column is dropped. This has to
  // come before the stars are worked out, because `stars[i]` is matched to `extras[i]` by place.
  const extras = [annual, above].filter(({ gz }) => gz)
  const options = { ...ppSsOpts(), gender: data.gender ? 'M' : 'F' }
  const pillars = extras.map(({ gz }) => gz)
  // With the fallback of an empty list, each `stars[i]` is undefined and the columns are still
  // drawn, without stars.
  const stars = guard('symbolic stars', () => QWShenSha.calcExtra(data.gz4, pillars, options), [])
  const columns = extras.map(({ gz, head, date }, i) =>
    pillarColumn(data.dayGan, gz, { head, date, stars: stars[i] ?? [] }),
  )
  return html`<div class="leaf">${pillarTableHtml([...columns, ...natalColumns(data)])}</div>`
}

/** The pillars of the chosen month, day, double hour and ten minutes. */
export function liveTableHtml({ dayGan }: ShownChartData, chosen: Chosen): Markup {
  const [day, hour, ten] = [cardOf(chosen, 'lr'), cardOf(chosen, 'ls'), cardOf(chosen, 'lf')]
  // The month is headed by the calendar month of the chosen day, not by that of its own first day:
  // in the 庚子 month that begins on 7 December 2026, choosing 1 January 2027 shows January.
  const columns = [
    { gz: cardOf(chosen, 'ly').gz, head: termHtml('流月', 'Month'), date: qnT(two(day.m), EN_MONTHS[day.m - 1]!) },
    { gz: day.gz, head: termHtml('流日', 'Day'), date: two(day.d) },
    { gz: hour.gz, head: termHtml('流时', 'Hour'), date: qnT(hm(hour), timeEn(hour)) },
    { gz: ten.gz, head: termHtml('流分', 'Minute'), date: qnT(hm(ten), timeEn(ten)) },
  ].map(({ gz, head, date }) => pillarColumn(dayGan, gz, { head, date: [date] }))
  return pillarTableHtml(columns, ['sy', 'gz', 'main', 'hide', 'xy'])
}
