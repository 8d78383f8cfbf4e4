/** The five elements as kinds of people: what each is called, what it is good at and what does it good. */
import { QN_WX, type Wx } from './elements.ts'

/** The order in which elements are listed and counted; it decides between equal counts. */
export const ORDER = QN_WX

export interface ElementProfile {
  readonly role: string
  readonly roleEn: string
  /** For pictures that carry the profile; the screens have their own element colours. */
  readonly color: string
  readonly portrait: string
  readonly pros: readonly string[]
  readonly nourish: string
}

export const ELEMENTS: Readonly<Record<Wx, ElementProfile>> = {
  木: {
    role: '成长者',
    roleEn: 'Grower',
    color: '#5E8C61',
    portrait: '木如春天的新枝，一寸一寸向着光长。你心里有方向，也愿意为它多走几步。',
    pros: ['有理想、有担当', '行动力强、敢开拓', '待人有仁心'],
    nourish: '多去林间走走，清晨早起舒展筋骨。遇事先停三次呼吸，练「缓一步」。',
  },
  火: {
    role: '表达者',
    roleEn: 'Expresser',
    color: '#BB5B4C',
    portrait: '火如盛夏的日头，明亮而不藏。你一开口，屋里就暖了几分，旁人愿意靠近。',
    pros: ['热情、有感染力', '乐观、表达力强', '重情、重礼节'],
    nourish: '多晒太阳，和爱笑的人一起吃饭。话到嘴边留三分，练「慢半拍」再回应。',
  },
  土: {
    role: '承载者',
    roleEn: 'Bearer',
    color: '#C19A4B',
    portrait: '土如夏末的田野，不声不响地托着万物。你答应的事都放在心上，让人安心。',
    pros: ['踏实、可靠', '包容、有耐心', '重承诺、讲信用'],
    nourish: '三餐按时，种一盆花，常把屋子理清。睡前放下一件心事，练「不多想」。',
  },
  金: {
    role: '决断者',
    roleEn: 'Decider',
    color: '#A38F6A',
    portrait: '金如秋天的晴空，高远清爽，一眼到底。你心中有尺，该取该舍从不含糊。',
    pros: ['自律、有原则', '判断力强、果断', '重情义、敢担当'],
    nourish: '桌面留白，作息有序，多听清亮的乐声。对人对己松一分，练「差不多也好」。',
  },
  水: {
    role: '洞察者',
    roleEn: 'Observer',
    color: '#4C6E7D',
    portrait: '水如冬夜的深潭，表面安静，底下通透。你想得远，看得见别人忽略的细处。',
    pros: ['聪慧、善思', '灵活、有洞察', '沉得住气'],
    nourish: '常去水边坐坐，早睡，留一段独处。想清楚七分就动手，练「先做再改」。',
  },
}
