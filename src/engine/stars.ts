/** The symbolic stars (神煞) of a chart: which fall on each pillar, and why. */
import { branchOf, isStem, nayin, type Pillar, pillarIndex, stemOf } from '../calendar/ganzhi.ts'
import { xunKong } from './cycle.ts'
import { BASIS, type Chart, CUSTOMS, type Hit, SEASONS, seasonOf } from './star_customs.ts'
import { type LookupRule, type ShenShaRule, type Tone, VARIANT_DEFAULTS } from './star_rule.ts'
import { RULES } from './star_rules.data.ts'

export interface ShenShaStar {
  id: string
  name: string
  tone: Tone
  /** How it was found, such as 日干甲→丑. */
  basis: string
}

export interface ShenShaOptions {
  /** Choices between schools, by the keys of `VARIANT_DEFAULTS`. */
  variants?: Readonly<Record<string, string>>
  /** Single rules on or off, by id. */
  enable?: Readonly<Record<string, boolean>>
  /** `all` turns the extra rules on. */
  tier?: string
  /** Ids of the stars that are listed first. */
  order?: readonly string[]
  /** Each star once a pillar. */
  dedupe?: boolean
  /** `F` for a woman; anything else counts as a man. */
  gender?: string
  /** Takes the place of the element of the year's nayin. */
  yearNayinWx?: string
}

export interface ShenShaResult {
  /** Stars of year, month, day and hour. */
  pillars: ShenShaStar[][]
  /** The two void branches of the year's and the day's pillar. */
  kongwang: { year: string; day: string }
  variants: Readonly<Record<string, string>>
}

export const QWShenSha = {
  calc,
  calcExtra,
  RULES,
  /** English names by rule id. */
  EN: Object.fromEntries(RULES.map(rule => [rule.id, rule.en])),
  TONE_EN: { 吉: 'Auspicious', 凶: 'Inauspicious', 中: 'Neutral' },
}

/** The stars of four pillars, year to hour. Throws when they are not four valid pillars. */
function calc(pillars: readonly string[], options: ShenShaOptions = {}): ShenShaResult {
  const chart = chartOf(natal(pillars), options)
  const found: Found[][] = [[], [], [], []]
  for (const rule of rulesOf(chart, options))
    for (const { at, basis } of hitsOf(rule, chart)) found[at]!.push({ rule, basis })
  return {
    pillars: found.map(list => {
      const stars = listed(list, options)
      return options.dedupe ? stars.filter((star, i) => stars.findIndex(({ id }) => id === star.id) === i) : stars
    }),
    kongwang: { year: kongOf(chart.pillars[0]!), day: kongOf(chart.pillars[2]!) },
    variants: chart.variants,
  }
}

/**
 * The stars that further pillars (luck, a year, another person's) take from a chart, a list for each; an invalid
 * pillar has none. Only what is looked up from the chart and can fall on most of its pillars counts here.
 */
function calcExtra(
  pillars: readonly string[],
  extras: readonly string[] = [],
  options: ShenShaOptions = {},
): ShenShaStar[][] {
  const own = natal(pillars)
  return extras.map(text => {
    const extra = text.trim()
    if (!isPillar(extra)) return []
    const chart = chartOf([...own, extra], options)
    const found: Found[] = []
    for (const rule of rulesOf(chart, options)) {
      if (!isLookup(rule) || rule.tgt.length < 3) continue
      for (const { basis } of lookUp(rule, chart, [4])) found.push({ rule, basis })
    }
    return listed(found, options)
  })
}

/** The element of a valid pillar's nayin. */
function nayinWx(pillar: string): string {
  return nayin(pillar).slice(-1)
}

/** The two void branches of a valid pillar: those that its ten days do not reach. */
function kongOf(pillar: string): string {
  return xunKong(pillar.charAt(0), pillar.charAt(1))
}

interface Found {
  rule: ShenShaRule
  basis: string
}

