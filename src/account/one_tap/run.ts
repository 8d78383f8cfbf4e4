/**
 * One verification of the phone's own number, from the tap to the service's answer. The plugin shows a page of its own
 * meanwhile. Only one runs at a time, and each that fails or takes long is told to whoever looks into that.
 */
import { byId } from '../../base/dom.ts'
import { pause } from '../../base/pause.ts'
import { asRecord, asText } from '../../base/storage.ts'
import type { FusionAnswer } from '../../cloud/one_tap.ts'
import { QC } from '../../cloud/qc.ts'
import { asApiError } from '../../cloud/request.ts'
import type { OneTapPurpose } from '../../cloud/wire.ts'
import { APP_LANG, qwL3 } from '../../i18n/lang.ts'
import type { Plugin } from '../../shell/bridge.ts'
import { APP_VERSION } from '../../shell/mode.ts'
import { appToast } from '../../shell/toast.ts'
import { qwSmsOn } from '../splash/splash.ts'
import { findPkg, pkg, qwFzOff, qwFzPlug } from './available.ts'
import { dropParameters, Fallback, qwFzToken, type Request } from './parameters.ts'

interface Options {
  phone?: string
  regTicket?: string
  ref?: string
  bindTicket?: string
}

/** `cancel`: the user has turned back; `sw`: for another number; `busy`: another verification is under way. */
export type Outcome = FusionAnswer & { cancel?: true; sw?: true; busy?: true }

/** How a run went. */
interface Report {
  /**
   * Moves ahead of the work: each stage writes what a failure there would mean, so an error thrown
   * midway finds the right word already in place.
   */
  outcome: string
  step: string
  code?: unknown
  trace?: unknown
  node?: string
}

/**
 * After this many milliseconds a run still under way is reported as hanging.
 */
const HANGS = 25_000
/**
 * A run that went well is reported too if it took longer than this.
 */
const LONG = 8000

/**
 * The number of the newest run. One that has been overtaken sees that its own number differs and
 * leaves `busy`, `ended` and the buttons to its successor.
 */
let current = 0
let busy = false
let began = 0
let ended = 0

export async function qwFzRun(purpose: OneTapPurpose, options: Options = {}): Promise<Outcome> {
  const plugin = qwFzPlug()
  // Thrown before anything is marked as busy, so this case needs no tidying up and sends no
  // report.
  if (!plugin || qwFzOff()) throw new Fallback('off')
  if (busy && !(await makeRoom(plugin))) return { cancel: true, busy: true }
  const run = ++current
  busy = true
  began = performance.now()
  const report: Report = { outcome: 'failed', step: 'token' }
  paintBusy(true)
  // Only reports and does not end the run, which may still succeed and then sends its own report
  // for having taken long. The report is copied, so `hang` does not overwrite the outcome of the
  // run itself.
  const watchdog = setTimeout(async () => {
    if (run !== current || !busy) return
    const { trace } = asRecord(await plugin.diag?.())
    tell(purpose, { ...report, outcome: 'hang', trace: asText(trace) })
  }, HANGS)
  // `verify` sets `started`, this function `verified`; the `finally` block needs both to tell the
  // plugin how it ended.
  const state = { started: false, verified: false }
  let listening: unknown
  try {
    // The parameters are asked for by package name, so it has to be known first; `findPkg` fills
    // in `pkg` itself.
    if (!pkg && !(await findPkg())) {
      report.outcome = 'off'
      throw new Fallback('off')
    }
    // Leaves at least 300 ms between the end of one run and the start of the next: if the last
    // ended 100 ms ago, this waits 200.
    await pause(Math.max(0, 300 - (performance.now() - ended)))
    const request: Request = { purpose, ...(options.regTicket && { regTicket: options.regTicket }) }
    // Listens before the plugin starts, so that no request for new parameters is missed.
    listening = await listenForUpdates(plugin, request)
    const answer = await verify(plugin, request, options, report, state)
    // `verify` has already put `cancel`, `switch` or `busy` into the report, and `verified` stays
    // false.
    if ('cancel' in answer) return answer
    state.verified = true
    report.outcome = 'ok'
    return answer
  } catch (error) {
    const { status, refusal } = asApiError(error)
    // A `Fallback` keeps the code that `verify` may have noted from the plugin. Other errors come
    // from the service, so its refusal is noted, or else the status.
    if (!(error instanceof Fallback)) {
      if (report.step === 'token') report.outcome = 'failed'
      report.code = refusal || String(status ?? '')
    }
    throw error
  } finally {
    clearTimeout(watchdog)
    const took = performance.now() - began
    if (run === current) {
      busy = false
      ended = performance.now()
      paintBusy(false)
    }
    if (report.outcome !== 'ok' || took > LONG) tell(purpose, report, took)
    // Owed only once `start` has succeeded. It is not awaited, so a plugin that fails here cannot
    // change the result of the run.
    if (state.started) void Promise.resolve(plugin.finish?.({ pass: state.verified })).catch(() => {})
    // Without a listener there is nothing to remove. `call` keeps the handle as `this`, which is
    // lost by taking the method out of it.
    const { remove } = asRecord(listening) as { remove?: () => unknown }
    remove?.call(listening)
  }
}

