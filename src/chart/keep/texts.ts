/** What the user is told about a chart that was saved. */
import { ppNoName } from '../../archive/names.ts'
import { cloud } from '../../archive/ports.ts'
import { html, type Markup } from '../../base/html.ts'
import { QC } from '../../cloud/client.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import { qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'

export type Saved = 'overwritten' | 'saveas' | 'saved' | 'auto'

export function ppSavedMsg(kind: Saved, name = ppNoName()): Markup {
  const kept = qnRaw(name)
  const texts: Record<Saved, Markup | string> = {
    overwritten: qnT(html`已覆盖「${kept}」`, html`Overwrote "${kept}"`),
    saveas: qnT(html`已另存为「${kept}」`, html`Saved as "${kept}"`),
    saved: qnT('已保存到「排盘记录」', 'Saved to Records'),
    auto: qnT('已自动保存到「排盘记录」', 'Auto-saved to Records'),
  }
  return html`${texts[kind]}${ppSaveWhere()}`
}

/** Where a saved chart is kept, as the end of a sentence. */
export function ppSaveWhere(): string {
  if (cloud.syncOn()) return qnT(' · 正在同步到云端', ' · syncing to cloud')
  // without a service there is nothing to sign in to
  if (!QC.base) return qnT(' · 仅存本机', ' · on this device only')
  return QC.loggedIn()
    ? qnT(' · 仅存本机（账号页可开「云端同步」）', ' · local only (turn on Cloud Sync in Account)')
    : qnT(' · 仅存本机（登录后可云端备份）', ' · local only (sign in to back up)')
}

export function ppInRecordsMsg(name: string): Markup {
  const kept = qnRaw(name)
  return qnT(html`这张盘已在记录里：「${kept}」`, html`This chart is already in Records: "${kept}"`)
}

export function ppNotSavedMsg(): string {
  return qnT('时间局没有保存成功，请再试一次', 'The chart could not be saved. Please try again')
}

/** Why birth data make no chart. */
export function ppBadChartMsg({ cal }: ChartInput): string {
  if (cal !== 'ganzhi') return ppBadDateMsg()
  return qnT('这组四柱不完整，请换一组再试', 'Incomplete pillars — try another combination')
}

export function ppBadDateMsg(): string {
  return qnT(
    '日期无效，请检查（如该农历月没有这一天）',
    'Invalid date — please check (e.g. that lunar month has no such day)',
  )
}
