/** How to reach the people behind the app by chat: a code to scan, an ID and a greeting to copy; else by e-mail. */
import './support.css'
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, type Markup } from '../base/html.ts'
import { QC } from '../cloud/qc.ts'
import type { SupportConfig } from '../cloud/service_config.ts'
import { APP_LANG, qnEn, qnT, qwL3 } from '../i18n/lang.ts'
import { s2t } from '../i18n/s2t.ts'
import { isNativeApp, nativePlatform } from '../shell/bridge.ts'
import { qwCopyText } from '../shell/copy.ts'
import { appDialog, appDialogCancel } from '../shell/dialog.ts'
import { downloadFile } from '../shell/download.ts'
import { icon } from '../shell/icons.ts'
import { APP_VERSION } from '../shell/mode.ts'
import { fileToShare, shareNatively } from '../shell/native_share.ts'
import { qwTrack } from '../shell/ports.ts'
import { appToast } from '../shell/toast.ts'
import { contactMail, hasAddress } from './mail.ts'
import type { SupportContext } from './support_offer.ts'

/**
 * Shows the support sheet and carries out its buttons: saving the code, copying the ID or the
 * note, and writing an e-mail. The sheet is built from the support configuration at hand, with
 * wording that depends on device, language and sign-in. `shown` remembers where and why it was
 * opened, which the log and the mail button read later. `told` keeps the log from repeating a step
 * too soon. Saving tries the native share sheet first, then a download, then advice to press and
 * hold.
 */
const SAVED_ZH = '已保存。打开微信「扫一扫」→ 点「相册」选这张图'
const SAVED_EN = 'Saved. Open WeChat “Scan” → “Album” and pick this image'

/** The sheet that is open, or was last. */
let shown: { ctx: SupportContext; topic: string } = { ctx: 'other', topic: '' }

/**
 * Without a support configuration nothing opens. The promise settles once the dialog has been
 * answered.
 */
export async function qwSupportSheet({
  ctx = 'other',
  topic = '',
}: {
  ctx?: SupportContext
  topic?: string
} = {}): Promise<void> {
  const contact = QC.support()
  if (!contact) return
  // Set before `ksLog`, which takes its context from here and would otherwise report the place of
  // the sheet before.
  shown = { ctx, topic }
  qwTrack.feature(`ks_open_${ctx}`)
  ksLog('open')
  // what it brings is shown the next time
  void QC.loadSupport().catch(() => {})
  // Not awaited yet: the class below has to be set while the dialog is open, and taken off after
  // the answer, as the element is shared with other dialogs.
  const answer = appDialog({
    type: 'neutral',
    icon: 'kefu',
    title: qnT('联系客服', 'Contact support'),
    message: qwSupportBlockHtml(contact),
    buttons: [{ label: qnT('好的', 'OK'), value: false, primary: true }],
  })
  const dialog = byId('app-dialog')
  dialog?.classList.add('ks')
  await answer
  dialog?.classList.remove('ks')
}

/** A text of the configuration in the page's language, and whether the page must leave it alone. */
function own(texts: SupportConfig['name']): Markup | null {
  const tw = APP_LANG === 'tw' && texts.tw
  // On a traditional page a missing `tw` falls back to `zh`, left unmarked so that the page may
  // convert it. On an English page a missing `en` gives null, and the line is left out.
  const text = tw || (qnEn() ? texts.en : texts.zh)
  return text ? html`<span class="${(tw || qnEn()) && 'qw-raw'}">${text}</span>` : null
}

/** What one writes to be recognised. */
function ksRemark(): string {
  // At most 24 characters of the ID are used; without an ID the name stands alone.
  const id = QC.memberId().slice(0, 24)
  if (qnEn()) return id ? `QingWu Dao ID ${id}` : 'QingWu Dao'
  const text = id ? `青梧道·ID ${id}` : '青梧道'
  return APP_LANG === 'tw' ? s2t(text) : text
}

