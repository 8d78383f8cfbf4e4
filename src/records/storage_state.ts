/** Where the records are kept: the sign in the screen's head, and what it says when it is opened. */
import { cloud } from '../archive/ports.ts'
import { actions, tapAction } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { QC } from '../cloud/qc.ts'
import { qnT, qwL3 } from '../i18n/lang.ts'
import { type IconName, icon } from '../shell/icons.ts'
import { overlay } from '../shell/overlays.ts'
import { recKind } from './other_lists.ts'

/**
 * The first case that applies wins: a device offline says so even when backup is on, and a kind
 * with `onlyHere` text shows that before the sync setting is asked.
 */
function stateNow(): readonly [icon: IconName, zh: string, en: string] {
  if (navigator.onLine === false) return ['cloudOff', '离线 · 只存本机', 'Offline · on this device only']
  const only = recKind().onlyHere?.()
  if (only) return ['device', ...only[0]]
  return cloud.syncOn()
    ? ['cloudOk', '云端备份已开启', 'Cloud backup on']
    : ['device', '只存本机', 'On this device only']
}

/** Writes the state on its sign and into what that opens. */
export function recStoreSync(): void {
  const [picture, zh, en] = stateNow()
  setHtml(byId('rec-store'), html`${icon(picture)}<span>${qnT(zh, en)}</span>`)
  byId('rec-store')!.title = qwL3(zh, en)
  // Sharing is named only when `tapAction` finds its action; otherwise the entry is falsy and the
  // filter drops it, so no stray slash is left: "edit / delete".
  const more = [tapAction('ppSharePoster') && qnT('分享', 'share')]
  const left = [qnT('修改', 'edit'), ...more, qnT('删除', 'delete')].filter(Boolean).join(' / ')
  setHtml(
    byId('rec-info-pop'),
    html`<b id="rec-stline">${qnT(zh, en)}</b>${qnT(
      `保存的时间局 · 左滑${left} · 右滑星标 / 标记（电脑：悬停或右键）`,
      `Saved charts · swipe left to ${left}, right to star / tag (computer: hover or right-click)`,
    )}${tapAction('openAccount') && html`<button id="rec-cloudhint" data-tap="openAccount">${recCloudHint()}</button>`}`,
  )
}

/**
 * Being offline plays no part here, unlike in the sign. Signing in comes first, then switching
 * backup on; the second text of `onlyHere` shows only when both are done.
 */
function recCloudHint(): Markup {
  if (!QC.loggedIn())
    return html`${qnT('登录后记录可云端备份 · 换设备也能恢复', 'Sign in to back records up and restore them on any device')}`
  if (!cloud.syncOn()) {
    return html`${qnT('云端备份未开启 · 点此到账号页开启，换设备也能恢复', 'Cloud backup is off · turn it on in your account to restore on any device')}`
  }
  const only = recKind().onlyHere?.()
  if (only) return html`${qnT(...only[1])}`
  const mail = !QC.verified() && qnT(' · 邮箱未验证', ' · email not verified')
  return html`${qnT('云端备份已开启 · 换设备登录即可恢复', 'Cloud backup is on · sign in on another device to restore')}${mail}`
}

/** A tap keeps it open, a mouse only looks in. */
let recInfoPinned = false

function recInfoShow(on: boolean): void {
  byId('rec-info-pop')!.hidden = !on
  byId('rec-store')!.setAttribute('aria-expanded', String(on))
}

function recInfoPin(on: boolean): void {
  recInfoPinned = on
  recInfoShow(on)
}

/**
 * Touch browsers send mouse events after a tap as well, hence the media query. While pinned,
 * leaving the sign with the mouse hides nothing.
 */
function recInfoHover(on: boolean): void {
  if (!recInfoPinned && window.matchMedia('(hover:hover)').matches) recInfoShow(on)
}

// The pin is toggled, not the visibility: a click on a sign whose text already shows by hovering
// keeps it open, and the next click hides it.
actions('tap', { recInfoToggle: () => recInfoPin(!recInfoPinned) })

/** Starts the listeners. Called once. */
export function startStorageState(): void {
  const sign = byId('rec-store')!
  const pop = byId('rec-info-pop')!
  sign.addEventListener('mouseenter', () => recInfoHover(true))
  sign.addEventListener('mouseleave', () => recInfoHover(false))
  // The sign is left out because its own click follows the mousedown: unpinned here, it would be
  // pinned again at once.
  document.addEventListener('mousedown', ({ target }) => {
    if (recInfoPinned && !sign.contains(target as Node) && !pop.contains(target as Node)) recInfoPin(false)
  })
  for (const event of ['online', 'offline', 'qw:auth']) window.addEventListener(event, recStoreSync)
  // Found by visibility, so text shown by hovering counts too; closing also clears the pin.
  overlay({ id: 'rec-info-pop', find: () => (pop.hidden ? null : pop), close: () => recInfoPin(false) })
}
