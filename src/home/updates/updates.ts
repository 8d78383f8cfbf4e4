/**
 * New versions of the app. The native app recommends or demands an update, a web page offers to be loaded again. The
 * service says which versions there are.
 */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html, type Markup } from '../../base/html.ts'
import { pause } from '../../base/pause.ts'
import { asRecord, local } from '../../base/storage.ts'
import { onVisible } from '../../base/visible.ts'
import { ymd } from '../../calendar/date_text.ts'
import { localDay } from '../../calendar/dates.ts'
import { QC } from '../../cloud/client.ts'
import { fetchRelease, releaseCfg } from '../../cloud/config.ts'
import type { ReleaseConfig } from '../../cloud/release_config.ts'
import { APP_LANG, qnT } from '../../i18n/lang.ts'
import { comeBack } from '../../i18n/ports.ts'
import { appDialog, appDialogClose } from '../../shell/dialog.ts'
import { icon } from '../../shell/icons.ts'
import { isOutsideLink, qwOpenExt } from '../../shell/links.ts'
import { APP_VERSION } from '../../shell/mode.ts'
import { qwEscOpen } from '../../shell/overlays.ts'
import { appToast } from '../../shell/toast.ts'
import { access } from '../ports.ts'
import { appPlatform } from './engine_info.ts'
import { qwUpdDecide, qwVerCmp, type UpdateDecision, withoutAi } from './update_rules.ts'
import './updates.css'

/** The local date of the last automatic check. */
const DAY = 'qw_upd_day'
/** The update that the native app cannot do without. */
const FORCED = 'qw_upd_force'

/** That update, until a later check lifts it. */
let demanded: UpdateDecision | null = null
export const updateDemanded = () => demanded !== null
/** Its dialog comes back again and again. */
let insisting = false
/** It is the dialog on screen. */
let asking = false
let booted = false

/** The day's check. An update that was demanded before is demanded again, also without network. */
export async function qwUpdBoot(): Promise<void> {
  if (!booted) onVisible('updates', onReturn)
  booted = true
  if (appPlatform() === 'web') return qwUpdWebCheck()
  demanded ??= storedForce()
  if (demanded) void showWhenFree(demanded)
  else local.remove(FORCED)
  if (local.read(DAY) === today() && !demanded) return
  local.write(DAY, today())
  await qwUpdCheck()
}

/** On the phone a new day checks again. */
function onReturn(): void {
  if (appPlatform() === 'web' || local.read(DAY) === today()) return
  setTimeout(() => guard('updates', qwUpdBoot), 1500)
}

/** Asks the service and acts on the answer. A check that the user has asked for always answers. */
export async function qwUpdCheck(manual = false): Promise<UpdateDecision | undefined> {
  if (!QC.base && !releaseCfg()) {
    // nobody to ask, with or without a network
    if (manual) {
      const version = `v${APP_VERSION}`
      appToast(
        qnT(`当前版本 ${version}，这个版本不能检查更新`, `This is ${version}. It cannot check for updates.`),
        2600,
      )
    }
    return undefined
  }
  if (manual) appToast(qnT('正在检查更新…', 'Checking for updates…'))
  const release = await fetchRelease().catch(() => undefined)
  if (release === undefined) {
    if (manual) {
      appToast(qnT('检查失败，请联网后重试', "Couldn't check for updates. Please try again online."), 2600)
    }
    return undefined
  }
  const decision = decide(release)
  const native = appPlatform() !== 'web'
  if (native) qwUpdMark(decision)
  if (decision.kind === 'update' || decision.kind === 'force') {
    if (!native) qwUpdBar(decision)
    if (manual) {
      byId('app-toast')?.classList.remove('show')
      void qwUpdShow(decision)
    } else void showWhenFree(decision)
  } else if (manual) {
    appToast(qnT(`已是最新版本（v${APP_VERSION}）`, `You're up to date (v${APP_VERSION})`), 2400)
  }
  return decision
}

/** Offers the refresh bar for what the page already knows. */
export function qwUpdWebCheck(): void {
  if (!booted || appPlatform() !== 'web' || comeBack.splashOn()) return
  const decision = decide(releaseCfg())
  if (decision.kind === 'update' || decision.kind === 'force') qwUpdBar(decision)
}

function decide(release: ReleaseConfig | null): UpdateDecision {
  return qwUpdDecide(APP_VERSION, release?.[appPlatform()], APP_LANG)
}

/** Keeps a forced update for the next start, or lifts the one before. */
function qwUpdMark({ kind, min, latest, url, notes }: UpdateDecision): void {
  demanded = kind === 'force' ? { kind, min, latest, url, notes } : null
  if (demanded) local.writeJson(FORCED, { min, latest, url, notes })
  else {
    local.remove(FORCED)
    if (asking) appDialogClose('off')
  }
}