function isMobile(): boolean {
  if (isNativeApp() || window.matchMedia?.('(pointer:coarse)').matches) return true
  // A width of 0 counts as 1024, so an unknown width does not make a desktop mobile. A desktop
  // window 600 wide does count as mobile.
  return (window.innerWidth || 1024) <= 640 || /android|iphone|ipad|ipod|mobile|harmonyos/i.test(navigator.userAgent)
}

const inWechat = () => /micromessenger/i.test(navigator.userAgent)

/**
 * The order matters: no picture leaves searching by ID, a desktop can be scanned from a phone, and
 * inside WeChat a long press is enough. The rest have to save the picture first.
 */
function hint({ img, wechatId }: SupportConfig): string {
  if (!img) return qnT('复制微信号，打开微信搜索添加', 'Copy the WeChat ID and search it in WeChat to add us')
  if (!isMobile()) return qnT('用手机微信「扫一扫」添加', 'Scan with WeChat on your phone to add us')
  if (inWechat()) return qnT('长按二维码，识别后添加', 'Press and hold the QR code to add us')
  return wechatId
    ? qnT(
        '保存二维码，在微信「扫一扫」→「相册」里选它；或复制微信号去微信搜索',
        'Save the QR code and pick it in WeChat Scan → Album, or copy the WeChat ID and search it',
      )
    : qnT('保存二维码，在微信「扫一扫」→「相册」里选它', 'Save the QR code and pick it in WeChat Scan → Album')
}

function line(label: string, value: string, tap: string, heard: string): Markup {
  // `heard` tells the copy buttons apart for screen readers, since their visible text is the same.
  return html`<div class="ks-row"><span>${label}</span><b class="qw-raw">${value}</b><button data-tap="${tap}" aria-label="${heard}">${icon('copy')}${qnT('复制', 'Copy')}</button></div>`
}

function qwSupportBlockHtml(contact: SupportConfig): Markup {
  const { img, imgView, wechatId, name, note } = contact
  const mobile = isMobile()
  const guest = QC.loggedIn() ? '' : qnT('；验证消息里再写上你的称呼', '; add your name to the request')
  // Offered where the code is on the very device that should scan it, except inside WeChat. The
  // hidden line is revealed by `ksSave`.
  const save =
    img &&
    mobile &&
    !inWechat() &&
    html`<button class="btn wide" data-tap="ksSave">${qnT('保存二维码', 'Save QR code')}</button><p class="ks-hint" id="ks-saved" hidden>${qnT(SAVED_ZH, SAVED_EN)}</p>`
  return html`<p>${qnT('使用帮助、意见交流或加入交流群，可以添加客服微信。', 'Add our support on WeChat for help, feedback or our community group.')}</p>
${img && html`<img class="ks-qr${!mobile && ' far'}" src="${imgView || img}" alt="${qnT('客服微信二维码', 'Support WeChat QR code')}">`}
${own(name) && html`<p class="ks-name">${own(name)}</p>`}
${wechatId && line(qnT('微信号', 'WeChat ID'), wechatId, 'ksCopyId', qnT('复制微信号', 'Copy WeChat ID'))}
${line(qnT('验证消息', 'Note'), ksRemark(), 'ksCopyNote', qnT('复制验证消息', 'Copy the note'))}
<p class="ks-hint">${hint(contact)}${guest}</p>${save}
${own(note) && html`<p class="ks-hint">${own(note)}</p>`}
<div class="ks-safe"><span>${qnT('客服不会索要密码或验证码', 'We never ask for your password or verification code')}</span>${hasAddress() && html`<button data-tap="ksMail">${qnT('也可以发邮件', 'Or email us')}</button>`}</div>`
}

const told = new Map<string, number>()

