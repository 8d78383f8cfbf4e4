/** The words that notes are made of. Stored is always the Chinese word; English exists only on the page and in searches. */
import { html, type Markup } from '../base/html.ts'
import { QN_WX_EN, WX_VAR, type Wx } from '../engine/elements.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'

export type FieldType = 'text' | 'choice' | 'scale' | 'tags' | 'strength' | 'patterns' | 'xiji' | 'summary' | 'proof'

/** A field, category or row that every user has. */
export interface BuiltIn {
  readonly id: string
  readonly label: string
  readonly type?: FieldType
  readonly options?: readonly string[]
  /** The name of a theme colour. */
  readonly color?: string
}

/** The person (其人), the kinds of events (其事) and the user's own reading (我见). */
export type Group = 'ren' | 'cats' | 'jian'

export const QN_DEF: Readonly<Record<Group, readonly BuiltIn[]>> = {
  ren: [
    { id: 'job', label: '职业', type: 'text' },
    { id: 'edu', label: '学历', type: 'choice', options: ['初中及以下', '高中', '大专', '本科', '硕士', '博士'] },
    { id: 'wealth', label: '经济', type: 'scale', options: ['拮据', '一般', '小康', '富足', '优渥'] },
    { id: 'marriage', label: '婚恋', type: 'choice', options: ['未婚', '恋爱', '已婚', '离异', '再婚', '丧偶'] },
    { id: 'health', label: '健康', type: 'text' },
    { id: 'family', label: '家人', type: 'text' },
    { id: 'traits', label: '性情', type: 'tags' },
  ],
  cats: [
    { id: 'career', label: '事业', color: '--gold' },
    { id: 'love', label: '感情', color: '--fire' },
    { id: 'health', label: '健康', color: '--wood' },
    { id: 'study', label: '学业', color: '--water' },
    { id: 'money', label: '财务', color: '--earth' },
    { id: 'family', label: '家庭', color: '--metal' },
    { id: 'move', label: '迁居', color: '--ink-soft' },
    { id: 'other', label: '其他', color: '--ink-soft' },
  ],
  jian: [
    { id: 'strength', label: '日主强弱', type: 'strength' },
    { id: 'patterns', label: '格局', type: 'patterns' },
    { id: 'xiji', label: '喜用 · 忌', type: 'xiji' },
    { id: 'summary', label: '一句话断语', type: 'summary' },
    { id: 'proof', label: '印证', type: 'proof' },
  ],
}

export const QN_TRAITS = '热心 稳重 好面子 做事快 敏感 好强 随和 固执 理性 感性 内向 外向'.split(' ')
export const QN_PATS = [
  '正官格',
  '七杀格',
  '正印格',
  '偏印格',
  '食神格',
  '伤官格',
  '正财格',
  '偏财格',
  '建禄格',
  '羊刃格',
  '从强格',
  '从弱格',
  '从财格',
  '从杀格',
  '化气格',
  '两神成象',
  '木火通明',
  '金白水清',
]
/** The strength of the day master, from level 1. */
export const QN_STR = ['极弱', '偏弱', '中和', '偏强', '极强'] as const
export const QN_STR_EN_S = ['V. weak', 'Weak', 'Even', 'Strong', 'V. strong'] as const
export const QN_XI_ORD = ['第一', '第二', '第三', '第四', '第五'] as const
export const QN_JI_ORD = ['最忌', '次忌', '三忌', '四忌', '五忌'] as const
/** The levels of a scale that the user has made. */
export const QN_SCALE = ['很低', '较低', '中等', '较高', '很高'] as const

export const QN_EN: ReadonlyMap<string, string> = new Map(
  Object.entries({
    职业: 'Occupation',
    学历: 'Education',
    经济: 'Finances',
    婚恋: 'Relationship',
    健康: 'Health',
    家人: 'Family',
    性情: 'Temperament',
    初中及以下: 'Middle school or less',
    高中: 'High school',
    大专: 'Associate',
    本科: 'Bachelor',
    硕士: 'Master',
    博士: 'PhD',
    拮据: 'Tight',
    一般: 'Modest',
    小康: 'Comfortable',
    富足: 'Well-off',
    优渥: 'Affluent',
    未婚: 'Single',
    恋爱: 'Dating',
    已婚: 'Married',
    离异: 'Divorced',
    再婚: 'Remarried',
    丧偶: 'Widowed',
    事业: 'Career',
    感情: 'Love',
    学业: 'Study',
    财务: 'Money',
    家庭: 'Household',
    迁居: 'Move',
    其他: 'Other',
    日主强弱: 'Day Master strength',
    格局: 'Structure',
    '喜用 · 忌': 'Favourable · Unfavourable',
    一句话断语: 'One-line verdict',
    印证: 'Confirmed by events',
    极弱: 'Very weak',
    偏弱: 'Weak',
    中和: 'Balanced',
    偏强: 'Strong',
    极强: 'Very strong',
    第一: '1st',
    第二: '2nd',
    第三: '3rd',
    第四: '4th',
    第五: '5th',
    最忌: 'Worst',
    次忌: '2nd',
    三忌: '3rd',
    四忌: '4th',
    五忌: '5th',
    热心: 'Warm',
    稳重: 'Steady',
    好面子: 'Proud',
    做事快: 'Quick',
    敏感: 'Sensitive',
    好强: 'Driven',
    随和: 'Easygoing',
    固执: 'Stubborn',
    理性: 'Rational',
    感性: 'Emotional',
    内向: 'Introvert',
    外向: 'Extrovert',
    正官格: 'Direct Officer',
    七杀格: 'Seven Killings',
    正印格: 'Direct Resource',
    偏印格: 'Indirect Resource',
    食神格: 'Eating God',
    伤官格: 'Hurting Officer',
    正财格: 'Direct Wealth',
    偏财格: 'Indirect Wealth',
    建禄格: 'Jian Lu',
    羊刃格: 'Yang Ren',
    从强格: 'Follow the Strong',
    从弱格: 'Follow the Weak',
    从财格: 'Follow Wealth',
    从杀格: 'Follow Killings',
    化气格: 'Transformation',
    两神成象: 'Two Gods',
    木火通明: 'Wood-Fire Brilliance',
    金白水清: 'Metal-Water Clarity',
    很低: 'Very low',
    较低: 'Low',
    中等: 'Medium',
    较高: 'High',
    很高: 'Very high',
  }),
)

/** A built-in word in the page's language. */
export function qnL(word: string): string {
  return (qnEn() && QN_EN.get(word)) || word
}

/** A stored value: one of the built-in words of its field, or the user's own text. */
export function qnWord(value: string, words: readonly string[]): Markup {
  return words.includes(value) ? html`${qnL(value)}` : qnRaw(value)
}

export function qnWxName(element: string): string {
  return qnT(element, QN_WX_EN[element as Wx] ?? element)
}

/** Elements in their colours, for use inside `.wx`. */
export function qnWxHtml(elements: readonly string[]): Markup {
  return html`${elements.map(
    (wx, i) => html`${i > 0 && ' '}<b style="color:${WX_VAR[wx as Wx] ?? 'var(--ink)'}">${qnWxName(wx)}</b>`,
  )}`
}

interface Labelled {
  readonly label: string
  /** The user's own text. */
  readonly own?: boolean
}

/** The name of a field or category. */
export function qnLab({ label, own }: Labelled): Markup {
  return own ? qnRaw(label) : html`${qnL(label)}`
}

/** The same as plain text. */
export function qnFName({ label, own }: Labelled): string {
  return own ? label : qnL(label)
}
