/**
 * The brand's launch screen: what the app shows while it gets ready. The script behind the page's first markup puts it
 * on and keeps it going by itself; it leaves at the latest when its time is up, and at once when the app is ready, a tap
 * skips it, or the phone has asked for something else (`window.qwBrandEnd`).
 */
import { QW_JQ_EN, QW_JQ_NAMES } from '../../calendar/terms.ts'
import { brandTexts } from '../../i18n/brand_choice.ts'
import { QW_BRAND_DEF } from '../../i18n/brand_texts.ts'
import { termBySun } from '../palette.ts'
import type { LaunchRecord } from './decision.ts'

export type LaunchEnd = 'time' | 'ready' | 'skip' | 'back' | 'route'

const root = document.documentElement
const LANGS = ['zh', 'tw', 'en']
const DAY = 86_400_000

/** The element of the season: of earth are the last 18 days before the next one. 0 is wood, 4 water. */
export function qwBrandWx(now: number): number {
  const season = (ms: number) => Math.floor(termBySun(ms) / 6)
  return season(now + 18 * DAY) === season(now) ? [0, 1, 3, 4][season(now)]! : 2
}

/** Dark or light, as the page is. */
function dark(): boolean {
  const theme = root.getAttribute('data-theme')
  return theme ? theme === 'dark' : matchMedia('(prefers-color-scheme:dark)').matches
}

/** A branch, a flame, two mountains, a crescent, three waves. */
const QW_BRAND_PT = [
  'M60 190Q90 110 70 20M78 120Q120 100 150 50M80 80Q50 70 30 40',
  'M100 190C40 180 40 120 80 90C80 60 100 40 100 10C130 60 170 100 150 150Q140 185 100 190Z',
  'M0 180L70 60L120 150L150 100L200 180',
  'M140 20A85 85 0 1 0 180 150A70 70 0 1 1 140 20Z',
  'M0 70Q25 40 50 70T100 70T150 70T200 70M0 115Q25 85 50 115T100 115T150 115T200 115M0 160Q25 130 50 160T100 160T150 160T200 160',
]
const DOTS = ['#2E8B57', '#C0392B', '#8B6B3D', '#C49A3A', '#2D6E9E']

/** The five elements as a row of dots. */
function qwWxRowSvg(height = 18): string {
  const dots = DOTS.map((colour, i) => `<circle cx="${46 + 110 * i}" cy="46" r="46" fill="${colour}"/>`)
  return `<svg class="lb-dots" viewBox="0 0 532 92" width="${Math.round((height * 5320) / 92) / 10}" height="${height}">${dots.join('')}</svg>`
}

/** The present term and the element of its season, in a language: "冬至 · 水". */
function qwBrandJq(now: number, at: number): string {
  const term = termBySun(now)
  const name = at === 2 ? QW_JQ_EN[term]! : QW_JQ_NAMES[term]!
  const plain = [name, (at === 2 ? 'Wood Fire Earth Metal Water' : '木 火 土 金 水').split(' ')[qwBrandWx(now)]].join(
    ' · ',
  )
  return at === 1 ? plain.replace(/[惊谷满种处]/g, one => '驚穀滿種處'['惊谷满种处'.indexOf(one)]!) : plain
}

function el(name: string, cls: string, text = ''): HTMLElement {
  const made = document.createElement(name)
  made.className = cls
  made.textContent = text
  return made
}

/** The slogan in one line, or in up to two columns whose characters come one after the other. */
function sloganLines(slogan: string, english: boolean): string[] {
  return english
    ? [slogan]
    : slogan
        .split(/[，,、；;\s]+/)
        .filter(Boolean)
        .slice(0, 2)
}

