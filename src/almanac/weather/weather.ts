/** The weather in the almanac's top bar, with four days of forecast behind it. Without an answer there is none. */
import './weather.css'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { local } from '../../base/storage.ts'
import { two } from '../../base/text.ts'
import { weekdayName } from '../../calendar/dates.ts'
import { ppGetDeviceLoc } from '../../chart/form/device_place.ts'
import { EN_WD } from '../../i18n/en_names.ts'
import { qnT } from '../../i18n/lang.ts'
import { appDialog, appDialogClose } from '../../shell/dialog.ts'
import { QW_APP } from '../../shell/mode.ts'
import { appToast } from '../../shell/toast.ts'
import { american, degrees, wxIco, wxTxt } from './codes.ts'
import { askForecast, type Forecast } from './forecast.ts'

/** Shown until somebody asks for their own place. */
const DEFAULT = { lat: 31.23, lng: 121.47, label: '上海' }
/** How long an answer is good for. */
const FRESH = 30 * 60_000

let wxData: (Forecast & { label: string }) | null = null
let wxAt = 0
let request = 0

/** Shows the weather; `here` asks for the device's position. */
export async function wxLoad(here = false): Promise<void> {
  if (!here && wxData && Date.now() - wxAt < FRESH) {
    wxRenderChip()
    return
  }
  const current = ++request
  const place = here ? await devicePlace() : DEFAULT
  const answer = await askForecast(place.lat, place.lng).catch(() => null)
  // the user may have asked for another place meanwhile
  if (current !== request) return
  if (answer) {
    wxData = { ...answer, label: place.label }
    wxAt = Date.now()
    wxRenderChip()
  } else {
    const chip = byId('hl-wx')
    if (chip) chip.hidden = true
  }
}

async function devicePlace(): Promise<typeof DEFAULT> {
  const { lat, lng } = await ppGetDeviceLoc()
  if (typeof lat === 'number') return { lat, lng, label: '当前位置' }
  appToast(qnT('未能获取位置，仍按默认城市', 'No position available. Showing the default city.'))
  return DEFAULT
}

/** With the scale, where a reader may expect the other one. */
const scaled = (temp: number) => degrees(temp) + (american() ? 'F' : qnT('', 'C'))

function wxRenderChip(): void {
  const chip = byId('hl-wx')
  if (!chip || !wxData) return
  const { now, label } = wxData
  setHtml(
    chip,
    html`${wxIco(now.code)}<b>${scaled(now.temp)}</b>${!QW_APP && html`<span>${wxTxt(now.code)} · <span>${label}</span></span>`}<span>${
      // the app has room for one word: whose weather it is, unless it is that of the place where one stands
      QW_APP && label === DEFAULT.label ? html`<span>${label}</span> ›` : '预报 ›'
    }</span>`,
  )
  chip.hidden = false
  // the daily card tells it too
  const d = new Date().toISOString().slice(0, 10)
  local.writeJson('qw_wx_cache', { d, code: now.code, t: Math.round(now.temp), label })
}

/** 今天, 明天, 后天, then the weekday. */
function dayTitle(i: number): string {
  const near = ['今天', '明天', '后天'][i]
  if (near) return near
  const [y, m, d] = wxData!.days[i]!.date.split('-').map(Number) as [number, number, number]
  const weekday = weekdayName({ y, m, d })
  return qnT(`周${weekday}`, EN_WD[weekday]!)
}

const chance = (rain: number | undefined) => html`<em>${rain !== undefined && `${Math.round(rain)}%`}</em>`

async function wxDetail(): Promise<void> {
  if (!wxData) return
  const { now, days, label } = wxData
  const row = ({ code, rain, low, high }: Forecast['days'][number], i: number): Markup =>
    html`<button data-tap="wxDay" data-i="${i}"><b>${dayTitle(i)}</b>${wxIco(code)}<span>${wxTxt(code)}</span>${chance(rain)}<em class="temps">${degrees(low)}–${degrees(high)}</em><i>›</i></button>`
  const wind = american() ? `${Math.round(now.wind / 1.609)} mph` : `${Math.round(now.wind)} km/h`
  const humidity = Math.round(now.humidity)
  const answer = await appDialog({
    type: 'info',
    title: '天气预报',
    message: html`<p class="wx-now"><b>${scaled(now.temp)}</b>\u3000${wxTxt(now.code)} · <span>${label}</span></p>
      <p class="note num">${qnT(`湿度 ${humidity}% · 风速 ${wind}`, `Humidity ${humidity}% · wind ${wind}`)}</p>
      <div class="wx-rows num">${days.slice(0, 4).map(row)}</div>
      <p class="note">点任意一天查看分时预报 · 数据 Open-Meteo（CC BY 4.0）· 仅发送约略坐标</p>`,
    cancelValue: false,
    buttons: [
      { label: '用我的位置', value: 'geo' },
      { label: '知道了', value: false, primary: true },
    ],
  })
  if (typeof answer === 'number') await wxHourly(answer)
  if (answer !== 'geo') return
  appToast(qnT('正在获取当前位置…', 'Getting your position…'))
  await wxLoad(true)
}

async function wxHourly(i: number): Promise<void> {
  const day = wxData?.days[i]
  if (!wxData || !day) return
  const { hours, hour, label } = wxData
  const present = i === 0 ? (hour ?? new Date().getHours()) : -1
  const rows = hours
    .filter(({ date }) => date === day.date)
    .map(at => {
      const now = at.hour === present
      return html`<div${now && html` class="now"`}><b>${two(at.hour)}:00${now && qnT(' ·今', ' · now')}</b>${wxIco(at.code)}<span>${wxTxt(at.code)}</span>${chance(at.rain)}<em class="temps">${degrees(at.temp)}</em></div>`
    })
  const answer = appDialog({
    type: 'info',
    title: `${qnT(dayTitle(i), dayTitleEn(i))} · ${qnT('分时预报', 'Hourly')}`,
    message: html`<div class="wx-rows wx-hours num">${rows}</div><p class="note"><span class="num">${day.date}</span> · ${qnT('逐小时', 'hour by hour')} · <span>${label}</span></p>`,
    cancelValue: false,
    buttons: [
      { label: '‹ 返回预报', value: 'back' },
      { label: '知道了', value: false, primary: true },
    ],
  })
  document.querySelector('.wx-hours .now')?.scrollIntoView({ block: 'center' })
  if ((await answer) === 'back') await wxDetail()
}

/** As a part of a title, which the page's texts do not know. */
const dayTitleEn = (i: number) => ['Today', 'Tomorrow', 'Day after'][i] ?? dayTitle(i)

actions('tap', {
  wxDetail,
  wxDay: ({ dataset }) => appDialogClose(Number(dataset.i)),
})
