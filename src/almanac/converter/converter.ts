/** The almanac's second panel: a date in the other calendar, with its pillars. */
import './converter.css'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { two } from '../../base/text.ts'
import { almanacDay, isoWeek } from '../../calendar/almanac/day.ts'
import { type Day, localDay, starSign, weekdayName } from '../../calendar/dates.ts'
import { dayName, leapMonth, monthName, yearInChinese } from '../../calendar/lunar.ts'
import { fill, numbers } from '../../chart/form/date_field.ts'
import { LUNAR_D, LUNAR_M } from '../../chart/form/date_rules.ts'
import { ppPrefillDate } from '../../chart/form/prefill.ts'
import { wheelOpen, wsDefer } from '../../chart/wheel/wheel.ts'
import { wxColor } from '../../engine/elements.ts'
import { qwDeviceSouth } from '../../engine/hemisphere.ts'
import { dateEn, lunarEn } from '../../i18n/en_dates.ts'
import { EN_MONTHS, EN_WD, EN_XZ, EN_ZOD } from '../../i18n/en_names.ts'
import { qnT } from '../../i18n/lang.ts'
import { setSeg } from '../../shell/segments.ts'
import { YEARS } from '../month/month.ts'
import { type Converted, convert, type Direction } from './convert.ts'

let cvDir: Direction = 's2l'
/** The last date that was converted; null after one that does not exist. */
let cvLast: Day | null = null
/**
 * Stays unset until cvInit has run. cvGoHL can still call it unchecked, because cvLast is filled
 * by cvRun alone and cvInit stores this first.
 */
let goToDay: (day: Day) => void

const select = (id: string) => byId<HTMLSelectElement>(id)!
/**
 * A leap month comes out negative: the option of a leap fourth month holds -4, and convert reads
 * the sign.
 */
const value = (id: string) => Number(select(id).value)

/** Shows the converter; `go` shows a day in the calendar. */
export function cvInit(go: (day: Day) => void): void {
  goToDay = go
  const panel = byId('hl-tab-conv')
  if (!panel) return
  // Built at the first call only, so the selects keep what was chosen; the result is worked out
  // anew each time.
  if (!panel.firstChild) build(panel)
  cvRun()
}

function build(panel: HTMLElement): void {
  setHtml(
    panel,
    html`<div class="seg" data-seg="cvdir"><button data-tap="cvSetDir" data-v="s2l" aria-pressed="false">阳历 → 阴历</button><button data-tap="cvSetDir" data-v="l2s" aria-pressed="false">阴历 → 阳历</button></div>
    <button class="field" data-tap="wheelOpenCV"><span id="cv-date-lab"></span><b id="cv-date-txt">—</b></button>
    <p class="note" id="cv-leaphint" hidden></p>
    <div hidden><select id="cv-y" data-change="cvCh"></select><select id="cv-m" data-change="cvCh"></select><select id="cv-d" data-change="cvCh"></select></div>
    <div id="cv-res" aria-live="polite"></div>
    <p class="note">支持 1900–2099 年。阴历闰月直接在月份滚轮中选「闰X月」；年干支按立春为界。</p>`,
  )
  fill(
    'cv-y',
    numbers(YEARS.from, YEARS.to, n => qnT(`${n}年`, String(n))),
  )
  const { y, m, d } = localDay()
  select('cv-y').value = String(y)
  // Has to stand between the year and the other two: the month list depends on the year that is
  // set, and a month or day can only be selected once its option is there.
  cvFillMD()
  select('cv-m').value = String(m)
  select('cv-d').value = String(d)
  follow()
}

/** Offers the months and days of the direction; a year's leap month follows its ordinary one. */
function cvFillMD(): void {
  const lunar = cvDir === 'l2s'
  // 0 stands for no leap month. Solar years get it too, so the check below skips them.
  const twice = lunar ? leapMonth(value('cv-y')) : 0
  const month = (n: number) => (lunar ? qnT(LUNAR_M[n - 1]!, `Month ${n}`) : qnT(`${n}月`, EN_MONTHS[n - 1]!))
  const months = numbers(1, 12, month)
  // Month n stands at index n - 1, so index `twice` is the place right behind the ordinary month.
  // With `twice` at 4, the fourth month is at index 3 and the leap one goes in at 4, with the
  // value -4.
  if (twice) months.splice(twice, 0, [-twice, qnT(`闰${LUNAR_M[twice - 1]}`, `Leap ${twice}`)])
  fill('cv-m', months)
  // Goes up to the longest month of the calendar, whichever month is chosen. A day too many, such
  // as 30 February, can therefore be picked; convert answers it with the number of days that the
  // month has.
  fill(
    'cv-d',
    numbers(1, lunar ? 30 : 31, n => qnT(lunar ? LUNAR_D[n - 1]! : `${n}日`, String(n))),
  )
  const hint = byId('cv-leaphint')!
  hint.hidden = !lunar
  if (lunar) setHtml(hint, leapHint(value('cv-y'), twice))
}

function leapHint(y: number, twice: number): Markup {
  if (!twice) return html`${qnT(`※ 农历 ${y} 年没有闰月。`, `※ Lunar ${y} has no leap month.`)}`
  const name = `闰${LUNAR_M[twice - 1]}`
  return qnT(
    html`※ 农历 ${y} 年有<b>${name}</b>（该月在历法中出现两次），月份滚轮中可直接选「${name}」。`,
    html`※ Lunar ${y} has a <b>leap month ${twice}</b>: choose it in the month wheel.`,
  )
}

