/** What people can be asked for, an hour with an expert or a name, and what the form for each of them has. */
import { askField } from '../account/fields.ts'
import { html, type Markup } from '../base/html.ts'
import { QC } from '../cloud/qc.ts'
import { expertRequest, namingRequest } from '../cloud/reports.ts'
import type { ServiceChartSummary } from '../cloud/wire.ts'
import { chosenLang, qnT } from '../i18n/lang.ts'
import { type ContactType, LONGEST, PURPOSES, qwNmSurOk } from '../reading/contact.ts'
import { EXPERT, NAMING } from './services.ts'

/**
 * Chinese stands first, English second. The order matters, because a pair is spread straight into
 * `qnT(...text)` with no names to tell the two apart.
 */
type Text = readonly [zh: string, en: string]

/** What was entered, kept while a form closes and opens again. */
export interface Entered {
  ct: ContactType
  /**
   * Kept as it was typed, spaces too. `submit` has `qwXpCheck` make the value that is sent, and
   * this raw one goes back into the field when the form returns.
   */
  contact: string
  agree: boolean
  /** The question to the expert. */
  q: string
  /** What a name is for, and for whom. */
  pp: string
  /**
   * `read` has taken all white space out of it before it gets here.
   */
  sur: string
  scene: string
  prefs: string
}

/**
 * `name` labels the button of a type, `hint` labels the field while that type is chosen, and
 * `wrong` is said when `qwXpCheck` returns nothing usable. The record is keyed by `ContactType`,
 * so a type that is added there does not compile until it has its texts here.
 */
export const TYPES: Readonly<Record<ContactType, { name: Text; hint: Text; wrong: Text }>> = {
  wechat: {
    name: ['微信号', 'WeChat ID'],
    hint: ['微信号（5–30 位字母 / 数字）', 'WeChat ID (5–30 letters / digits)'],
    wrong: ['请填写正确的微信号', 'Please enter a valid WeChat ID'],
  },
  phone: {
    name: ['手机号', 'Phone'],
    hint: ['手机号（可带国家码）', 'Phone number (country code optional)'],
    wrong: ['请填写正确的手机号', 'Please enter a valid phone number'],
  },
  email: {
    name: ['邮箱', 'Email'],
    hint: ['邮箱地址', 'Email address'],
    wrong: ['请填写正确的邮箱', 'Please enter a valid email'],
  },
}

const QW_NM_PP: Readonly<Record<(typeof PURPOSES)[number], Text>> = {
  baby: ['宝宝起名', 'Baby name'],
  rename: ['成人改名', 'Adult rename'],
  business: ['公司·品牌', 'Company · Brand'],
  artname: ['艺名·笔名', 'Stage / pen name'],
  other: ['其他', 'Other'],
}

/**
 * This text and the two below serve twice: for the check before sending, and in `failures` for the
 * same complaint from the server.
 */
const NO_PURPOSE: Text = ['请选择起名用途', 'Please choose what the name is for']
const BAD_SURNAME: Text = ['姓氏请填 1–4 个汉字或字母', 'Surname: 1–4 Chinese characters or letters']
/**
 * The number is written out in the text, while the check and the field take theirs from
 * `LONGEST.question`. Change them together. The same holds for the texts about the scene and the
 * preferences.
 */
const QUESTION_LONG: Text = ['问题最多 200 字', 'Up to 200 characters']

/** What the two services differ in. */
export interface Service {
  person: typeof EXPERT
  load: typeof QC.loadExpert
  signIn: Text
  signInWhy: Text
  submit: Text
  usage: string
  /** `types`: how people can be reached. */
  fields(entered: Entered, types: readonly ContactType[]): Markup
  /** What is wrong with the fields of this service alone. */
  wrong(entered: Entered): Text | undefined
  /**
   * Resolves once the request is taken. A `within` that is not empty replaces the configured
   * duration in the message of thanks. A rejection is looked up in `failures` first, then in the
   * table that both services share.
   */
  send(entered: Entered, common: Common): Promise<{ within?: string }>
  /** Failures that are told in words of its own. */
  failures: Readonly<Record<string, Failure>>
}

/**
 * What both services send alike. `contact` is the checked value and not the typed one, and `chart`
 * is the summary taken when the form was first asked for.
 */
export interface Common {
  contactType: ContactType
  contact: string
  agree: boolean
  chart: ServiceChartSummary
}

/** What is said; after so many ms the form opens again, unless that is 0. */
export type Failure = readonly [text: Text, reopen: number]

/**
 * Milliseconds until the form comes back. The short wait is for what the user can mend in the
 * form, the long one for a lost connection or an unknown failure.
 */
export const SOON = 400
export const LATER = 1200

