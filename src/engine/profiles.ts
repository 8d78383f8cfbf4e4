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
    portrait: '木像春天的新枝，朝着窗口长。你心里总有件想做的事，天没亮就醒了。',
    pros: ['有理想、有担当', '行动力强、敢开拓', '待人有仁心'],
    works: ['性子急、容易上火', '太要强，有时输不起'],
    nourish: '去树底下走一圈，不数步数。商量事情，先说「我想」，再问「你呢」。',
    classic: { src: '《周易·乾》', txt: '天行健，君子以自强不息。', exp: '天不歇工，树也不歇：一年长一圈，不多不少。' },
  },
  火: {
    role: '表达者',
    roleEn: 'Expresser',
    virtue: '礼',
    virtueEn: 'Propriety',
    color: '#BB5B4C',
    short: '热情明亮，会表达、有感染力',
    portrait: '火像盛夏正午的日头，谁家院子都照到。你一进门，角落里那位也开口了。',
    pros: ['热情、有感染力', '乐观、表达力强', '重情、重礼节'],
    works: ['容易冲动', '三分钟热度，难以持久'],
    nourish: '晒着太阳吃顿饭，叫上一个爱笑的人。高兴的事，一人讲一件，「轮着来」。',
    classic: { src: '《论语》', txt: '礼之用，和为贵。', exp: '礼是先给别人倒茶；火有了礼，就不烫人。' },
  },
  土: {
    role: '承载者',
    roleEn: 'Bearer',
    virtue: '信',
    virtueEn: 'Trust',
    color: '#C19A4B',
    short: '厚实包容，踏实、可依靠',
    portrait: '土像夏末的田，种什么都接着。你答应的事都写在挂历上，自己的排在最后。',
    pros: ['踏实、可靠', '包容、有耐心', '重承诺、讲信用'],
    works: ['有时固执', '想得太多，放不下'],
    nourish: '三餐坐下来吃，窗台上养盆花。睡前记下没做完的事，跟它说「明天见」。',
    classic: { src: '《论语》', txt: '人而无信，不知其可也。', exp: '种豆得豆，土从不骗人。说好周三，就是周三。' },
  },
  金: {
    role: '决断者',
    roleEn: 'Decider',
    virtue: '义',
    virtueEn: 'Righteousness',
    color: '#A38F6A',
    short: '清明决断，自律、有原则',
    portrait: '金像秋天的晴空，一眼望得到底。菜单上的错字你一眼就看见，忍了忍，还是说了。',
    pros: ['自律、有原则', '判断力强、果断', '重情义、敢担当'],
    works: ['对己对人偏严苛', '不够变通'],
    nourish: '桌上只留今天要用的，听一首清亮的曲子。一件事改到第二遍，就说「够好了」。',
    classic: { src: '《孟子》', txt: '仰不愧于天，俯不怍于人。', exp: '抬头低头都不脸红：金的尺子，先量的是自己。' },
  },
  水: {
    role: '洞察者',
    roleEn: 'Observer',
    virtue: '智',
    virtueEn: 'Wisdom',
    color: '#4C6E7D',
    short: '安静通透，善思、有洞察',
    portrait: '水像冬夜的深潭，冰底下还在流。你听完了每个人的话，散了会才想好怎么说。',
    pros: ['聪慧、善思', '灵活、有洞察', '沉得住气'],
    works: ['容易多虑', '犹豫，常常内耗'],
    nourish: '去水边坐一会儿，早半个钟头关灯。想不定的事，先「睡一觉」再定。',
    classic: { src: '《论语》', txt: '知者乐水，仁者乐山。', exp: '聪明人爱看水：它哪条路都试，堵了就换一条。' },
  },
}
