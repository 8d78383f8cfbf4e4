/** The small marks of a saved chart in a list: where it is kept, what it lacks, what was made of it. */
import { cloud, type SyncState, views } from '../archive/ports.ts'
import type { ChartRecord } from '../archive/record.ts'
import { qcSyncing } from '../archive/sync_queue.ts'
import { guard } from '../base/guard.ts'
import { html, type Markup } from '../base/html.ts'
import { qwTstOn } from '../engine/birth_chart.ts'
import { ppRecNoPlace } from '../engine/record_input.ts'
import { qnT } from '../i18n/lang.ts'
import { type IconName, icon } from '../shell/icons.ts'

/** A mark says what it means under a mouse, to a screen reader, and as a toast when it is held. */
function b20Tip(text: string, name: IconName, cls = '', more?: Markup | false): Markup {
  return html`<span class="mk${cls && ` ${cls}`}" role="img" aria-label="${text}" title="${text}">${icon(name)}${more}</span>`
}

/** Whether a chart is in the cloud. Only the service's word counts: a backup brings charts that it has never seen. */
export function recSyncState(record: ChartRecord): SyncState {
  if (!cloud.syncOn()) return 'off'
  if (cloud.holds(record)) return 'synced'
  return qcSyncing ? 'syncing' : 'pending'
}

/** `here` says why a record is only on this device. */
export function recSyncIco(
  state: SyncState,
  here = qnT('只存本机（未开云端备份）', 'On this device only (cloud backup off)'),
): Markup {
  switch (state) {
    case 'off':
      return b20Tip(here, 'device')
    case 'synced':
      return b20Tip(qnT('已备份到云端', 'Backed up to the cloud'), 'cloudOk')
    case 'syncing':
      return b20Tip(qnT('正在同步', 'Syncing'), 'cloudUp', 'wait')
    default:
      return b20Tip(
        qnT('改动待上传，联网后自动同步', 'Changes waiting to upload; syncs when online'),
        'cloudWarn',
        'wait',
      )
  }
}

/** How many reports were exported of a chart. */
export function reportsMark(record: ChartRecord): Markup | false {
  const mark = guard('report mark', () => views.reportMark(record), null)
  if (!mark?.count) return false
  const { count, changed } = mark
  const text = qnT(`已出报告 ${count} 份`, `${count} report${count === 1 ? '' : 's'} exported`)
  const since = changed ? qnT(' · 信息已改（与出报告时不同）', ' · details changed since') : ''
  return b20Tip(text + since, 'doc', changed ? 'chg' : '', html`<b>${count}</b>`)
}

/** The mark of a chart that lacks its birthplace. */
export function noPlaceMark(record: ChartRecord): Markup | false {
  if (!ppRecNoPlace(record)) return false
  const text = qwTstOn()
    ? qnT('缺出生地 · 补填后按真太阳时重排', 'No birthplace · add it to recalculate by true solar time')
    : qnT('缺出生地 · 补填后按出生地时区重排', 'No birthplace · add it to recalculate in its time zone')
  return b20Tip(text, 'pinOff')
}
