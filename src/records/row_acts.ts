/** What can be done with a saved chart from its row, and the buttons for it. */
import { ppToggleFav } from '../archive/change.ts'
import type { ChartRecord } from '../archive/record.ts'
import { ppSeeRecords } from '../archive/store.ts'
import { ppDelRecord } from '../archive/trash_sheet.ts'
import { tapAction } from '../base/actions.ts'
import { html, type Markup } from '../base/html.ts'
import { chartCalls } from '../chart/ports.ts'
import { qnT } from '../i18n/lang.ts'
import { type IconName, icon } from '../shell/icons.ts'
import { modules } from '../shell/ports.ts'
import { recTagPick } from './batch.ts'

interface RowAct {
  icon: IconName
  label(record: ChartRecord): string
  /** For the bar and the menu, where it differs. */
  longLabel?(menu: boolean): string
  run(id: string, button: HTMLElement, event: Event): unknown
  offered?(): boolean
}

/** Another house's action with the button's `data-id`: offered once it is registered, and while its module is on. */
function theirs(name: string, module = ''): Pick<RowAct, 'run' | 'offered'> {
  return {
    run: (_id, button, event) => tapAction(name)?.(button, event),
    offered: () => !!tapAction(name) && !(module && modules.qwModOff(module)),
  }
}

const ROW_ACTS = {
  open: { icon: 'open', label: () => qnT('打开', 'Open'), run: id => chartCalls.ppLoadRecord(id) },
  edit: { icon: 'pen', label: () => qnT('修改', 'Edit'), run: id => chartCalls.ppLoadRecord(id, true) },
  share: { icon: 'share', label: () => qnT('分享', 'Share'), ...theirs('ppSharePoster') },
  fav: {
    icon: 'star',
    label: ({ fav }) => (fav ? qnT('取消星标', 'Unstar') : qnT('星标', 'Star')),
    run: ppToggleFav,
  },
  tag: {
    icon: 'tag',
    label: () => qnT('标记', 'Tags'),
    longLabel: menu => qnT('标记分类', 'Tags') + (menu ? '…' : ''),
    run: recTagPick,
  },
  hp: { icon: 'hepan', label: () => qnT('合盘', 'Match'), ...theirs('hpAddRec', 'hepan') },
  db: {
    icon: 'duibi',
    label: () => qnT('加入对比', 'Compare'),
    longLabel: () => qnT('加入对比', 'Add to Side by Side'),
    ...theirs('dbAddRec', 'duibi'),
  },
  del: { icon: 'trash', label: () => qnT('删除', 'Delete'), run: ppDelRecord },
} satisfies Record<string, RowAct>

export type ActName = keyof typeof ROW_ACTS

/** A line between two kinds of actions. */
const LINE = null
type Acts = readonly (ActName | typeof LINE)[]

/** Uncovered by a finger that moves to the right, and to the left. */
export const LEFT_ACTS: Acts = ['fav', 'tag', 'hp', 'db']
export const RIGHT_ACTS: Acts = ['edit', 'share', 'del']
export const BAR_ACTS: Acts = ['fav', 'tag', LINE, 'edit', 'share', 'del']
export const MENU_ACTS: Acts = ['open', 'edit', 'share', LINE, 'fav', 'tag', 'db', LINE, 'del']

export function runAct(button: HTMLElement, event: Event): void {
  const { act, id = '' } = button.dataset
  ;(ROW_ACTS[act as ActName] as RowAct).run(id, button, event)
}

/** Buttons for a saved chart. Those of a bar show their labels as tooltips only. */
export function actButtons(id: string, acts: Acts, place: 'pane' | 'bar' | 'menu'): Markup {
  const record = ppSeeRecords().find(other => other.id === id)
  if (!record) return html``
  return html`${acts.map(name => {
    if (name === LINE) return html`<i role="separator"></i>`
    const act: RowAct = ROW_ACTS[name]
    if (act.offered && !act.offered()) return null
    const label = (place !== 'pane' && act.longLabel?.(place === 'menu')) || act.label(record)
    const attributes = {
      pane: html``,
      bar: html` aria-label="${label}" title="${label}"`,
      menu: html` class="row" role="menuitem" tabindex="-1"`,
    }[place]
    const starred = name === 'fav' && record.fav
    return html`<button data-tap="recSwAct" data-act="${name}" data-id="${id}"${starred && html` data-on="1"`}${attributes}>${icon(act.icon)}${place !== 'bar' && html`<span>${label}</span>`}</button>`
  })}`
}
