/** What pillars, ten gods and elements stand for: the tables that readings are made of. */
import { BRANCHES, type Branch, HIDDEN_STEMS, type Stem } from '../calendar/ganzhi.ts'
import type { ShiShen, Wx } from './elements.ts'

type OfPillars = readonly [year: string, month: string, day: string, hour: string]

/** The palaces: what each pillar stands for. */
export const GW: Readonly<Record<'gong' | 'shi' | 'kong' | 'shen' | 'ren', OfPillars>> = {
  gong: ['祖辈宫', '父母宫', '夫妻宫', '子女宫'],
  /** Time of life. */
  shi: ['少年', '青年', '中年', '晚年'],
  /** Places. */
  kong: ['远方', '家乡', '住所', '门户'],
  /** Parts of the body. */
  shen: ['头颈', '胸背', '腹脏', '下肢'],
  /** People. */
  ren: ['外人', '同事', '至亲', '晚辈'],
}

/** The main hidden stem of each branch. */
export const ZHI_BEN = Object.fromEntries(BRANCHES.map(branch => [branch, HIDDEN_STEMS[branch][0]])) as Readonly<
  Record<Branch, Stem>
>

/** The relative that a ten god stands for, in the chart of a man (1) or a woman (0). */
export const LIUQIN: Readonly<Record<0 | 1, Readonly<Record<ShiShen, string>>>> = {
  1: {
    比肩: '兄弟',
    劫财: '姐妹',
    食神: '女婿·孙',
    伤官: '祖母·孙女',
    偏财: '父亲',
    正财: '妻子',
    七杀: '儿子',
    正官: '女儿',
    偏印: '祖父·继母',
    正印: '母亲',
  },
  0: {
    比肩: '姐妹',
    劫财: '兄弟',
    食神: '女儿',
    伤官: '儿子',
    偏财: '父亲',
    正财: '父辈',
    七杀: '偏夫',
    正官: '丈夫',
    偏印: '祖父·继母',
    正印: '母亲',
  },
}

/** Each element in the words of 《尚书·洪范》, and what they say. */
export const HONGFAN5: Readonly<Record<Wx, readonly [saying: string, gloss: string]>> = {
  木: ['木曰曲直。', '木性可曲可直，主生发、条达、向上，于德为「仁」。'],
  火: ['火曰炎上。', '火性升腾向上，主光明、热烈、文礼，于德为「礼」。'],
  土: ['土爰稼穑。', '土主稼穑收藏，厚载万物、调和四方，于德为「信」。'],
  金: ['金曰从革。', '金可顺从、可变革，主肃断、刚毅、决断，于德为「义」。'],
  水: ['水曰润下。', '水性润泽而下行，主聪慧、内藏、灵动，于德为「智」。'],
}
