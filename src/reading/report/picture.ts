/**
 * The chart picture: a woodcut whose shapes grow with the elements. Full shapes, parted by cuts of sky.
 * 600 × 340; what stands where: pine on the bank, hills across, moon and sun between the day seal and the pillars, water
 * below.
 */
import { html, type Markup } from '../../base/html.ts'
import { WX_COLOR, type Wx } from '../../engine/elements.ts'
import type { BaojieAnalysis } from '../analyze.ts'
import type { Voice } from './voice.ts'

const BARK = '#3E4A3A'
/** Cuts, mist and foam: the paper. */
const PAPER = '#F6F0E4'
const BANK = '#9A7F57'
/** The climate of the birth month shows at the hills alone. */
const GLOW = { 偏寒: '#9DB6C6', 偏燥: '#E9B27A', 平和: '#D9C794' }
/** Letters in the page's colours, which are readable by night too. */
const INK: Readonly<Record<Wx, string>> = {
  木: 'var(--wood,#24774B)',
  火: 'var(--fire,#BB3628)',
  土: 'var(--earth,#7E5539)',
  金: 'var(--metal,#8A6200)',
  水: 'var(--water,#266898)',
}
const FONT = "'Songti SC','Noto Serif CJK SC',serif"

/** A path: the numbers in it with one decimal at most. */
function path(texts: TemplateStringsArray, ...values: number[]): string {
  return texts.reduce((all, text, i) => all + Math.round(values[i - 1]! * 10) / 10 + text)
}

const fill = (d: string, color: string, opacity = 1) =>
  html`<path d="${d}" fill="${color}"${opacity < 1 && html` opacity="${opacity}"`}/>`
const stroke = (d: string, color: string, width: number, opacity = 1) =>
  html`<path d="${d}" fill="none" stroke="${color}" stroke-width="${path`${width}`}" stroke-linecap="round"${opacity < 1 && html` opacity="${opacity}"`}/>`

const times = (n: number, draw: (k: number) => Markup) => Array.from({ length: n }, (_, k) => draw(k))

export function mingXiangSvg(read: BaojieAnalysis, voice: Voice): Markup {
  const { dist, tiaohou, strength } = read
  const grown = (wx: Wx) => Math.min(1, dist.weight[wx] / 4)
  const [earth, water, wood, fire, metal] = [grown('土'), grown('水'), grown('木'), grown('火'), grown('金')]
  const seen = (size: number) => size > 0.04
  const glow = GLOW[tiaohou?.qi ?? '平和']
  const id = `mx${Math.round(strength.score * 100 + 5000)}`
  return html`<svg viewBox="0 0 600 340" width="100%" xmlns="http://www.w3.org/2000/svg" role="img" aria-label="${voice.t('命象图', 'The chart as a landscape')}"><defs><linearGradient id="${id}" x1="0" y1="0" x2="0" y2="1"><stop offset=".15" stop-color="${glow}" stop-opacity="0"/><stop offset=".6" stop-color="${glow}" stop-opacity=".7"/></linearGradient></defs><rect y="60" width="600" height="280" fill="url(#${id})"/>${[
    seen(fire) && sun(fire, earth),
    seen(metal) && moon(metal),
    hills(earth),
    seen(water) && river(water),
    seen(wood) && pine(wood),
    inscription(read, voice),
  ]}</svg>`
}

/** It stands behind the hills. */
function sun(fire: number, earth: number): Markup {
  return html`<circle cx="372" cy="${path`${150 - 26 * earth - 8 * fire}`}" r="${path`${20 + 34 * fire}`}" fill="${WX_COLOR.火}"/>`
}

function moon(metal: number): Markup {
  const r = 13 + 21 * metal
  const at = (degrees: number) => {
    const angle = (degrees * Math.PI) / 180
    return path`${252 + r * Math.cos(angle)} ${76 + r * Math.sin(angle)}`
  }
  const [top, bottom] = [at(-78), at(42)]
  const arcs = [path`A${r} ${r} 0 1 0 `, path`A${r * 0.9} ${r * 0.9} 0 1 1 `]
  return fill(`M${top}${arcs[0]}${bottom}${arcs[1]}${top}Z`, WX_COLOR.金)
}