const isPillar = (text: string): text is Pillar => pillarIndex(text) >= 0
const isLookup = (rule: ShenShaRule): rule is LookupRule => 'basis' in rule

function natal(pillars: readonly string[]): Pillar[] {
  const trimmed = pillars.map(pillar => pillar.trim())
  if (trimmed.length !== 4 || !trimmed.every(isPillar)) throw new Error(`四柱干支不合法: ${pillars.join(' ')}`)
  return trimmed
}

function chartOf(pillars: readonly Pillar[], options: ShenShaOptions): Chart {
  return {
    pillars,
    gan: pillars.map(stemOf),
    zhi: pillars.map(branchOf),
    female: options.gender === 'F',
    nayin: options.yearNayinWx || nayinWx(pillars[0]!),
    variants: { ...VARIANT_DEFAULTS, ...options.variants },
  }
}

/** The rules that are on, each in the form that the chosen variants give it. */
function rulesOf(chart: Chart, { enable = {}, tier }: ShenShaOptions): ShenShaRule[] {
  return RULES.filter(rule => enable[rule.id] ?? (rule.tier !== 'ext' || tier === 'all')).map(rule => {
    if (!rule.vkey || !('forms' in rule)) return rule
    const chosen = Object.entries(rule.forms ?? {}).find(([value]) => value === chart.variants[rule.vkey!])
    return chosen ? ({ ...rule, ...chosen[1] } as ShenShaRule) : rule
  })
}

function hitsOf(rule: ShenShaRule, chart: Chart): Hit[] {
  const { pillars } = chart
  switch (rule.kind) {
    case 'gz':
      return rule.tgt
        .filter(at => rule.list.includes(pillars[at]!))
        .map(at => ({ at, basis: `${'年月日时'[at]}柱${pillars[at]}` }))
    case 'season': {
      const season = seasonOf(chart)
      return rule.tgt
        .filter(at => rule.tbl[season]!.includes(pillars[at]!))
        .map(at => ({ at, basis: `${SEASONS[season]}月·${'年月日时'[at]}柱${pillars[at]}` }))
    }
    case 'fn': {
      const hits = CUSTOMS[rule.fn](chart)
      return rule.fn === 'goujiao' || rule.fn === 'baihu' ? hits : merged(hits)
    }
    default:
      return lookUp(rule, chart, rule.tgt)
  }
}

function lookUp(rule: LookupRule, chart: Chart, targets: readonly number[]): Hit[] {
  const hits: Hit[] = []
  for (const key of rule.basis) {
    const { at: own, of, label } = BASIS[key]
    const char = chart[of][own]!
    const values = rule.tbl[char]
    if (!values) continue
    // Only a month's table leads to stems. There the month's own pillar counts like the others.
    const there = isStem(values) ? chart.gan : chart.zhi
    for (const at of targets) {
      if ((at !== own || rule.self || rule.kind === 'm2x') && values.includes(there[at]!))
        hits.push({ at, basis: `${label}${char}→${there[at]}` })
    }
  }
  return rule.dual && chart.variants.ganDual !== 'per' ? merged(hits) : hits
}

/** One hit a pillar, its reasons behind each other. */
function merged(hits: readonly Hit[]): Hit[] {
  const reasons = new Map<number, string>()
  for (const { at, basis } of hits) reasons.set(at, reasons.has(at) ? `${reasons.get(at)}；${basis}` : basis)
  return Array.from(reasons, ([at, basis]) => ({ at, basis }))
}

/** Stars asked for first in their order, the others behind them in the order of the table. */
function listed(found: Found[], { order = [] }: ShenShaOptions): ShenShaStar[] {
  const rank = (id: string) => (order.includes(id) ? order.indexOf(id) : order.length)
  return found
    .sort((a, b) => rank(a.rule.id) - rank(b.rule.id) || a.rule.ord - b.rule.ord)
    .map(({ rule: { id, name, tone }, basis }) => ({ id, name, tone, basis }))
}
