/** The stars whose rule is more than a lookup, and the chart that every rule is held against. */
import type { Branch, Pillar, Stem } from '../calendar/ganzhi.ts'
import { diShi, GAN_YY } from './elements.ts'
import { type BasisKey, branchAfter, type CustomName, table, type VariantKey } from './star_rule.ts'

export interface Chart {
  /** Year, month, day, hour; a fifth pillar is one that is checked against them. */
  pillars: readonly Pillar[]
  gan: readonly Stem[]
  zhi: readonly Branch[]
  female: boolean
  /** Element of the year's nayin. */
  nayin: string
  variants: Readonly<Record<VariantKey, string>>
}

/** A star falls on a pillar, and why. */
export interface Hit {
  at: number
  basis: string
}

/** Where a basis stands in the chart, and its name in the reasons. */
export const BASIS: Readonly<Record<BasisKey, { at: number; of: 'gan' | 'zhi'; label: string }>> = {
  yg: { at: 0, of: 'gan', label: '年干' },
  mg: { at: 1, of: 'gan', label: '月干' },
  dg: { at: 2, of: 'gan', label: '日干' },
  hg: { at: 3, of: 'gan', label: '时干' },
  yz: { at: 0, of: 'zhi', label: '年支' },
  mz: { at: 1, of: 'zhi', label: '月令' },
  dz: { at: 2, of: 'zhi', label: '日支' },
  hz: { at: 3, of: 'zhi', label: '时支' },
}

/** Spring 0 to winter 3, by the month's branch. */
export function seasonOf(chart: Chart): number {
  return ['寅卯辰', '巳午未', '申酉戌', '亥子丑'].findIndex(branches => branches.includes(chart.zhi[1]!))
}
export const SEASONS = '春夏秋冬'

const NATAL = [0, 1, 2, 3]
/** Month, day and hour. */
const LATER = [1, 2, 3]

/** Every target, except the basis itself, whose branch is the one that `next` gives for the branch of the basis. */
function from(chart: Chart, key: BasisKey, next: (branch: Branch) => string | undefined, targets = NATAL): Hit[] {
  const { at: own, label } = BASIS[key]
  const branch = chart.zhi[own]!
  const wanted = next(branch)
  return targets
    .filter(at => at !== own && chart.zhi[at] === wanted)
    .map(at => ({ at, basis: `${label}${branch}→${wanted}` }))
}
const after = (count: number) => (branch: Branch) => branchAfter(branch, count)

/** 学堂 is where the year's element is born, 词馆 where it takes office; the day stem has a pillar of its own for each. */
const STUDY = {
  学堂: {
    stage: '长生',
    nayin: table('金→巳 木→亥 水土→申 火→寅'),
    pillar: table('甲→己亥 乙→壬午 丙→丙寅 丁→丁酉 戊→戊寅 己→己酉 庚→辛巳 辛→甲子 壬→甲申 癸→乙卯'),
  },
  词馆: {
    stage: '临官',
    nayin: table('金→申 木→寅 水土→亥 火→巳'),
    pillar: table('甲→庚寅 乙→辛卯 丙→乙巳 丁→戊午 戊→丁巳 己→庚午 庚→壬申 辛→癸酉 壬→癸亥 癸→壬戌'),
  },
}

function study(chart: Chart, name: keyof typeof STUDY): Hit[] {
  const { stage, nayin, pillar: own } = STUDY[name]
  const { pillars, zhi, variants } = chart
  const day = chart.gan[2]!
  const hits: Hit[] = []
  for (const at of LATER) {
    if (zhi[at] === nayin[chart.nayin]) hits.push({ at, basis: `年纳音${chart.nayin}→${zhi[at]}` })
    else if (variants.xuetang === 'nayin_zheng' && pillars[at] === own[day])
      hits.push({ at, basis: `日干${day}正${name}${pillars[at]}` })
    else if (variants.xuetang === 'nayin_dg' && diShi(day, zhi[at]!) === stage)
      hits.push({ at, basis: `日干${day}→${zhi[at]}` })
  }
  return hits
}

const WONDERS = [
  ['天上三奇', '甲戊庚'],
  ['地下三奇', '乙丙丁'],
  ['人中三奇', '壬癸辛'],
] as const

/** Stems of virtue and of grace, by the trine of the month. */
const VIRTUE = table('申子辰→壬癸戊己 寅午戌→丙丁 巳酉丑→庚辛 亥卯未→甲乙')
const GRACE = table('申子辰→丙辛甲己 寅午戌→戊癸 巳酉丑→乙庚 亥卯未→丁壬')

const EMBRACING = ['癸亥癸丑', '癸丑癸亥', '丁巳丁未', '己未己巳', '戊辰戊午']