/** Three ranges; the more earth, the higher they are. */
function hills(earth: number): Markup {
  const e = 26 + 84 * earth
  const far = path`M0 ${212 - e * 0.1}C60 ${206 - e * 0.5} 96 ${204 - e * 0.9} 140 ${206 - e * 0.86}C196 ${210 - e * 0.8} 214 ${214 - e * 0.18} 282 ${214 - e * 0.2}C346 ${214 - e * 0.22} 402 ${206 - e * 0.64} 452 ${206 - e * 0.62}C512 ${206 - e * 0.6} 540 ${214 - e * 0.2} 600 ${210 - e * 0.26}V340H0Z`
  const near = path`M0 ${244 - e * 0.3}C70 ${240 - e * 0.1} 150 ${252 - e * 0.02} 226 ${244 - e * 0.22}C300 ${236 - e * 0.44} 330 ${232 - e * 0.62} 384 ${236 - e * 0.5}C440 ${242 - e * 0.36} 500 ${250 - e * 0.06} 600 ${240 - e * 0.2}V340H0Z`
  const slopes = times(2 + Math.round(4 * earth), k => {
    const side = k % 2 ? 1 : -1
    const [x, y] = [352 + side * (10 + 15 * k), 240 - e * (0.46 - 0.035 * k) + 2 * k]
    return stroke(path`M${x} ${y}q${side * 10} ${10 + e * 0.1} ${side * 26} ${14 + e * 0.14}`, PAPER, 1.6, 0.75)
  })
  const mist = path`M430 ${212 - e * 0.28}h118M470 ${221 - e * 0.28}h104M212 ${214 - e * 0.12}h64`
  return html`${fill(far, WX_COLOR.土, 0.3)}${fill(near, WX_COLOR.土, 0.46)}${slopes}${stroke(mist, PAPER, 5, 0.8)}${fill('M0 282C90 262 170 270 260 286S470 300 600 280V340H0Z', WX_COLOR.土, 0.72)}`
}

/** The more water, the wider; the bank is where the pine stands. */
function river(water: number): Markup {
  const y = 322 - 50 * water
  const waves = times(1 + Math.round(4 * water), k =>
    stroke(path`M${k % 2 ? -20 : 0} ${y + 9 + 9.5 * k}` + 'q10 -5 20 0t20 0'.repeat(16), PAPER, 1.5, 0.6),
  )
  const bank = path`M0 ${Math.min(274, y - 8 * water - 3)}C60 ${Math.min(266, y - 10 * water - 6)} 130 268 190 284S276 322 318 340H0Z`
  return html`${fill(path`M0 ${y}q75 ${-8 * water - 3} 150 0t150 0 150 0 150 0V340H0Z`, WX_COLOR.水)}${waves}${fill(bank, BANK)}`
}

const TRUNK =
  'M-9 4C-6 -30 -26 -50 -17 -78C-8 -104 12 -112 5 -142L-3 -172L0 -172L12 -142C22 -108 4 -96 -3 -74C-9 -50 6 -30 9 4Z'
const BRANCHES = 'M-12 -80L-50 -92M4 -104L54 -112M6 -136L-40 -146'
/** Middle of the lower edge, and half the width. */
const PADS = [
  [-2, -170, 34],
  [-46, -142, 30],
  [56, -108, 34],
  [-58, -88, 32],
  [34, -146, 26],
  [72, -86, 20],
  [-30, -116, 18],
] as const

function pine(wood: number): Markup {
  const scale = 0.52 + 0.56 * wood
  const placed = (d: string) =>
    d.replace(/(-?\d+) (-?\d+)/g, (_, x, y) => path`${152 + Number(x) * scale} ${290 + Number(y) * scale}`)
  const pads = PADS.slice(0, 4 + Math.round(3 * wood)).map(([x, y, r]) =>
    needles(152 + x * scale, 290 + y * scale, r * scale),
  )
  return html`${fill(placed(TRUNK), BARK)}${stroke(placed(BRANCHES), BARK, 3.6 * scale)}${pads}`
}

/** Round above, nearly flat below, three cuts in it. */
function needles(x: number, y: number, r: number): Markup {
  const h = r * 0.62
  const cuts = [-0.5, 0, 0.5].map(
    k => path`M${x + k * r * 0.5} ${y - h * 0.16}L${x + k * r * 1.15} ${y - h * (0.74 - Math.abs(k) * 0.25)}`,
  )
  return html`${fill(path`M${x - r} ${y}a${r} ${h} 0 0 1 ${2 * r} 0q${-r} ${r * 0.2} ${-2 * r} 0Z`, WX_COLOR.木)}${stroke(cuts.join(''), PAPER, 1.6)}`
}

/** The pillars from year to hour, and the day master as a seal. */
function inscription({ pillars, day }: BaojieAnalysis, voice: Voice): Markup {
  const letter = (char: string, wx: Wx | '', x: number, y: number) =>
    html`<text x="${x}" y="${y}" text-anchor="middle" font-size="25" font-weight="600" font-family="${FONT}" style="fill:${wx ? INK[wx] : 'var(--ink-soft,#888)'}">${char}</text>`
  const columns = pillars.map(({ gan, zhi, ganWx, zhiWx }, i) => {
    const x = 468 + 34 * i
    return html`${letter(gan, ganWx, x, 46)}${letter(zhi, zhiWx, x, 74)}`
  })
  return html`${columns}<rect x="22" y="22" width="44" height="44" rx="5" fill="${day.color}"/><text x="44" y="53" text-anchor="middle" font-size="27" font-weight="600" font-family="${FONT}" fill="#fff">${day.gan}</text><text x="22" y="90" font-size="19" font-family="${FONT}" style="fill:var(--ink-soft,#4A453D)">${voice.t('日主·', '')}${voice.master(day)}</text>`
}