/** Puts the screen on the page, with what the site and the device say about it. */
function qwBrandDress(record: LaunchRecord, brand: unknown, language: string | null): HTMLElement {
  const { ms, skip, t0 } = record
  const lang = record.lang || language || 'zh'
  const at = Math.max(LANGS.indexOf(lang), 0)
  const english = at === 2
  const night = dark()
  const style = record.style === 'd' ? (night ? 'b' : 'a') : record.style
  const still = matchMedia('(prefers-reduced-motion:reduce)').matches
  const texts = brandTexts(brand, lang)
  const text = (key: 'name' | 'slogan' | 'maker') => texts?.[key] ?? QW_BRAND_DEF[key][at]!
  // what has less time moves faster
  const speed = still ? 0 : ms < 1200 ? Math.max(0.5, (ms - 250) / 950) : 1
  const comes = <E extends HTMLElement | SVGElement>(part: E, delay: number, duration: number): E => {
    part.style.animation = `lb-in ${duration * speed}ms ${delay * speed}ms both`
    return part
  }

  const screen = el('div', `qw-raw lb-${style}${night ? ' dark' : ''}${english ? ' en' : ''}`)
  screen.id = 'qw-brand'
  const wx = qwBrandWx(t0)
  screen.dataset.wx = String(wx)
  const ground = comes(el('div', 'lb-bg'), 100, 200)
  if (style === 'e') ground.innerHTML = `<svg viewBox="0 0 200 200"><path d="${QW_BRAND_PT[wx]}"/></svg>`
  const middle = el('div', 'lb-main')
  const eye = document.querySelector('.eye')!.cloneNode(true) as SVGElement
  middle.append(eye)
  const foot = el('div', 'lb-foot')
  foot.innerHTML = qwWxRowSvg({ b: 12, c: 15, f: 13 }[style])
  for (const dot of Array.from(foot.querySelectorAll('circle'))) comes(dot, 300, 200)
  screen.append(ground, middle, foot)
  if (style !== 'f') {
    middle.append(comes(el('b', 'lb-name', text('name').slice(0, 24)), 120, 380))
    const slogan = el('p', text('slogan').length > 32 ? 'lb-say long' : 'lb-say')
    let count = 0
    sloganLines(text('slogan'), english).forEach((line, i) => {
      const row = el('span', '')
      for (const part of english ? [line] : Array.from(line)) {
        const byOne = style === 'b' && !english
        row.append(comes(el('i', '', part), byOne ? 400 + 45 * count++ : 300 + 120 * i, byOne ? 220 : 300))
      }
      slogan.append(row)
    })
    middle.append(slogan)
    if (style === 'e') foot.prepend(comes(el('p', 'lb-term', qwBrandJq(t0, at)), 560, 300))
    foot.append(comes(el('small', '', text('maker')), 420, 300))
  }
  if (skip) screen.append(comes(el('button', 'lb-skip', ['跳过', '跳過', 'Skip'][at]), 200, 200))
  document.body.append(screen)

  const fliesIn = 'ae'.includes(style) && !english
  if (!still && style !== 'f') moveEye(eye, fliesIn, speed)
  return screen
}

/** The eye opens large in the middle and finds its place beside the name. */
function moveEye(eye: SVGElement, fliesIn: boolean, speed: number): void {
  const { left, top, width, height } = eye.getBoundingClientRect()
  if (!width || !eye.animate) return
  const [x, y] = [window.innerWidth / 2 - left - width / 2, window.innerHeight / 2 - top - height / 2]
  const middle = (size: number) => `translate(${x}px,${y}px) scale(${(size * 112) / width})`
  const path = fliesIn
    ? [
        { transform: middle(1), opacity: 1 },
        { transform: middle(1), opacity: 1, offset: 0.08 },
        { transform: middle(0.92), opacity: 0, offset: 0.25 },
        { transform: 'scale(1.18)', opacity: 0, offset: 0.75 },
        { transform: 'none', opacity: 1 },
      ]
    : [{ transform: middle(1) }, { transform: 'none' }]
  eye.animate(path, { duration: (fliesIn ? 800 : 380) * speed, delay: fliesIn ? 0 : 120 * speed, fill: 'backwards' })
}

const FADE = 250

/** Shows the screen, and lets it end by itself. */
export function startLaunch(record: LaunchRecord, brand: unknown, language: string | null): void {
  let screen: HTMLElement | undefined
  let timer = 0
  const end = (how: LaunchEnd): boolean => {
    if (!root.classList.contains('qw-brand-on') || timer < 0) return false
    // who looks at a preview sees all of it
    if (how === 'ready' && record.pv) return false
    clearTimeout(timer)
    timer = -1
    if (how !== 'time') screen?.classList.add('lb-end')
    document.removeEventListener('keydown', onKey, true)
    setTimeout(
      () => {
        root.classList.remove('qw-brand-on')
        screen?.remove()
      },
      how === 'time' ? 30 : 210,
    )
    return true
  }
  const onKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' && event.key !== 'Esc') return
    event.stopPropagation()
    end('back')
  }
  window.qwBrandEnd = end
  const still = matchMedia('(prefers-reduced-motion:reduce)').matches
  const out = Math.max(0, (still ? Math.min(record.ms, 1000) : record.ms) - FADE)
  timer = window.setTimeout(() => end('time'), Math.max(0, record.t0 + out + FADE - Date.now()))
  document.addEventListener('keydown', onKey, true)
  screen = qwBrandDress(record, brand, language)
  screen.style.animation = `lb-out ${FADE}ms ${Math.max(0, record.t0 + out - Date.now())}ms both`
  screen.addEventListener('click', event => {
    event.stopPropagation()
    if (record.skip) end('skip')
  })
}
