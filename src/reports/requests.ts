/** The forms by which people are asked: for an hour with an expert, or for a name. */
import './requests.css'
import { askField } from '../account/fields.ts'
import { openToRegister } from '../account/start.ts'
import { actions } from '../base/actions.ts'
import { all, byId } from '../base/dom.ts'
import { html, type Markup } from '../base/html.ts'
import { ppData, ppLastRender } from '../chart/result/shown_data.ts'
import { QC } from '../cloud/qc.ts'
import { expertRequest, namingRequest } from '../cloud/reports.ts'
import { asApiError } from '../cloud/request.ts'
import type { ServiceChartSummary } from '../cloud/wire.ts'
import { chosenLang, qnT } from '../i18n/lang.ts'
import { CONTACT_TYPES, type ContactType, LONGEST, PURPOSES, qwNmSurOk, qwXpCheck } from '../reading/contact.ts'
import { appDialog } from '../shell/dialog.ts'
import { icon } from '../shell/icons.ts'
import { qwTrack } from '../shell/ports.ts'
import { appToast } from '../shell/toast.ts'
import { EXPERT, NAMING, titleOf } from './services.ts'

type Text = readonly [zh: string, en: string]

/** What was entered, kept while a form closes and opens again. */
interface Entered {
  ct: ContactType
  contact: string
  agree: boolean
  /** The question to the expert. */
  q: string
  /** What a name is for, and for whom. */
  pp: string
  sur: string
  scene: string
  prefs: string
}