/** Ends a run that nobody sees any more; false while one is in front of the user. */
async function makeRoom(plugin: Plugin): Promise<boolean> {
  const { page, paused, pending } = asRecord(await Promise.resolve(plugin.diag?.()).catch(() => null))
  const live = !!page && !paused && !!pending
  if (!live && performance.now() - began < HANGS) {
    appToast('正在验证，请稍候')
    return false
  }
  void Promise.resolve(plugin.cancel?.()).catch(() => {})
  // Gives the old run up to ten times 100 ms to clear `busy`. If it does not, the new one starts
  // anyway, and the run number keeps the old one from interfering.
  for (let i = 0; busy && i < 10; i++) await pause(100)
  return true
}

/** The plugin asks for new parameters when its page has been open for long. */
async function listenForUpdates(plugin: Plugin, request: Request): Promise<unknown> {
  const listen = plugin.addListener as unknown as ((event: string, run: () => void) => unknown) | undefined
  return listen?.('fusionTokenUpdate', async () => {
    // Asks for fresh parameters, since the kept ones may be those about to run out. Should that
    // fail, the plugin still gets its answer, with an empty token.
    const fresh = await qwFzToken(request, true).catch(() => null)
    plugin.updateToken?.({ token: fresh?.parameters.token ?? '' })
  })
}

async function verify(
  plugin: Plugin,
  request: Request,
  options: Options,
  report: Report,
  state: { started: boolean },
): Promise<Outcome> {
  const { purpose } = request
  // Goes round twice at most: `continue` is reached only in the first attempt, and every other
  // path returns or throws.
  for (let attempt = 0; ; attempt++) {
    report.step = 'token'
    const { parameters, cached } = await qwFzToken(request, attempt > 0)
    report.step = 'start'
    let proof: Record<string, unknown>
    try {
      proof = asRecord(await plugin.start!(startOptions(purpose, parameters, options)))
    } catch (error) {
      const { code, data } = error as { code?: string; data?: unknown }
      const detail = asRecord(data)
      Object.assign(report, { step: detail.step || 'scene', code: detail.code, trace: detail.trace })
      // Dropped even when no second attempt follows, so that the next run does not begin with
      // refused parameters.
      if (code === 'token_failed') dropParameters()
      // Trying again makes sense only for kept parameters, which may have gone stale. If those
      // just fetched are refused, the run falls back at once.
      if (code === 'token_failed' && cached && attempt === 0) continue
      // These three are no failures and are returned, not thrown. `switch` also sets `sw`, by
      // which signing in can move on to a code by SMS.
      if (code === 'cancel' || code === 'switch' || code === 'busy') {
        report.outcome = code
        return { cancel: true, ...(code === 'switch' && { sw: true }), ...(code === 'busy' && { busy: true }) }
      }
      report.outcome = code === 'token_failed' ? code : 'failed'
      throw new Fallback(code || 'failed', data)
    }
    // Set before the token is looked at, so the plugin is told to finish even when it brought
    // none.
    state.started = true
    const node = qwFzNode(asText(proof.node))
    Object.assign(report, { trace: proof.trace, node })
    const verifyToken = asText(proof.verifyToken)
    if (!verifyToken) {
      report.outcome = 'no_token'
      throw new Fallback('no_token')
    }
    // Noted ahead of the request: if it fails, the report already says so, and `qwFzRun` puts `ok`
    // in its place on success.
    Object.assign(report, { step: 'verify', outcome: 'verify_err' })
    const { ref, bindTicket, regTicket = '' } = options
    return purpose === 'register'
      ? QC.fusionRegister(regTicket, verifyToken, { ref, node })
      : QC.fusionVerify(verifyToken, purpose, { ref, node, bindTicket })
  }
}