/** The forced update of an earlier check, while it concerns this version. */
function storedForce(): UpdateDecision | null {
  const stored = asRecord(local.readJson(FORCED))
  const [min, latest, url, notes] = ['min', 'latest', 'url', 'notes'].map(key => String(stored[key] ?? '')) as [
    string,
    string,
    string,
    string,
  ]
  if (!min || qwVerCmp(APP_VERSION, min) >= 0) return null
  return { kind: 'force', min, latest: latest || min, url, notes }
}

async function showWhenFree(decision: UpdateDecision): Promise<void> {
  await screenFree()
  // while it waited, another check may have lifted it
  if (decision.kind !== 'force' || demanded || appPlatform() === 'web') await qwUpdShow(decision)
}

/** Shows the dialog of a decision; whether the user updates. For a forced update that is settled at once. */
async function qwUpdShow(decision: UpdateDecision): Promise<boolean> {
  const { kind, latest, url } = decision
  const later = { label: qnT('稍后', 'Later'), value: false }
  const update = { label: qnT('去更新', 'Update'), value: true, primary: true }
  if (appPlatform() === 'web') {
    const refresh = await appDialog({
      type: 'info',
      icon: 'spark',
      title: qnT('页面已更新', 'Page updated'),
      message: qnT(
        `青梧道网页版已更新到 v${latest}，刷新后即可使用新版本。`,
        `QingWu Dao on the web has been updated to v${latest}. Refresh to use it.`,
      ),
      buttons: [later, { label: qnT('立即刷新', 'Refresh now'), value: true, primary: true }],
    })
    if (refresh === true) window.location.reload()
    return refresh === true
  }
  if (kind === 'force') {
    if (insisting) return false
    demanded ??= decision
    void insist()
    return true
  }
  const answer = await appDialog({
    type: 'info',
    icon: 'spark',
    title: qnT(`发现新版本 v${latest}`, `New version v${latest}`),
    message: html`<p>${qnT(
      `当前版本 v${APP_VERSION}，建议更新到新版本。`,
      `You're on v${APP_VERSION}. We recommend updating.`,
    )}</p>${whatIsNew(decision)}`,
    buttons: [later, update],
  })
  if (answer === true) openRelease(url)
  return answer === true
}

/** Shows the forced update again after every answer, until it is lifted. */
async function insist(): Promise<void> {
  insisting = true
  while (demanded) {
    const { latest, url } = demanded
    asking = true
    const answer = await appDialog({
      type: 'warn',
      title: qnT('需要更新到新版本', 'Update required'),
      message: html`<p>${qnT(
        `当前版本 v${APP_VERSION} 已停止支持，请更新到 v${latest} 后继续使用。`,
        `v${APP_VERSION} is no longer supported. Please update to v${latest} to continue.`,
      )}</p>${whatIsNew(demanded)}`,
      buttons: [{ label: qnT('去更新', 'Update'), value: 'go', primary: true }],
      cancelValue: 'stay',
      takeoverValue: 'stay',
    })
    asking = false
    if (answer === 'go') openRelease(url)
    await pause(600)
  }
  insisting = false
}

function whatIsNew({ notes }: UpdateDecision): Markup | false {
  const words = access.qwAiPublic() ? notes.trim() : withoutAi(notes)
  return words !== '' && html`<p class="upd-notes"><b>${qnT('更新说明', "What's new")}</b>${words}</p>`
}

const GET_IT = 'Please get the new version from your app store or contact support'

function openRelease(url: string): void {
  if (isOutsideLink(url)) qwOpenExt(url)
  else appToast(qnT('请前往应用市场或联系客服获取新版本', GET_IT), 3600)
}

/** Shows the bar that loads the page again. */
function qwUpdBar({ latest }: UpdateDecision): void {
  if (!byId('upd-bar')) {
    const bar = html`<button id="upd-bar" data-tap="updReload">${icon('refresh')}<span>页面已更新，点此刷新</span></button>`
    document.body.insertAdjacentHTML('beforeend', bar.toString())
  }
  const bar = byId('upd-bar')!
  bar.dataset.ver = latest
  bar.classList.add('show')
}

/** Waits until nothing lies over the page that the user could close; `tries` half seconds at most. */
export async function screenFree(tries = Number.POSITIVE_INFINITY): Promise<void> {
  for (let i = 0; i < tries && qwEscOpen().length; i++) await pause(500)
}

const today = () => ymd(localDay())

actions('tap', { updReload: () => window.location.reload() })