const TYPES: Readonly<Record<ContactType, { name: Text; hint: Text; wrong: Text }>> = {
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

const NO_PURPOSE: Text = ['请选择起名用途', 'Please choose what the name is for']
const BAD_SURNAME: Text = ['姓氏请填 1–4 个汉字或字母', 'Surname: 1–4 Chinese characters or letters']
const QUESTION_LONG: Text = ['问题最多 200 字', 'Up to 200 characters']
const NOT_AGREED: Text = [
  '请先勾选「仅供娱乐参考」的知悉声明',
  'Please tick the entertainment-and-reference notice first',
]

/** What the two services differ in. */
interface Service {
  person: typeof EXPERT
  load: typeof QC.loadExpert
  signIn: Text
  signInWhy: Text
  submit: Text
  usage: string
  fields(entered: Entered): Markup
  /** What is wrong with the fields of this service alone. */
  wrong(entered: Entered): Text | undefined
  send(entered: Entered, common: Common): Promise<{ within?: string }>
  /** Failures that are told in words of its own. */
  failures: Readonly<Record<string, Failure>>
}

interface Common {
  contactType: ContactType
  contact: string
  agree: boolean
  chart: ServiceChartSummary
}

/** What is said; after so many ms the form opens again, unless that is 0. */
type Failure = readonly [text: Text, reopen: number]

const SOON = 400
const LATER = 1200

const expert: Service = {
  person: EXPERT,
  load: QC.loadExpert,
  signIn: ['专家解读 · 需要登录', 'Expert Reading · Sign in'],
  signInWhy: [
    '预约需要登录，老师会按你留下的联系方式联系你。注册免费。',
    'Sign in to book — our reader will reach you at the contact you leave. Registration is free.',
  ],
  submit: ['提交预约', 'Book now'],
  usage: 'expert_request',
  fields: entered => {
    const gets: string[] = QC.expertText('gets', chosenLang())
    return html`${gets.length > 0 && html`<h4>${qnT('你将获得', 'What you get')}</h4><ul>${gets.map(entry => html`<li>${entry}</li>`)}</ul>`}${contactHtml(entered)}
${longText('xp-q', entered.q, LONGEST.question, [
  '最想请老师看的 1–2 个问题（选填，200 字内）',
  'The 1–2 questions you most want answered (optional, up to 200 characters)',
])}`
  },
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

const naming: Service = {
  person: NAMING,
  load: QC.loadNaming,
  signIn: ['起名服务 · 需要登录', 'Naming Service · Sign in'],
  signInWhy: [
    '申请需要登录，老师会按你留下的联系方式联系你。注册免费。',
    'Sign in to apply — our reader will reach you at the contact you leave. Registration is free.',
  ],
  submit: ['提交申请', 'Submit request'],
  usage: 'naming_request',
  fields: entered => html`<h4>${qnT('起名用途', 'What the name is for')}</h4>
<div class="rq-set" role="group">${PURPOSES.map(
    purpose =>
      html`<button class="chip${entered.pp === purpose && ' on'}" data-tap="qwNmPp" data-pp="${purpose}" aria-pressed="${String(entered.pp === purpose)}">${qnT(...QW_NM_PP[purpose])}</button>`,
  )}</div>
${askField('nm-sur', qnT('姓氏（选填，公司 / 品牌可不填）', 'Surname (optional)'), html`maxlength="8" value="${entered.sur}"`)}${askField('nm-scene', qnT('使用场景（选填，60 字内）', 'Use or occasion (optional)'), html`maxlength="60" value="${entered.scene}"`)}
${longText('nm-prefs', entered.prefs, LONGEST.prefs, [
  '倾向与偏好（选填，500 字内）：喜欢的字、避讳的字、字数、风格……',
  'Leanings and preferences (optional, up to 500 characters): characters you like or avoid, length, style…',
])}
<h4>${qnT('联系方式', 'How to reach you')}</h4>${contactHtml(entered)}`,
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

const FAILURES: Readonly<Record<string, Failure>> = {
  off: [['该服务暂未开放', 'This service is not available right now'], 0],
  bad_contact: [['联系方式格式不对，请检查后再提交', 'That contact looks wrong — please check and try again'], SOON],
  agree_required: [['请先勾选知悉声明', 'Please tick the notice first'], SOON],
  login_required: [['登录已过期，请重新登录', 'Session expired, please sign in again'], 0],
  offline: [['网络不可达，请检查网络后重试', 'No connection — please check your network and try again'], LATER],
  other: [['提交失败，请稍后再试', 'Could not submit — please try again later'], LATER],
}

// ---- The form ----

/** The contact types that the service can use. */
async function typesOf(service: Service): Promise<readonly ContactType[]> {
  const { contact } = await service.load()
  return contact === 'any' ? CONTACT_TYPES : [contact]
}

let offeredTypes: readonly ContactType[] = CONTACT_TYPES

function contactHtml({ ct, contact }: Entered): Markup {
  const buttons = offeredTypes.map(
    type =>
      html`<button class="${type === ct && 'on'}" data-tap="qwXpCt" data-ct="${type}" aria-pressed="${String(type === ct)}">${qnT(...TYPES[type].name)}</button>`,
  )
  const field = askField('xp-contact', qnT(...TYPES[ct].hint), html`maxlength="${LONGEST.contact}" value="${contact}"`)
  return html`<div class="seg" role="group">${buttons}</div>${field}`
}

function longText(id: string, value: string, most: number, hint: Text): Markup {
  return html`<textarea id="${id}" maxlength="${most}" placeholder="${qnT(...hint)}" aria-label="${qnT(...hint)}" data-input="qwRqCount">${value}</textarea><p class="cnt num">${value.length}/${most}</p>`
}

const NONE: Entered = { ct: 'wechat', contact: '', agree: false, q: '', pp: '', sur: '', scene: '', prefs: '' }

async function openForm(service: Service, before?: Entered): Promise<void> {
  const { person } = service
  offeredTypes = await typesOf(service)
  if (!person.on()) return appToast(qnT(...FAILURES.off![0]))
  if (!QC.loggedIn()) return signInFirst(service)
  const ct = before && offeredTypes.includes(before.ct) ? before.ct : offeredTypes[0]!
  const entered = { ...NONE, ...before, ct }
  const price = person.text('price')
  const answer = await appDialog({
    type: 'neutral',
    icon: false,
    dock: true,
    tall: true,
    cancelValue: false,
    takeoverValue: false,
    title: titleOf(person),
    message: html`<div class="rq"><p>${person.text('desc')}</p>${price && html`<p class="price">${price}</p>`}
${service.fields(entered)}
<label class="rq-agree"><input type="checkbox" id="xp-agree"${entered.agree && html` checked`}><i>${icon('check')}</i><span>${qnT(
      '我已知悉：平台所有产品拒绝向未成年人提供服务，解读内容仅供娱乐和参考，不构成任何决策建议。',
      'I understand: this platform does not serve minors, and readings are for entertainment and reference only — not advice for any decision.',
    )}</span></label><p class="note">${qnT(
      '只会把四柱与日主交给老师，不会附带出生时间与出生地。',
      'Only your four pillars and day master are shared with the reader — never your birth time or place.',
    )}</p></div>`,
    buttons: [
      { label: qnT(...service.submit), value: true, primary: true },
      { label: qnT('取消', 'Cancel'), value: false },
    ],
  })
  if (answer) await submit(service, read(ct))
}

async function signInFirst({ signIn, signInWhy }: Service): Promise<void> {
  const answer = await appDialog({
    type: 'warn',
    title: qnT(...signIn),
    message: qnT(...signInWhy),
    cancelValue: false,
    buttons: [
      { label: qnT('免费注册 / 登录', 'Sign up / Sign in'), value: true, primary: true },
      { label: qnT('再看看', 'Not now'), value: false },
    ],
  })
  if (answer) openToRegister()
}

/** What was entered: a closed dialog still holds its fields. */
function read(otherwise: ContactType): Entered {
  const pressed = (name: 'ct' | 'pp') => all<HTMLElement>(`.rq [data-${name}][aria-pressed="true"]`)[0]?.dataset[name]
  const value = (id: string) => byId<HTMLInputElement>(id)?.value ?? ''
  return {
    ct: (pressed('ct') as ContactType | undefined) ?? otherwise,
    contact: value('xp-contact'),
    agree: byId<HTMLInputElement>('xp-agree')?.checked ?? false,
    q: value('xp-q').trim(),
    pp: pressed('pp') ?? '',
    sur: value('nm-sur').replace(/\s/g, ''),
    scene: value('nm-scene').trim(),
    prefs: value('nm-prefs').trim(),
  }
}

async function submit(service: Service, entered: Entered): Promise<void> {
  const fail = ([text, reopen]: Failure) => {
    appToast(qnT(...text), 2600)
    if (reopen) setTimeout(() => void openForm(service, entered), reopen)
  }
  const contact = qwXpCheck(entered.ct, entered.contact)
  const bad = !contact && TYPES[entered.ct].wrong
  // a name's own fields stand above the contact, the question to an expert below it
  const own = service.wrong(entered)
  const wrong = (service === naming ? own || bad : bad || own) || (!entered.agree && NOT_AGREED)
  if (wrong) return fail([wrong, SOON])

  appToast(qnT('提交中…', 'Submitting…'), 20_000)
  try {
    const common = { contactType: entered.ct, contact, agree: true, chart: chartSummary() }
    const { within } = await service.send(entered, common)
    const duration = within || service.person.text('duration') || qnT('3 个工作日', '3 business days')
    qwTrack.feature(service.usage)
    appToast(qnT(`已收到，我们会在 ${duration} 内联系你`, `Received — we will contact you within ${duration}`), 3800)
  } catch (error) {
    const { offline, auth, status, message, refusal } = asApiError(error)
    const code = refusal || message
    const known = service.failures[code] ?? FAILURES[code]
    fail(known ?? FAILURES[offline ? 'offline' : auth || status === 401 ? 'login_required' : 'other']!)
  }
}

function chartSummary(): ServiceChartSummary {
  const { gans = [], zhis = [], dayGan = '', gender, hu = false } = ppData ?? {}
  const clock = ppLastRender?.type === 'solar' && ppLastRender.core.tstMode === 'clock'
  return { gans: [...gans], zhis: [...zhis], dayGan, gender, hu, ...(clock && { tst: 'clock' }) }
}

function press(button: HTMLElement): void {
  for (const other of Array.from(button.parentElement!.children)) {
    other.classList.toggle('on', other === button)
    other.setAttribute('aria-pressed', String(other === button))
  }
}

export const qwExpertOpen = () => openForm(expert)
export const qwNamingOpen = () => openForm(naming)

actions('tap', {
  qwNmPp: press,
  qwXpCt(button) {
    press(button)
    const hint = byId('xp-contact')?.nextElementSibling
    if (hint) hint.textContent = qnT(...TYPES[button.dataset.ct as ContactType].hint)
  },
})
actions('input', {
  qwRqCount(field) {
    const { value, maxLength } = field as HTMLTextAreaElement
    field.nextElementSibling!.textContent = `${value.length}/${maxLength}`
  },
})