/** Across from the general star of the trine. */
const TIGER = table('申子辰→午 寅午戌→子 巳酉丑→卯 亥卯未→酉')

const CHILD_SEASON = ['寅子', '卯未辰', '寅子', '卯未辰']
const CHILD_NAYIN = table('金木→午卯 水火→酉戌 土→辰巳')

export const CUSTOMS: Readonly<Record<CustomName, (chart: Chart) => Hit[]>> = {
  xuetang: chart => study(chart, '学堂'),
  ciguan: chart => study(chart, '词馆'),

  sanqi({ gan, variants }) {
    const stems = gan.slice(0, 4)
    const forward = stems.join('')
    const backward = stems.reverse().join('')
    const found = WONDERS.find(([, set]) =>
      variants.sanqi === 'loose'
        ? Array.from(set).every(stem => forward.includes(stem))
        : forward.includes(set) || backward.includes(set),
    )
    return found ? [{ at: 2, basis: found.join('') }] : []
  },

  dexiu({ gan, zhi }) {
    const month = zhi[1]!
    const virtue = VIRTUE[month]!
    const grace = GRACE[month]!
    if (!gan.some(stem => virtue.includes(stem)) || !gan.some(stem => grace.includes(stem))) return []
    return NATAL.filter(at => (virtue + grace).includes(gan[at]!)).map(at => ({
      at,
      basis: `${month}月德${virtue}秀${grace}`,
    }))
  },

  yuanchen(chart) {
    const yang = GAN_YY[chart.gan[0]!] === 1
    const who = `${yang ? '阳' : '阴'}年${chart.female ? '女' : '男'}·`
    const hits = from(chart, 'yz', after(yang !== chart.female ? 7 : 5), LATER)
    return hits.map(({ at, basis }) => ({ at, basis: who + basis }))
  },

  goujiao({ zhi }) {
    const year = zhi[0]!
    return LATER.flatMap(at => {
      const side = zhi[at] === branchAfter(year, 3) ? '前三' : zhi[at] === branchAfter(year, -3) ? '后三' : ''
      return side ? [{ at, basis: `年支${year}${side}→${zhi[at]}` }] : []
    })
  },

  gonglu({ pillars }) {
    const [, , day, hour] = pillars
    return EMBRACING.includes(`${day}${hour}`) ? [{ at: 2, basis: `日${day}时${hour}拱禄` }] : []
  },

  baihu(chart) {
    const across = (branch: Branch) => TIGER[branch]
    switch (chart.variants.baihu) {
      case 'sanhe_d':
        return from(chart, 'dz', across)
      case 'sanhe_m':
        return from(chart, 'mz', across)
      case 'sanhe_yd':
        return [...from(chart, 'yz', across), ...from(chart, 'dz', across)]
      case 'chong_y':
        return from(chart, 'yz', after(6), LATER)
      case 'sui8':
        return from(chart, 'yz', after(8), LATER)
      case 'dz2':
        return from(chart, 'dz', after(2))
      default:
        return from(chart, 'yz', across)
    }
  },

  gejiao(chart) {
    switch (chart.variants.gejiao) {
      case 'dz2_all':
        return from(chart, 'dz', after(2))
      case 'mz2_h':
        return from(chart, 'mz', after(2), [3])
      case 'dh2':
        return [...from(chart, 'dz', after(2), [3]), ...from(chart, 'hz', after(2), [2])]
      default:
        return from(chart, 'dz', after(2), [3])
    }
  },

  tianluo({ zhi, nayin, variants }) {
    const hits: Hit[] = []
    if (variants.tianluo !== 'nayin') {
      for (const key of ['yz', 'dz'] as const) {
        const { at: own, label } = BASIS[key]
        for (const at of NATAL) {
          if (at !== own && ['戌亥', '亥戌', '辰巳', '巳辰'].includes(`${zhi[own]}${zhi[at]}`))
            hits.push({ at, basis: `${label}${zhi[own]}见${zhi[at]}` })
        }
      }
    }
    const net = nayin === '火' ? '戌亥' : nayin === '水' || nayin === '土' ? '辰巳' : ''
    if (variants.tianluo !== 'pair' && net.includes(zhi[2]!))
      hits.push({ at: 2, basis: `年纳音${nayin}·日支${zhi[2]}` })
    return hits
  },

  tongzi(chart) {
    const season = seasonOf(chart)
    return [2, 3].flatMap(at => {
      const branch = chart.zhi[at]!
      if (CHILD_SEASON[season]!.includes(branch)) return [{ at, basis: `${SEASONS[season]}月见${branch}` }]
      return CHILD_NAYIN[chart.nayin]!.includes(branch) ? [{ at, basis: `年纳音${chart.nayin}见${branch}` }] : []
    })
  },
}
