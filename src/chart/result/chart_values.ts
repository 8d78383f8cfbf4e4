/** From a chart to the values that its screens and documents show. */
import { gzPillarCol, ppYunOf, type TrueSolarResult } from '../../engine/birth_chart.ts'
import type { Gender } from '../../engine/chart_input.ts'
import { diShi, type Wx, wxOf } from '../../engine/elements.ts'
import { gzPalace } from '../../engine/palaces.ts'
import { ppDaYunObjs } from '../../engine/pillar_wrappers.ts'
import { ORDER } from '../../engine/profiles.ts'
import type { ShenShaStar } from '../../engine/stars.ts'
import { ppShenSha } from '../stars_card.ts'
import { ppHuLab, ppShenShaHu } from '../unknown_hour.ts'
import { ppPreYunOf } from './levels/pre_luck.ts'
import type { ElementCounts, ShownChartData, ShownExtra } from './shown_data.ts'

/** What a dated chart shows. */
export function datedChart({ core, solar, bj }: TrueSolarResult, gender: Gender, hu: boolean): ShownChartData {
  const gz4 = [...core.gz]
  const { gans, zhis } = apart(gz4)
  const luck = ppYunOf(core, gender)
  const daYun = ppDaYunObjs(luck)
  const palace = (body: boolean) => (hu ? ppHuLab() : gzPalace(gans[0]!, zhis[1]!, zhis[3]!, body))
  const stars = hu ? ppShenShaHu(gz4, gender) : ppShenSha(gz4, gender)
  return {
    ...common(gans, zhis, gender, hu),
    daYun,
    pre: ppPreYunOf(luck, daYun, hu ? '' : gz4[3]!),
    south: core.south,
    northMonth: core.gzNorth[1],
    ex: {
      ...pillarValues(gans, zhis, gender, stars, hu),
      gzMode: false,
      taiYuan: core.taiYuan,
      mingGong: palace(false),
      shenGong: palace(true),
      yunR: luck,
      solar,
      civ: core.legacy ? bj : core.clock,
    },
  }
}

/** What a chart shows of which only the pillars are known. */
export function pillarsChart(gans: readonly string[], zhis: readonly string[], gender: Gender): ShownChartData {
  const stars = ppShenSha(together(gans, zhis), gender)
  return {
    ...common(gans, zhis, gender, false),
    daYun: [],
    south: false,
    northMonth: '',
    ex: {
      ...pillarValues(gans, zhis, gender, stars, false),
      gzMode: true,
      taiYuan: '',
      mingGong: '',
      shenGong: '',
      yunR: null,
      solar: null,
      civ: null,
    },
  }
}

function common(gans: readonly string[], zhis: readonly string[], gender: Gender, hu: boolean) {
  return { dayGan: gans[2]!, gans, zhis, gender, hu, pre: null, gz4: together(gans, zhis) }
}

const apart = (pillars: readonly string[]) => ({
  gans: pillars.map(pillar => pillar.charAt(0)),
  zhis: pillars.map(pillar => pillar.charAt(1)),
})
const together = (gans: readonly string[], zhis: readonly string[]) => gans.map((stem, i) => stem + zhis[i]!)

type PillarValues = Omit<ShownExtra, 'gzMode' | 'taiYuan' | 'mingGong' | 'shenGong' | 'yunR' | 'solar' | 'civ'>

function pillarValues(
  gans: readonly string[],
  zhis: readonly string[],
  gender: Gender,
  ssArr: readonly (readonly ShenShaStar[])[],
  hu: boolean,
): PillarValues {
  const columns = gans.map((stem, i) => gzPillarCol(gans[2]!, stem, zhis[i]!))
  const known = hu ? 3 : 4
  const cnt = countElements([...gans.slice(0, known), ...zhis.slice(0, known)])
  return {
    mainStar: columns.map(({ main }, i) => (i === 2 ? (gender ? '元男' : '元女') : main)),
    hide: columns.map(column => column.hide),
    hideStar: columns.map(column => column.hideStar),
    xingYun: columns.map(column => column.xingYun),
    ziZuo: gans.map((stem, i) => diShi(stem, zhis[i]!)),
    kong: columns.map(column => column.kong),
    nayin: columns.map(column => column.nayin),
    ssArr,
    cnt,
    ...extremes(cnt),
  }
}

/** How often each element occurs among stems and branches. */
export function countElements(chars: readonly string[]): ElementCounts {
  const counts = { 木: 0, 火: 0, 土: 0, 金: 0, 水: 0 }
  for (const char of chars) {
    const wx = wxOf(char)
    if (wx) counts[wx]++
  }
  return counts
}

/** The strongest and the weakest element; of equal ones the earlier is the stronger. */
export function extremes(counts: ElementCounts): { dom: Wx; weak: Wx } {
  const [dom, , , , weak] = [...ORDER].sort((a, b) => counts[b] - counts[a]) as [Wx, Wx, Wx, Wx, Wx]
  return { dom, weak }
}