export const expert: Service = {
  person: EXPERT,
  load: QC.loadExpert,
  signIn: ['专家解读 · 需要登录', 'Expert Reading · Sign in'],
  signInWhy: [
    '预约需要登录，老师会按你留下的联系方式联系你。注册免费。',
    'Sign in to book — our reader will reach you at the contact you leave. Registration is free.',
  ],
  submit: ['提交预约', 'Book now'],
  usage: 'expert_request',
  // The list of gains is left out with its heading when the configuration has none. The contact
  // comes before the question here, and `submit` reports mistakes in that order too.
  fields: (entered, types) => {
    const gets: string[] = QC.expertText('gets', chosenLang())
    return html`${gets.length > 0 && html`<h4>${qnT('你将获得', 'What you get')}</h4><ul>${gets.map(entry => html`<li>${entry}</li>`)}</ul>`}${contactHtml(entered, types)}
${longText('xp-q', entered.q, LONGEST.question, [
  '最想请老师看的 1–2 个问题（选填，200 字内）',
  'The 1–2 questions you most want answered (optional, up to 200 characters)',
])}`
  },
  // The question is optional, so an empty one passes and only its length is checked.
  wrong: ({ q }) => (q.length > LONGEST.question ? QUESTION_LONG : undefined),
  send: ({ q }, common) => expertRequest({ ...common, question: q }),
  failures: {
    quota: [
      [
        '提交得有点频繁了，我们会先处理你已提交的预约',
        'You have a booking in progress already — we will handle that one first',
      ],
      0,
    ],
    too_long: [QUESTION_LONG, SOON],
  },
}

export const naming: Service = {
  person: NAMING,
  load: QC.loadNaming,
  signIn: ['起名服务 · 需要登录', 'Naming Service · Sign in'],
  signInWhy: [
    '申请需要登录，老师会按你留下的联系方式联系你。注册免费。',
    'Sign in to apply — our reader will reach you at the contact you leave. Registration is free.',
  ],
  submit: ['提交申请', 'Submit request'],
  usage: 'naming_request',
  // A purpose is held by its button alone: `read` finds it by `aria-pressed`, so that attribute
  // and the class `on` must agree here as they do in `press`. With no purpose chosen, `pp` is
  // empty and no button is pressed.
  fields: (entered, types) => html`<h4>${qnT('起名用途', 'What the name is for')}</h4>
<div class="rq-set" role="group">${PURPOSES.map(
    purpose =>
      html`<button class="chip${entered.pp === purpose && ' on'}" data-tap="qwNmPp" data-pp="${purpose}" aria-pressed="${String(entered.pp === purpose)}">${qnT(...QW_NM_PP[purpose])}</button>`,
  )}</div>
${askField('nm-sur', qnT('姓氏（选填，公司 / 品牌可不填）', 'Surname (optional)'), html`maxlength="8" value="${entered.sur}"`)}${askField('nm-scene', qnT('使用场景（选填，60 字内）', 'Use or occasion (optional)'), html`maxlength="60" value="${entered.scene}"`)}
${longText('nm-prefs', entered.prefs, LONGEST.prefs, [
  '倾向与偏好（选填，500 字内）：喜欢的字、避讳的字、字数、风格……',
  'Leanings and preferences (optional, up to 500 characters): characters you like or avoid, length, style…',
])}
<h4>${qnT('联系方式', 'How to reach you')}</h4>${contactHtml(entered, types)}`,
  // Goes down the form from top to bottom and returns the first mistake only. With no purpose and
  // preferences that are too long, the user hears of the purpose first, and of the preferences
  // after the next try. Running off the end gives undefined, which means that nothing is wrong.
  wrong({ pp, sur, scene, prefs }) {
    if (!pp) return NO_PURPOSE
    if (!qwNmSurOk(sur)) return BAD_SURNAME
    if (scene.length > LONGEST.scene) return ['使用场景最多 60 字', 'Up to 60 characters for where it will be used']
    if (prefs.length > LONGEST.prefs) return ['倾向与偏好最多 500 字', 'Up to 500 characters for preferences']
  },
  send: ({ pp, sur, scene, prefs }, common) => namingRequest({ ...common, purpose: pp, surname: sur, scene, prefs }),
  failures: {
    quota: [
      [
        '提交得有点频繁了，我们会先处理你已提交的申请',
        'You have a request in progress already — we will handle that one first',
      ],
      0,
    ],
    too_long: [
      ['使用场景最多 60 字、倾向与偏好最多 500 字', 'Up to 60 characters for the use and 500 for preferences'],
      SOON,
    ],
    bad_purpose: [NO_PURPOSE, SOON],
    bad_surname: [BAD_SURNAME, SOON],
  },
}

/**
 * Both forms share this part and its id `xp-contact`, which works because `read` and `qwXpCt` look
 * for that one id whichever service is open. `ct` should be one of `types`, or no button would be
 * pressed; `openForm` sees to that.
 */
function contactHtml({ ct, contact }: Entered, types: readonly ContactType[]): Markup {
  const buttons = types.map(
    type =>
      html`<button class="${type === ct && 'on'}" data-tap="qwXpCt" data-ct="${type}" aria-pressed="${String(type === ct)}">${qnT(...TYPES[type].name)}</button>`,
  )
  const field = askField('xp-contact', qnT(...TYPES[ct].hint), html`maxlength="${LONGEST.contact}" value="${contact}"`)
  return html`<div class="seg" role="group">${buttons}</div>${field}`
}

/**
 * The counter has to follow the textarea directly, since `qwRqCount` writes into the next sibling.
 * Both write length/limit, so three letters under a limit of 200 read "3/200". The length is in
 * UTF-16 units, as it is for `maxlength`, so an emoji can count as two or more.
 */
function longText(id: string, value: string, most: number, hint: Text): Markup {
  return html`<textarea id="${id}" maxlength="${most}" placeholder="${qnT(...hint)}" aria-label="${qnT(...hint)}" data-input="qwRqCount">${value}</textarea><p class="cnt num">${value.length}/${most}</p>`
}