/** How the carrier has verified the number. */
function qwFzNode(node: string): string {
  // The order matters: a node with both "upgoing" and "sms" in its name gives `upsms`, because the
  // wider pattern comes last. An unknown one gives an empty text.
  if (/numberauth/i.test(node)) return 'onekey'
  if (/upgoing/i.test(node)) return 'upsms'
  return /verifycode|sms/i.test(node) ? 'sms' : ''
}

function startOptions(
  purpose: OneTapPurpose,
  parameters: { token: string; scheme: string; tpl: object },
  { phone = '' }: Options,
) {
  const { token, scheme, tpl } = parameters
  // The plugin gets absolute addresses, resolved against the document. Chinese yields plain
  // `terms.html`, English `terms.html?lang=en`.
  const page = (name: string) =>
    new URL(`${name}${APP_LANG === 'zh' ? '' : `?lang=${APP_LANG}`}`, document.baseURI).href
  const texts = {
    bind: ['本机号码一键绑定', 'Link this number'],
    reset: ['验证本机号码', 'Verify this number'],
  }
  // `login` and `register` have no entry and take the default; the cast only lets any purpose
  // serve as a key.
  const [zh, en] = texts[purpose as 'bind'] ?? ['本机号码一键登录', 'Sign in with this number']
  return {
    token,
    scheme,
    phone,
    templateId: asText(asRecord(tpl)[purpose]) || (purpose === 'register' ? '100005' : '100001'),
    termsName: qwL3('《用户协议》', 'Terms of Service'),
    termsUrl: page('terms.html'),
    privacyName: qwL3('《隐私政策》', 'Privacy Policy'),
    privacyUrl: page('privacy.html'),
    loginText: qwL3(zh!, en!),
    ui: qwFzUi(purpose),
  }
}

/** What the plugin's own page says. */
function qwFzUi(purpose: OneTapPurpose) {
  const english = APP_LANG === 'en'
  const login = purpose === 'login'
  return {
    lang: APP_LANG,
    brand: qwL3('青梧道', 'QingWu Dao'),
    otherText: qwL3('其他手机号登录', 'Use another number'),
    otherMode: login && qwSmsOn() ? 'app' : 'sdk',
    alertTitle: qwL3('请阅读并同意', 'Please review and agree'),
    alertBefore: login
      ? qwL3('登录前，请阅读并同意', 'Before signing in, please agree to ')
      : qwL3('继续前，请阅读并同意', 'Before continuing, please agree to '),
    alertEnd: english ? '.' : '。',
    alertBtn: qwL3('同意并继续', 'Agree and continue'),
    graphHint: qwL3('正在进行安全验证…', 'Running a quick security check…'),
    privacyBefore: qwL3('我已阅读并同意', 'I have read and agree to '),
    connect: english ? ', | and |, ' : '、|和|、',
  }
}

/** The buttons of splash and sheet say that something opens. */
function paintBusy(on: boolean): void {
  for (const id of ['sp-fz', 'bp-fz']) {
    const button = byId(id)
    if (!button) continue
    // Keeps a label that is already stored. Painting twice in a row, as when one run overtakes
    // another, would otherwise store the busy text as the label.
    if (on) button.dataset.label ??= button.textContent ?? ''
    button.textContent = on ? qwL3('正在打开…', 'Opening…') : (button.dataset.label ?? button.textContent)
    if (on) button.setAttribute('aria-busy', 'true')
    else {
      button.removeAttribute('aria-busy')
      delete button.dataset.label
    }
  }
}

/**
 * The spread comes first, so that the trimmed `code` and `trace` replace the raw ones. A code like
 * `a-1 b` is sent as `a1b`, cut to 24 characters. Without `ms` the time runs from the start of the
 * newest run, as for the watchdog.
 */
function tell(purpose: OneTapPurpose, report: Report, ms = performance.now() - began): void {
  QC.fusionDiag({
    ...report,
    pkg,
    purpose,
    ms,
    v: APP_VERSION,
    code: String(report.code ?? '')
      .replace(/\W/g, '')
      .slice(0, 24),
    trace: String(report.trace ?? '')
      .replace(/[^\w:>,.-]/g, '')
      .slice(0, 240),
  })
}
