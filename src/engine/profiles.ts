/** The five elements as kinds of people: what each is called, what it is good at and what does it good. */
import { QN_WX, type Wx } from './elements.ts'

/** The order in which elements are listed and counted; it decides between equal counts. */
export const ORDER = QN_WX

export interface ElementProfile {
  readonly role: string
  readonly roleEn: string
  /** Of the five constant virtues. */
  readonly virtue: string
  readonly virtueEn: string
  /** For pictures that carry the profile; the screens have their own element colours. */
  readonly color: string
  /** The person in one line. */
  readonly short: string
  readonly portrait: string
  /** What they are good at, and what is left to learn. */
  readonly pros: readonly string[]
  readonly works: readonly string[]
  readonly nourish: string
  /** A line that speaks of the element's virtue, and what it has to do with it. */
  readonly classic: { readonly src: string; readonly txt: string; readonly exp: string }
}

export const ELEMENTS: Readonly<Record<Wx, ElementProfile>> = {
  木: {
    role: '成长者',
    roleEn: 'Grower',
    virtue: '仁',
    virtueEn: 'Benevolence',
    color: '#5E8C61',
    short: '向上生长，有理想、有冲劲',
    portrait: '木如春天的新枝，一寸一寸向着光长。你心里有方向，也愿意为它多走几步。',
    pros: ['有理想、有担当', '行动力强、敢开拓', '待人有仁心'],
    works: ['性子急、容易上火', '太要强，有时输不起'],
    nourish: '多去林间走走，清晨早起舒展筋骨。遇事先停三次呼吸，练「缓一步」。',
    classic: { src: '《周易·乾》', txt: '天行健，君子以自强不息。', exp: '像草木向上，一天也不肯停，这股劲就是你的。' },
  },
  火: {
    role: '表达者',
    roleEn: 'Expresser',
    virtue: '礼',
    virtueEn: 'Propriety',
    color: '#BB5B4C',
    short: '热情明亮，会表达、有感染力',
    portrait: '火如盛夏的日头，明亮而不藏。你一开口，屋里就暖了几分，旁人愿意靠近。',
    pros: ['热情、有感染力', '乐观、表达力强', '重情、重礼节'],
    works: ['容易冲动', '三分钟热度，难以持久'],
    nourish: '多晒太阳，和爱笑的人一起吃饭。话到嘴边留三分，练「慢半拍」再回应。',
    classic: { src: '《论语》', txt: '礼之用，和为贵。', exp: '热情有了分寸，就成了让人舒服的那种光亮。' },
  },
  土: {
    role: '承载者',
    roleEn: 'Bearer',
    virtue: '信',
    virtueEn: 'Trust',
    color: '#C19A4B',
    short: '厚实包容，踏实、可依靠',
    portrait: '土如夏末的田野，不声不响地托着万物。你答应的事都放在心上，让人安心。',
    pros: ['踏实、可靠', '包容、有耐心', '重承诺、讲信用'],
    works: ['有时固执', '想得太多，放不下'],
    nourish: '三餐按时，种一盆花，常把屋子理清。睡前放下一件心事，练「不多想」。',
    classic: { src: '《论语》', txt: '人而无信，不知其可也。', exp: '说出口的话有分量，是土最深的那一层。' },
  },
  金: {
    role: '决断者',
    roleEn: 'Decider',
    virtue: '义',
    virtueEn: 'Righteousness',
    color: '#A38F6A',
    short: '清明决断，自律、有原则',
    portrait: '金如秋天的晴空，高远清爽，一眼到底。你心中有尺，该取该舍从不含糊。',
    pros: ['自律、有原则', '判断力强、果断', '重情义、敢担当'],
    works: ['对己对人偏严苛', '不够变通'],
    nourish: '桌面留白，作息有序，多听清亮的乐声。对人对己松一分，练「差不多也好」。',
    classic: { src: '《孟子》', txt: '仰不愧于天，俯不怍于人。', exp: '心里那把尺先量自己，所以站得直，睡得稳。' },
  },
  水: {
    role: '洞察者',
    roleEn: 'Observer',
    virtue: '智',
    virtueEn: 'Wisdom',
    color: '#4C6E7D',
    short: '安静通透，善思、有洞察',
    portrait: '水如冬夜的深潭，表面安静，底下通透。你想得远，看得见别人忽略的细处。',
    pros: ['聪慧、善思', '灵活、有洞察', '沉得住气'],
    works: ['容易多虑', '犹豫，常常内耗'],
    nourish: '常去水边坐坐，早睡，留一段独处。想清楚七分就动手，练「先做再改」。',
    classic: { src: '《论语》', txt: '知者乐水，仁者乐山。', exp: '水绕着石头走，也就把石头看明白了。' },
  },
}
