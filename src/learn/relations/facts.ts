/** What belongs to each stem and branch. */
import { BRANCHES, type Branch, branchIndex, type Stem, stemIndex } from '../../calendar/ganzhi.ts'
import { QW_JQ_EN } from '../../calendar/terms.ts'
import type { Wx } from '../../engine/elements.ts'
import { qnT } from '../../i18n/lang.ts'

export const GAN_FANG: Readonly<Record<Stem, string>> = {
  甲: '东',
  乙: '东',
  丙: '南',
  丁: '南',
  戊: '中',
  己: '中',
  庚: '西',
  辛: '西',
  壬: '北',
  癸: '北',
}

/** Season and nature of an element. */
export const GAN_JI: Readonly<Record<Wx, string>> = {
  木: '春·生发',
  火: '夏·炎上',
  土: '四季·中和',
  金: '秋·收敛',
  水: '冬·闭藏',
}

export interface BranchFacts {
  readonly sx: string
  readonly fang: string
  readonly shi: string
  /** The month and the solar terms that it lies between. */
  readonly yue: string
}

/** The month of a branch in English; that of 寅 begins spring. */
function englishMonth(branch: number): string {
  const month = (branch + 10) % 12
  const season = ['spring', 'summer', 'autumn', 'winter'][Math.floor(month / 3)]
  const [from, to] = [month * 2, (month * 2 + 2) % 24].map(term => QW_JQ_EN[term])
  return `${['Early', 'Mid', 'Late'][month % 3]} ${season}, ${from} to ${to}`
}

/** Animal, direction, hours and month of each branch. */
export const ZHI_INFO = new Map<Branch, BranchFacts>(
  `
鼠 正北 23–01 仲冬·大雪—小寒
牛 东北 01–03 季冬·小寒—立春
虎 东北 03–05 孟春·立春—惊蛰
兔 正东 05–07 仲春·惊蛰—清明
龙 东南 07–09 季春·清明—立夏
蛇 东南 09–11 孟夏·立夏—芒种
马 正南 11–13 仲夏·芒种—小暑
羊 西南 13–15 季夏·小暑—立秋
猴 西南 15–17 孟秋·立秋—白露
鸡 正西 17–19 仲秋·白露—寒露
狗 西北 19–21 季秋·寒露—立冬
猪 西北 21–23 孟冬·立冬—大雪`
    .trim()
    .split('\n')
    .map((line, i) => {
      const [sx = '', fang = '', shi = '', yue = ''] = line.split(' ')
      return [BRANCHES[i]!, { sx, fang, shi, yue: qnT(yue, englishMonth(i)) }]
    }),
)

/** Yang and yin take turns among the stems and among the branches. */
export function polarity(char: Stem | Branch): '阳' | '阴' {
  const at = Math.max(stemIndex(char), branchIndex(char))
  return at % 2 ? '阴' : '阳'
}
