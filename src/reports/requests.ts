/** The forms by which people are asked: for an hour with an expert, or for a name. */
import './requests.css'
import { openToRegister } from '../account/start.ts'
import { actions } from '../base/actions.ts'
import { all, byId } from '../base/dom.ts'
import { html } from '../base/html.ts'
import { ppData, ppLastRender } from '../chart/result/shown_data.ts'
import { QC } from '../cloud/qc.ts'
import { asApiError } from '../cloud/request.ts'
import { signInMark } from '../cloud/session_changes.ts'
import type { ServiceChartSummary } from '../cloud/wire.ts'
import { qnT } from '../i18n/lang.ts'
import { CONTACT_TYPES, type ContactType, qwXpCheck } from '../reading/contact.ts'
import { appDialog, appDialogIdle } from '../shell/dialog.ts'
import { icon } from '../shell/icons.ts'
import { asMeant } from '../shell/part.ts'
import { qwTrack } from '../shell/ports.ts'
import { appToast } from '../shell/toast.ts'
import { type Entered, expert, type Failure, LATER, naming, type Service, SOON, TYPES } from './request_kinds.ts'
import { titleOf } from './services.ts'

const NOT_AGREED = [
  '请先勾选「仅供娱乐参考」的知悉声明',
  'Please tick the entertainment-and-reference notice first',
] as const

/**
 * Looked up when the service has no words of its own for a code. With 0 the form stays closed, as
 * trying again at once would not help. `offline`, `login_required` and `other` are also picked by
 * the kind of error when the code is unknown.
 */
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
  // somebody looks at the button that they have tapped
  const { contact } = await service.load(false, 4000)
  // Anything but "any" names a single type, so the form then shows one button. The list is never
  // empty, which `types[0]!` in `openForm` relies on.
  return contact === 'any' ? CONTACT_TYPES : [contact]
}

/**
 * The blank form. `openForm` lays what was entered before over it and then sets `ct` anew, so the
 * type given here does not reach the form.
 */
const NONE: Entered = { ct: 'wechat', contact: '', agree: false, q: '', pp: '', sur: '', scene: '', prefs: '' }

/**
 * The request is about the chart that is on the result now, also when the form comes back with what was entered `before`. It
 * comes back to nobody else.
 */
async function openForm(
  service: Service,
  chart = chartSummary(),
  before?: Entered,
  asker = signInMark(),
): Promise<void> {
  const { person } = service
  // Taken before the first wait, to be compared after it. The defaults for `chart` and `asker` are
  // likewise worked out at the call, so a chart drawn during the wait does not slip into this
  // request.
  const isMeant = asMeant()
  const types = await typesOf(service)
  // what was entered comes back wherever its user is by now, once nothing else is asked there
  if (before) await appDialogIdle()
  else if (!isMeant()) return
  // Holds for a first opening and for a return: if the sign-in changed meanwhile, the form and the
  // contact in it are not shown to the next user.
  if (asker !== signInMark()) return
  // Asked only after `typesOf` has waited for the configuration, which decides whether the service
  // is on.
  if (!person.on()) return appToast(qnT(...FAILURES.off![0]))
  if (!QC.loggedIn()) return signInFirst(service)
  // The earlier type is kept only if the service still takes it. With "phone" before and only
  // "email" offered now, the form opens on email, with the old text still in the field to be
  // changed.
  const ct = before && types.includes(before.ct) ? before.ct : types[0]!
  const entered = { ...NONE, ...before, ct }
  const price = person.text('price')
  // Only the submit button answers true. Cancelling, or giving way to another dialog, answers
  // false, and then what was entered is dropped.
  const answer = await appDialog({
    type: 'neutral',
    icon: false,
    dock: true,
    tall: true,
    cancelValue: false,
    takeoverValue: false,
    title: titleOf(person),
    message: html`<div class="rq"><p>${person.text('desc')}</p>${price && html`<p class="price">${price}</p>`}
${service.fields(entered, types)}
<label class="rq-agree"><input type="checkbox" id="xp-agree"${entered.agree && html` checked`}><i>${icon('check')}</i><span>${qnT(
      '我已知悉：平台所有产品拒绝向未成年人提供服务，解读内容仅供娱乐和参考，不构成任何决策建议。',
      'I understand: this platform does not serve minors, and readings are for entertainment and reference only — not advice for any decision.',
    )}</span></label><p class="note">${qnT(
      '老师会收到你填的内容、四柱和性别，不会收到姓名和出生地。从四柱能推算出出生日期和时辰。',
      'The reader gets what you enter here, the four pillars and the sex, but no name or birthplace. The pillars give away the date and hour of birth.',
    )}</p></div>`,
    buttons: [
      { label: qnT(...service.submit), value: true, primary: true },
      { label: qnT('取消', 'Cancel'), value: false },
    ],
  })
  // `ct` is the fallback in case no pressed button is found.
  if (answer) await submit(service, chart, read(ct))
}

