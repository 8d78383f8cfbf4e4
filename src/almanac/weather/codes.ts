/** What the weather is called and how it is drawn, by WMO code. */
import { html, type Markup, raw } from '../../base/html.ts'
import { qnEn } from '../../i18n/lang.ts'

const WMO_TXT: Readonly<Record<number, string>> = {
  0: '晴',
  1: '基本晴',
  2: '多云',
  3: '阴',
  45: '雾',
  48: '雾凇',
  51: '毛毛雨',
  53: '小雨',
  55: '细雨',
  56: '冻雨',
  57: '冻雨',
  61: '小雨',
  63: '中雨',
  65: '大雨',
  66: '冻雨',
  67: '冻雨',
  71: '小雪',
  73: '中雪',
  75: '大雪',
  77: '霰',
  80: '阵雨',
  81: '强阵雨',
  82: '暴雨',
  85: '阵雪',
  86: '强阵雪',
  95: '雷阵雨',
  96: '雷雨冰雹',
  99: '强雷暴',
}

/** From a code to a code. */
const ENGLISH: readonly (readonly [from: number, to: number, text: string])[] = [
  [0, 0, 'Clear'],
  [1, 1, 'Mainly clear'],
  [2, 2, 'Partly cloudy'],
  [3, 3, 'Overcast'],
  [45, 45, 'Fog'],
  [48, 48, 'Fog'],
  [51, 57, 'Drizzle'],
  [61, 67, 'Rain'],
  [71, 77, 'Snow'],
  [80, 82, 'Showers'],
  [85, 86, 'Snow showers'],
  [95, Number.POSITIVE_INFINITY, 'Thunderstorm'],
]

export function wxTxt(code: number): string {
  const text = qnEn() ? ENGLISH.find(([from, to]) => code >= from && code <= to)?.[2] : WMO_TXT[code]
  return text ?? '—'
}

const CLOUD = '<path d="M7 16a4.5 4.5 0 1 1 .9-8.9 5.5 5.5 0 0 1 10.5 1.6A3.7 3.7 0 0 1 17.6 16Z"/>'
const ICONS = {
  sun: '<circle cx="12" cy="12" r="4"/><path d="M12 3v2M12 19v2M3 12h2M19 12h2M5.6 5.6 7 7M17 17l1.4 1.4M5.6 18.4 7 17M17 7l1.4-1.4"/>',
  cloud: CLOUD.replace('M7 16', 'M7 18').replace('17.6 16Z', '17.6 18Z'),
  fog: '<path d="M4 8h16M6 12h12M4 16h16"/>',
  snow: `${CLOUD}<path d="M8 20h.01M12 19h.01M16 20h.01M10 22.5h.01M14 22.5h.01"/>`,
  storm: `${CLOUD}<path d="m12.5 15-2.5 4h4l-2.5 4"/>`,
  rain: `${CLOUD}<path d="m8.5 19-1 3M12.5 19l-1 3M16.5 19l-1 3"/>`,
}

export function wxIco(code: number): Markup {
  return html`<svg class="ico" viewBox="0 0 24 24" aria-hidden="true" focusable="false">${raw(ICONS[kindOf(code)])}</svg>`
}

function kindOf(code: number): keyof typeof ICONS {
  if (code === 0 || code === 1) return 'sun'
  if (code === 2 || code === 3) return 'cloud'
  if (code === 45 || code === 48) return 'fog'
  if ((code >= 71 && code <= 77) || code === 85 || code === 86) return 'snow'
  return code >= 95 ? 'storm' : 'rain'
}

/** Who has set up their phone for the United States reads Fahrenheit and miles. */
export const american = () => /-US\b/.test(navigator.language)

/** A temperature: 4°, −5°. */
export const degrees = (temp: number) => `${Math.round(american() ? temp * 1.8 + 32 : temp)}°`.replace('-', '−')
