/** Consent to the privacy notice: asked for at the first start, and again whenever the policy has a new version. */
import { guard } from '../../base/guard.ts'
import { html, type Markup } from '../../base/html.ts'
import { local } from '../../base/storage.ts'
import { QC } from '../../cloud/client.ts'
import { qnT } from '../../i18n/lang.ts'
import { otherLangs } from '../../i18n/lang_switch.ts'
import { isNativeApp } from '../../shell/bridge.ts'
import { appDialog, appDialogIdle } from '../../shell/dialog.ts'
import { access } from '../ports.ts'
import { afterConsent, splash } from './ports.ts'
import { QW_PRIVACY_VER } from './settings.ts'
import './consent.css'

/** The version that the user has accepted. */
const ACCEPTED = 'qw_privacy_ack'

/** Whether the user has accepted the present privacy policy. */
export const privacyAccepted = () => local.read(ACCEPTED) === QW_PRIVACY_VER

/** Where the two pages lie beside the app's own. */
export const LEGAL_PAGES = { terms: 'terms.html', privacy: 'privacy.html' }

type Next = () => unknown

/** Runs `next` once the present policy is accepted, and asks for that where it is missing. */
export async function qwPrivacyGate(next: Next = () => {}): Promise<void> {
  const accepted = local.read(ACCEPTED)
  if (accepted === QW_PRIVACY_VER) next()
  else if (accepted) await qwPrivacyUpdated(next)
  else if (await agreed('欢迎使用青梧道', '同意并开始', welcome(), next)) await qwPrivacyThenLogin(next)
}

/** Says what has changed in the policy, and runs `next` once that is accepted. */
async function qwPrivacyUpdated(next: Next): Promise<void> {
  if (await agreed('隐私政策已更新', '同意并继续', changes(), next)) next()
}

/** Offers a guest the sign-in, once, and runs `next` after it. */
async function qwPrivacyThenLogin(next: Next): Promise<void> {
  if (!QC.loggedIn() && !splash.qwSplashSeen()) {
    try {
      splash.qwSplashShow()
      await splash.qwSplashIdle()
    } catch {
      // without the offer the app goes on
    }
  }
  next()
}

/**
 * Asks, and keeps the answer: to close the dialog is to agree. When another dialog takes its place, nobody has
 * answered; then it asks anew as soon as the screen is free, and gives false, for `next` has its turn there.
 */
async function agreed(title: string, label: string, message: Markup, next: Next): Promise<boolean> {
  const answer = await appDialog({
    type: 'info',
    icon: 'eye',
    compact: true,
    title,
    message: html`<div class="consent">${message}</div>`,
    buttons: [{ label, value: true, primary: true }],
    cancelValue: true,
    takeoverValue: false,
  })
  if (answer !== true) {
    await appDialogIdle()
    await qwPrivacyGate(next)
    return false
  }
  acceptPolicy()
  guard('referral after consent', afterConsent.qwDeferredRef)
  return true
}

/** The present policy is accepted, here or while signing in: nobody is asked again. */
export function acceptPolicy(): void {
  if (privacyAccepted()) return
  local.write(ACCEPTED, QW_PRIVACY_VER)
  guard('sync after consent', afterConsent.qwCmbAckKick)
  for (const action of waiting.splice(0)) guard('after consent', action)
}

const waiting: Next[] = []

/** Runs at once, or else as soon as the present policy is accepted. */
export function whenAccepted(action: Next): unknown {
  return privacyAccepted() ? action() : waiting.push(action)
}

/** A legal page's name that opens it. Not a button: a line could break between that and the bracket before it. */
function link(name: string, address: string): Markup {
  return html`<span class="link" role="link" tabindex="0" data-tap="openDoc" data-doc="${address}">${name}</span>`
}

/** Begins an item; the lines below stand behind it. */
const DOT = html`<i>· </i>`

function welcome(): Markup {
  const { privacy, terms } = LEGAL_PAGES
  return html`<p class="langs">${otherLangs()}</p>
<p>青梧道是一款<b>五行文化学习与自我认知</b>应用，内容仅供参考。</p>
<p class="item">${DOT}${qnT('排盘记录', 'Chart records ')}<b>默认只存在你的设备上</b>；登录并验证邮箱或手机号后，云同步会自动开启，把它们备份到服务器，可随时关闭。</p>
<p class="item">${DOT}生成深度解读、发到邮箱等你主动使用的功能会经过服务器，详见隐私政策第 3 节。</p>
<p class="item">${DOT}使用统计默认关闭。运营方开启后按账号归集（假名化），不含命局与出生信息，没有单独的开关。</p>
${isNativeApp() && html`<p class="item">${DOT}新装 App 首次启动会读取一次剪贴板，仅用于识别青梧道分享链接以带上推荐人，不上传其它内容。</p>`}
<p class="item">${DOT}继续使用即表示你已阅读并同意《${link('隐私政策', privacy)}》与《${link('用户协议', terms)}${qnT('》。', '.')}</p>`
}

function changes(): Markup {
  const last = access.qwAiPublic()
    ? '另补充了消息与通知、手机号登录与无邮箱账号、AI 小助理对话保存与删除的说明。'
    : '另补充了消息与通知、手机号登录与无邮箱账号的说明。'
  return html`<p>我们更新了隐私政策，主要变化如下：</p>
<p class="item">${DOT}逐项写明了会经过服务器的功能，没有新增收集：生成深度解读时留存的称呼、出生信息和报告、发到邮箱、专家解读与起名申请。使用统计默认不收集；开启后按账号计算的标识归集，是假名化而不是匿名，运营方可以按账号查到。操作日志现在也列出设备状态。</p>
<p class="item">${DOT}云同步在登录并验证后会自动开启，可随时关闭。对比、合盘等多人记录与排盘记录一样备份，登录你的账号才能取回，注销账号时一并删除。</p>
<p class="item">${DOT}操作日志：登录期间新建、修改、删除、分享和导出排盘记录，会记入本应用自己的服务器，用来追查同步问题，保留 30 天。</p>
<p class="item">${DOT}列出了使用的外部服务与 SDK（登录、短信、邮件）。</p>
<p class="item">${DOT}${last}</p>
<p class="item">${DOT}继续使用即表示你同意更新后的${link('隐私政策', LEGAL_PAGES.privacy)}</p>`
}