/**
 * Ends with the registration. The request is not taken up again from here, so the user taps the
 * service anew after signing in.
 */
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
  // Searches inside `.rq` only. The expert form has no purpose buttons and the naming form no
  // question, so a missing button or field counts as empty, and one reader serves both.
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

/**
 * Checks, sends and tells the outcome. `entered` is held by `fail`, so every failure that reopens
 * the form brings back what was typed.
 */
async function submit(service: Service, chart: ServiceChartSummary, entered: Entered): Promise<void> {
  const asker = signInMark()
  const fail = ([text, reopen]: Failure) => {
    appToast(qnT(...text), 2600)
    // `asker` dates from the submission. Should somebody else be signed in when the timer fires,
    // `openForm` stops before it shows anything.
    if (reopen) setTimeout(() => void openForm(service, chart, entered, asker), reopen)
  }
  const contact = qwXpCheck(entered.ct, entered.contact)
  const bad = !contact && TYPES[entered.ct].wrong
  // a name's own fields stand above the contact, the question to an expert below it
  const own = service.wrong(entered)
  // The first mistake in reading order wins, and the tick comes last because it stands at the foot
  // of both forms. A naming request without purpose and with a bad contact is told of the purpose,
  // an expert request with a bad contact and a long question of the contact. The result is false
  // when all is well.
  const wrong = (service === naming ? own || bad : bad || own) || (!entered.agree && NOT_AGREED)
  if (wrong) return fail([wrong, SOON])

  // Long enough to outlast a slow answer; success and failure each raise a toast of their own.
  appToast(qnT('提交中…', 'Submitting…'), 20_000)
  try {
    // `agree` can be a plain true, because an unticked box was turned back above.
    const common = { contactType: entered.ct, contact, agree: true, chart }
    const { within } = await service.send(entered, common)
    // The answer of the server comes first, then the configured text, then the fixed one. `||`
    // also passes over empty strings, so an empty `within` and an empty duration give "3 business
    // days".
    const duration = within || service.person.text('duration') || qnT('3 个工作日', '3 business days')
    qwTrack.feature(service.usage)
    appToast(qnT(`已收到，我们会在 ${duration} 内联系你`, `Received — we will contact you within ${duration}`), 3800)
  } catch (error) {
    const { offline, auth, status, message, refusal } = asApiError(error)
    const code = refusal || message
    // The service goes first, so that `too_long` names the fields of its own form.
    const known = service.failures[code] ?? FAILURES[code]
    // An unknown code with status 401 becomes `login_required` and the form stays closed. An
    // unknown code with status 500 becomes `other`, and the form returns after 1200 ms.
    fail(known ?? FAILURES[offline ? 'offline' : auth || status === 401 ? 'login_required' : 'other']!)
  }
}

/**
 * The arrays are copied, so a later change to the shown chart does not alter a request that waits
 * in the form. Without a chart they are empty. Name and birthplace are not picked, as the note in
 * the form promises.
 */
function chartSummary(): ServiceChartSummary {
  const { gans = [], zhis = [], dayGan = '', gender, hu = false } = ppData ?? {}
  const clock = ppLastRender?.type === 'solar' && ppLastRender.core.tstMode === 'clock'
  // Spreading false adds nothing, so `tst` is absent unless the last drawing was a solar one by
  // clock time.
  return { gans: [...gans], zhis: [...zhis], dayGan, gender, hu, ...(clock && { tst: 'clock' }) }
}

/**
 * One choice among siblings: tapping the pressed button leaves it pressed. `read` takes the choice
 * from `aria-pressed`, so the attribute is the state itself and not only for screen readers.
 */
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
  // Changes the hint and leaves the typed contact alone. It counts on the hint being the element
  // right after the input.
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
