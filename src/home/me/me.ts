/**
 * The Me page: account, what belongs to the user, settings, help. Its rows are data and read everything afresh at each
 * drawing. The controls of home's settings are not drawn again: they move into their rows and keep their state.
 */
import { qwNickInitial } from '../../account/chips.ts'
import { qwMeMidHtml } from '../../account/member_badge.ts'
import { jqAlarmInit, qwJqAlarmOn } from '../../almanac/terms/alarm.ts'
import { cloud } from '../../archive/ports.ts'
import { ppGetRecords } from '../../archive/store.ts'
import { actions, tapAction } from '../../base/actions.ts'
import { all, byId } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html, type Markup } from '../../base/html.ts'
import { ppNoteBtnOn } from '../../chart/result/header.ts'
import { QC } from '../../cloud/qc.ts'
import { qwFestAlarmOn } from '../../daily/start.ts'
import { qwTstOn } from '../../engine/birth_chart.ts'
import { qnT } from '../../i18n/lang.ts'
import { qwNtcMeRow, qwSupportMeRow } from '../../notices/start.ts'
import { isNativeApp } from '../../shell/bridge.ts'
import { icon } from '../../shell/icons.ts'
import { APP_VERSION, QW_APP_BY_URL } from '../../shell/mode.ts'
import { patch } from '../../shell/patch.ts'
import { modules } from '../../shell/ports.ts'
import { activeScreen, qwOnShowAdd, show } from '../../shell/screens.ts'
import { qwMyRefCode } from '../../shell/sharing/share_links.ts'
import { asTabSwitch, setTabCur } from '../../shell/tabs.ts'
import { appToast } from '../../shell/toast.ts'
import { qwAiMeRow, qwFabAiMeRow } from '../assistant.ts'
import { qwFabOn } from '../fab/fab_settings.ts'
import { LEGAL_PAGES } from '../legal/consent.ts'
import { qwWidgetStatusLoad, qwWidgetStatusVal } from '../phone/widgets.ts'
import { type MeRow, qwMeRow } from './me_row.ts'
import { turn } from './me_switch.ts'
import './me.css'

type Rows = readonly (MeRow | null)[]

/** Only where there is a service. */
const served = (row: () => MeRow | null) => (QC.base ? row() : null)

function personal(): Rows {
  const code = qwMyRefCode()
  return [
    { id: 'me-reports', icon: 'doc', title: '我的报告', tap: 'qwMyReports' },
    served(qwAiMeRow),
    { icon: 'gift', title: '我的分享码', value: code && html`<span class="num">${code}</span>`, tap: 'qwRefSheet' },
    served(qwNtcMeRow),
  ]
}

function settings(): Rows {
  const toggle = (key: string, tap: string, label: string, on: boolean) => ({ key, tap, label, on })
  return [
    { id: 'me-theme-wrap', icon: 'sun', title: '外观', holds: 'home-theme-row' },
    { id: 'me-pal-wrap', icon: 'palette', title: '主题色', holds: 'home-palette-row' },
    { id: 'me-lang-wrap', icon: 'lang', title: '语言', holds: 'home-lang-row' },
    {
      id: 'me-tst',
      icon: 'tst',
      title: '采用真太阳时',
      note: '关闭后按钟表时间（单独设置的除外）',
      toggle: toggle('qw_tst', 'qwTstToggle', '采用真太阳时开关', qwTstOn()),
    },
    {
      icon: 'bell',
      title: '节气提醒',
      toggle: toggle('qw_jq_alarm', 'qwJqAlarmToggle', '节气提醒开关', qwJqAlarmOn()),
      when: !modules.qwModOff('huangli'),
    },
    {
      icon: 'cake',
      title: '节日提醒',
      toggle: toggle('qw_fest_alarm', 'qwFestToggle', '节日提醒开关', qwFestAlarmOn()),
    },
    {
      icon: 'fab',
      title: '快捷浮窗',
      note: '页面空白处才显示，不挡内容',
      toggle: toggle('qw_fab', 'qwFabToggle', '快捷浮窗开关', qwFabOn()),
    },
    served(qwFabAiMeRow),
    { id: 'me-fabsz-wrap', icon: 'fabsz', title: '浮窗大小', holds: 'home-fabsz-row' },
    { id: 'me-qncfg', icon: 'pen', title: '案主笔记配置', tap: 'qwNoteCfgMe', when: ppNoteBtnOn() },
    {
      id: 'me-widget-wrap',
      icon: 'widget',
      title: '安装桌面小组件',
      value: qwWidgetStatusVal(),
      tap: 'qwWidgetSheet',
      when: isNativeApp(),
    },
  ]
}

function about(): Rows {
  return [
    served(qwSupportMeRow),
    { icon: 'pen', title: '意见反馈', tap: 'qwFeedbackDialog' },
    { icon: 'doc', title: '用户协议', tap: 'openDoc', doc: LEGAL_PAGES.terms },
    { icon: 'shield', title: '隐私政策', tap: 'openDoc', doc: LEGAL_PAGES.privacy },
    {
      icon: 'info',
      title: html`关于 <small class="num">v${APP_VERSION}</small>`,
      value: '漫溯工坊 · 出品',
      tap: 'qwAboutTap',
    },
    { icon: 'web', title: '切回网页版', tap: 'qwMeExitApp', when: QW_APP_BY_URL },
  ]
}