/** Tells the service how far somebody came, once in ten minutes for each step. */
function ksLog(act: string): void {
  const { ctx } = shown
  const key = `${ctx}|${act}`
  // The key joins place and step, such as `me|copy`: copying again after nine minutes sends
  // nothing, while `me|save` has its own ten minutes. Guests are not reported.
  if (!QC.loggedIn() || Date.now() - (told.get(key) ?? 0) < 600_000) return
  // Noted before the request goes out, so a failed one is not repeated within the ten minutes
  // either.
  told.set(key, Date.now())
  const plat = isNativeApp() ? nativePlatform().toLowerCase().slice(0, 12) || 'app' : 'web'
  QC.ask('POST /support/lead', { ctx, act, plat, ver: APP_VERSION }, { once: true }).catch(() => {})
}

async function ksSave(): Promise<void> {
  const img = QC.support()?.img
  if (!img) return
  qwTrack.feature('ks_save')
  ksLog('save')
  // An address ending in `.PNG?x=1` gives `png`; one without a png or webp ending is named `jpg`.
  const ending = /\.(png|webp)(\?|$)/i.exec(img)?.[1]?.toLowerCase() ?? 'jpg'
  const saved = await vpSaveImg(img, `qingwudao-support.${ending}`, qwL3('客服二维码', 'Support QR code'))
  // Nothing to say here: `vpSaveImg` has shown its own advice, or the share sheet was left without
  // sharing.
  if (!saved) return
  // The sheet may have been closed while the picture was loading; then the line is gone and the
  // toast alone tells.
  const line = byId('ks-saved')
  if (line) line.hidden = false
  appToast(qnT(SAVED_ZH, SAVED_EN), 3600)
}

/** Saves or shares a picture; false when that did not happen. */
async function vpSaveImg(address: string, name: string, title: string): Promise<boolean> {
  // A refused answer and a broken connection both end as null, so a single check below covers
  // them.
  const file = await fetch(address, { mode: 'cors' })
    .then(answer => (answer.ok ? answer.blob() : null))
    .catch(() => null)
  if (file && isNativeApp()) {
    const sheet = { title, dialogTitle: qwL3('保存 / 分享', 'Save / Share') }
    const shared = await shareNatively(sheet, async () => fileToShare(name, await base64(file)))
    // Leaving the share sheet ends here with false; just a failure goes on to the download.
    if (shared !== 'failed') return shared === 'done'
  }
  try {
    // Thrown to reach the same advice as a download that fails.
    if (!file) throw new Error('no picture')
    downloadFile(file, name)
    return true
  } catch {
    appToast(qnT('请长按二维码保存到相册', 'Press and hold the QR code to save it'), 3200)
    return false
  }
}

function base64(file: Blob): Promise<string> {
  return new Promise((done, fail) => {
    const reader = new FileReader()
    // A data URL reads `data:image/png;base64,AAAA`; the part after the comma is the bare content
    // that `fileToShare` is given.
    reader.onload = () => done(String(reader.result).split(',')[1] ?? '')
    reader.onerror = () => fail(reader.error)
    reader.readAsDataURL(file)
  })
}

actions('tap', {
  ksSave,
  ksCopyId() {
    qwTrack.feature('ks_copy')
    ksLog('copy')
    qwCopyText(
      QC.support()?.wechatId,
      qnT('微信号已复制，打开微信搜索添加', 'WeChat ID copied. Search it in WeChat to add us'),
    )
  },
  ksCopyNote() {
    qwTrack.feature('ks_copy_rmk')
    ksLog('remark')
    qwCopyText(ksRemark(), qnT('已复制，加好友时粘贴到验证消息里', 'Copied. Paste it into your friend request'))
  },
  ksMail() {
    qwTrack.feature('ks_mail')
    ksLog('mail')
    // The sheet is closed before the mail opens. `shown` outlives it, so the topic is still there
    // on the next line.
    appDialogCancel()
    contactMail(shown.topic || '使用帮助')
  },
})
