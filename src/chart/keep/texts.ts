/** What the user is told about a chart that was saved. */
import { ppNoName } from '../../archive/names.ts'
import { cloud } from '../../archive/ports.ts'
import { QC } from '../../cloud/client.ts'
import { qnT } from '../../i18n/lang.ts'

export type Saved = 'overwritten' | 'saveas' | 'saved' | 'auto'

export function ppSavedMsg(kind: Saved, name = ppNoName()): string {
  const texts: Record<Saved, string> = {
    overwritten: qnT(`已覆盖「${name}」`, `Overwrote "${name}"`),
    saveas: qnT(`已另存为「${name}」`, `Saved as "${name}"`),
    saved: qnT('已保存到「排盘记录」', 'Saved to Records'),
    auto: qnT('已自动保存到「排盘记录」', 'Auto-saved to Records'),
  }
  return texts[kind] + ppSaveWhere()
}

/** Where a saved chart is kept, as the end of a sentence. */
export function ppSaveWhere(): string {
  if (cloud.syncOn()) return qnT(' · 正在同步到云端', ' · syncing to cloud')
  return QC.loggedIn()
    ? qnT(' · 仅存本机（账号页可开「云端同步」）', ' · local only (turn on Cloud Sync in Account)')
    : qnT(' · 仅存本机（登录后可云端备份）', ' · local only (sign in to back up)')
}

export function ppInRecordsMsg(name: string): string {
  return qnT(`这张盘已在记录里：「${name}」`, `This chart is already in Records: "${name}"`)
}

export function ppNotSavedMsg(): string {
  return qnT('存储失败，时间局没有保存', 'Storage failed: the chart was not saved')
}

export function ppBadDateMsg(): string {
  return qnT(
    '日期无效，请检查（如该农历月没有这一天）',
    'Invalid date — please check (e.g. that lunar month has no such day)',
  )
}