function cvSetDir(direction: Direction): void {
  cvDir = direction
  // The order matters: cvFillMD builds the lists from cvDir, follow reads the labels of the new
  // options, and cvRun their values. The result of the former direction is not written into the
  // selects.
  cvFillMD()
  follow()
  cvRun()
}

/** Writes what is chosen. */
function follow(): void {
  setSeg('cvdir', cvDir)
  // Takes the labels of the options, not their values, so units and leap months are already
  // worded: 2024年, 2月 and 5日 become "2024年 2月 5日".
  const [y, m, d] = ['cv-y', 'cv-m', 'cv-d'].map(id => select(id).selectedOptions[0]?.text ?? '')
  const lunar = cvDir === 'l2s'
  byId('cv-date-lab')!.textContent = qnT(lunar ? '阴历日期' : '阳历日期', lunar ? 'Lunar date' : 'Solar date')
  byId('cv-date-txt')!.textContent = lunar ? qnT(`${y} ${m}${d}`, `${y} · ${m} · day ${d}`) : `${y} ${m} ${d}`
}

function changed(): void {
  follow()
  cvRun()
}

function cvRun(): void {
  const result = convert(cvDir, value('cv-y'), value('cv-m'), value('cv-d'))
  const none = typeof result === 'string'
  // The solar date in both directions, since the calendar and the chart form are handed a solar
  // day. Clearing it keeps their two actions from going to an earlier date.
  cvLast = none ? null : result.solar
  setHtml(
    byId('cv-res'),
    none ? html`<p class="cv-bad">${qnT('该日期不存在：', 'No such date: ')}${result}</p>` : found(result),
  )
}

function found({ solar, lunar }: Converted): Markup {
  const { y, m, d } = solar
  // These three are pillars, not numbers. They come from the solar date in both directions, so a
  // day has the same pillars whichever way it was entered.
  const { year, month, day, yearAnimal } = almanacDay(y, m, d)
  const weekday = weekdayName(solar)
  const sign = starSign(m, d)
  const date =
    cvDir === 's2l'
      ? qnT(
          `${yearInChinese(lunar.year)}年 ${monthName(lunar.month, lunar.leap)}月${dayName(lunar.day)}`,
          `${lunar.year}, ${lunarEn(lunar)}`,
        )
      : qnT(`${y}-${two(m)}-${two(d)} 周${weekday}`, `${EN_WD[weekday]}, ${dateEn(solar)}`)
  const pillar = (text: string, label: string) =>
    html`<span>${Array.from(text, char => html`<i style="color:${wxColor(char)}">${char}</i>`)}<small>${label}</small></span>`
  // The hour is left as two dashes, for a date alone does not settle it; that cell is a button
  // which takes the day to the chart form.
  return html`<div class="card cv-rows">${cvRow(cvDir === 's2l' ? '阴历' : '阳历', html`<b class="num">${date}</b>`)}${cvRow(
    '干支',
    html`<div class="gz mid wx">${pillar(year, qnT('年', 'Year'))}${pillar(month, qnT('月', 'Month'))}${pillar(
      day,
      qnT('日', 'Day'),
    )}<button data-tap="cvGoPaiPan" aria-label="用这一天排盘"><i>—</i><i>—</i><small>${qnT('时', 'Hour')}</small></button></div><p>${qnT(`属${yearAnimal}`, EN_ZOD[yearAnimal])}</p>`,
  )}${cvRow(
    '其他',
    html`${qnT(
      `周${weekday} · 第${isoWeek(y, m, d)}周 · ${sign}`,
      `${EN_WD[weekday]} · week ${isoWeek(y, m, d)} · ${EN_XZ[sign.replace('座', '')]}`,
    )}`,
  )}</div>
    <p class="note">※ 时柱需要具体出生时间，点上方虚框或下方按钮即可带着这一天去排盘补全。</p>
    ${qwDeviceSouth() && html`<p class="note">干支按北半球月建；南半球出生的月柱在排盘时按出生地另取。</p>`}
    <div class="cv-go"><button class="btn" data-tap="cvGoHL">查看当日黄历</button><button class="btn primary" data-tap="cvGoPaiPan">用这一天排盘</button></div>`
}

function cvRow(key: string, shown: Markup): Markup {
  return html`<div><h2>${key}</h2><div>${shown}</div></div>`
}

function wheelOpenCV(): void {
  const ids = ['cv-y', 'cv-m', 'cv-d']
  wheelOpen(cvDir === 'l2s' ? '选择阴历日期' : '选择阳历日期', ids, null, {
    names: [qnT('年', 'Year'), qnT('月', 'Month'), qnT('日', 'Day')],
    cyclic: ids.slice(1),
  })
}

actions('tap', {
  cvSetDir: el => cvSetDir(el.dataset.v === 'l2s' ? 'l2s' : 's2l'),
  wheelOpenCV,
  cvGoHL: () => cvLast && goToDay(cvLast),
  cvGoPaiPan: () => cvLast && ppPrefillDate(cvLast),
})
actions('change', {
  cvCh(el) {
    // another year may have another leap month
    if (el.id === 'cv-y') cvFillMD()
    // Where wsDefer answers true, `changed` is left to it and not run here as well; otherwise it
    // runs at once. The refilling above does not wait for either.
    if (!wsDefer('cv', changed)) changed()
  },
})
