/** Edit mode: the form holds a saved chart, and a banner names it. */
import { ppNoName } from '../../archive/names.ts'
import type { ChartRecord } from '../../archive/record.ts'
import { isDated } from '../../archive/same_chart.ts'
import { byId } from '../../base/dom.ts'
import { html, setHtml } from '../../base/html.ts'
import { qwTerm } from '../../i18n/brand.ts'
import { qnT } from '../../i18n/lang.ts'
import { CRUMBS, renderCrumbs } from '../../shell/top_bar.ts'
import { pillarMode } from '../form/fields.ts'
import { ppTstSync } from '../form/preview.ts'
import { ppEditingId, ppEditModeOn, setFormChart } from '../state.ts'
import { findRecord } from './shown.ts'

/** The name in the banner. */
let ppEditBannerName = ''

/** Shows on the form which saved chart it edits; with null it holds a chart of its own. */
export function ppSetEditMode(record: Pick<ChartRecord, 'id' | 'name'> | null): void {
  if (!record && !ppEditModeOn()) return
  setFormChart({ ppEditingId: record?.id ?? null })
  ppEditBannerName = record?.name || ppNoName()
  const banner = byId('pp-edit-banner')
  if (banner) banner.hidden = !record
  ppEditBannerSync()
  nameForm(record ? '编辑排盘' : '排盘')
  ppTstSync()
}

/** Leaves edit mode when the record that is edited is gone. */
export function ppEditCheck(): void {
  if (!findRecord(ppEditingId)) ppSetEditMode(null)
}

/** The form's title; 排盘 gives way to the brand's own word. */
function nameForm(title: string): void {
  const screen = 'screen-paipan'
  const trail = CRUMBS.get(screen) ?? []
  CRUMBS.set(screen, [...trail.slice(0, -1), [title, '']])
  renderCrumbs(screen)
  const heading = document.querySelector(`#${screen} .r-title`)
  if (heading) heading.textContent = title === '排盘' ? qwTerm('tPaipan') : title
}

/** Writes the banner for the form's present calendar. */
export function ppEditBannerSync(): void {
  if (!ppEditModeOn()) return
  const name = html`<b class="qw-raw">${ppEditBannerName}</b>`
  setHtml(byId('pp-edit-banner'), html`${qnT('正在修改：', 'Editing: ')}${name}${hint()}`)
}

function hint(): string {
  if (!pillarMode()) {
    return qnT(' · 改完点「开始排盘」即自动保存（可撤销）', ' · tap "New Chart" and changes save automatically')
  }
  const record = findRecord(ppEditingId)
  return record && isDated(record)
    ? qnT(
        ' · 改完在下方点选出生时间即自动保存（「只看四柱」需手动保存）',
        ' · pick a birth time below and changes save automatically ("Pillars only" needs Save)',
      )
    : qnT(
        ' · 改完在下方点选出生时间（或「只看四柱」）即自动保存',
        ' · pick a birth time below (or "Pillars only") and changes save automatically',
      )
}