/** Whether a row leads anywhere on this device, today. */
function offered(row: MeRow | null): row is MeRow {
  if (!row || row.when === false) return false
  return row.holds ? !!byId(row.holds) : !!tapAction(row.toggle?.tap ?? row.tap ?? '')
}

const live = () =>
  ppGetRecords().filter(record => !record.deletedAt && !(record as { deleted?: unknown }).deleted).length

function head(count: number): Markup {
  const link = !!tapAction('openAccount')
  const open = link && html` data-tap="openAccount"`
  // the whole head can be tapped; the name is what the keyboard and screen readers find
  const opens = (name: Markup) => (link ? html`<button${open}>${name}</button>` : name)
  const go = link && icon('go', 'go')
  const nick = QC.loggedIn() ? QC.nick() : ''
  if (!nick && !link) return html``
  if (!nick) {
    const words = qnT(`登录后记录可云端备份 · 本机 ${count} 条`, `Sign in to back up · ${count} local`)
    return html`<div class="me" id="me-head" data-n="${count}"${open}><i class="ava">${icon('user')}</i><span>${opens(html`<b>登录 / 注册</b>`)}<small>${words}</small></span>${go}</div>`
  }
  const words = qnT(`${stored()} · ${count} 条记录`, `${stored()} · ${count} record${count === 1 ? '' : 's'}`)
  const id = qwMeMidHtml()
  return html`<div class="me" id="me-head" data-n="${count}"${open}><i class="ava qw-raw">${qwNickInitial(nick)}</i><span>${opens(html`<b class="qw-raw">${nick}</b>`)}${id && html`<small class="num">${id}</small>`}<small>${words}</small></span>${go}</div>`
}

/** Where the records are kept now. */
function stored(): string {
  if (navigator.onLine === false) return qnT('离线本地存储', 'Offline')
  return cloud.syncOn() ? qnT('云端备份已开启', 'Backup on') : qnT('本地存储', 'Local only')
}

function foot(): Markup {
  const button = (tap: string, cls: string, label: string) =>
    QC.loggedIn() && tapAction(tap) && html`<button class="${cls}" data-tap="${tap}">${label}</button>`
  const minors = qnT(
    '平台所有产品拒绝向未成年人提供服务，仅供娱乐和参考',
    'Not intended for minors. For entertainment and reference only.',
  )
  return html`<div class="me-foot"><p class="note">${minors}</p><p class="note">© 漫溯工坊 · 保留所有权利</p>${button('qcLogout', 'btn wide', '退出登录')}${button('qcDeleteAccount', 'tap danger', '注销账号（慎用）')}</div>`
}

/** Draws the page anew. */
export function renderMe(): void {
  const body = byId('me-body')
  if (!body) return
  const groups = [personal, settings, about].map(rows => (guard('rows of Me', rows) ?? []).filter(offered))
  const cards = groups.map(rows => rows.length > 0 && html`<div class="card">${rows.map(qwMeRow)}</div>`)
  const page = html`${head(guard('number of records', live, 0))}${cards}${foot()}`

  const focused = document.activeElement
  // what is in the page's body when that is replaced is lost
  giveBack()
  patch(body, page)
  for (const { id = '', holds = '' } of groups.flat()) {
    const control = byId(holds)
    if (control) byId(id)?.append(control)
  }
  const language = byId('me-lang-wrap')
  if (language) language.hidden = !!byId('home-lang-row')?.hidden
  if (focused instanceof HTMLElement && focused !== document.activeElement && body.contains(focused)) {
    focused.focus({ preventScroll: true })
  }
}

/** Puts the controls back among home's settings, which a web page shows. */
function giveBack(): void {
  for (const control of all('#me-body .set > .set')) {
    const next = control.id === 'home-fabsz-row' ? null : byId('home-tst-row')
    byId('home-set')?.insertBefore(control, next)
  }
}

/** Shows the page, which is drawn once more when the account has been fetched. */
export function openMe(): void {
  show('screen-me')
  if (QC.loggedIn()) void QC.refresh()
  if (isNativeApp()) guard('widget status', qwWidgetStatusLoad)
}

/** Opens it as a tap on its tab does: no way back leads here. */
export function openMeTab(): void {
  setTabCur('me')
  asTabSwitch(openMe)
}

/** Redraws the page when the number of records is another one than its head says. */
export function qwMeCountSync(): void {
  const said = activeScreen() === 'screen-me' && byId('me-head')?.dataset.n
  if (said && said !== String(live())) renderMe()
}

/** Leaves app mode: the same address without the parameter that asked for it. */
function qwMeExitApp(): void {
  const url = new URL(window.location.href)
  url.searchParams.delete('app')
  window.location.replace(url.href)
}

/** Switches the reminders of birthdays and festivals. */
function qwFestToggle(): void {
  const on = !qwFestAlarmOn()
  if (turn('qw_fest_alarm', on)) {
    appToast(on ? qnT('节日提醒已开启', 'Festival alerts on') : qnT('节日提醒已关闭', 'Festival alerts off'))
  }
}

qwOnShowAdd(id => id === 'screen-cover' && giveBack())
/** Switches the announcement of solar terms. */
function qwJqAlarmToggle(): void {
  const on = !qwJqAlarmOn()
  if (!turn('qw_jq_alarm', on)) return
  jqAlarmInit()
  appToast(on ? qnT('节气提醒已开启', 'Solar term alerts on') : qnT('节气提醒已关闭', 'Solar term alerts off'))
}

actions('tap', { qwMeExitApp, qwFestToggle, qwJqAlarmToggle })
