/** What can be done with a saved record from its row, and the buttons for it. */
import { ppToggleFav } from '../archive/change.ts'
import type { ChartRecord } from '../archive/record.ts'
import { ppDelRecord } from '../archive/trash_sheet.ts'
import { tapAction } from '../base/actions.ts'
import { html, type Markup } from '../base/html.ts'
import { chartCalls } from '../chart/ports.ts'
import { qnT } from '../i18n/lang.ts'
import { type IconName, icon } from '../shell/icons.ts'
import { modules } from '../shell/ports.ts'
import { recTagPick } from './batch.ts'
import { CHARTS } from './charts.ts'
import type { Saved } from './kind.ts'

interface RowAct<T = Saved> {
  icon: IconName
  label(record: T): string
  /** For the bar and the menu, where it differs. */
  longLabel?(menu: boolean): string
  run(id: string, button: HTMLElement, event: Event): unknown
  offered?(): boolean
}

/** A line between two kinds of actions. */
const LINE = null

/** The actions of a kind's rows by name, and where they are offered. */
export interface RowActs<T = Saved> {
  all(): readonly T[]
  acts: Readonly<Record<string, RowAct<T>>>
  /** Uncovered by a finger that moves to the right, and to the left. */
  left: readonly string[]
  right: readonly string[]
  /** Under a mouse. */
  bar?: readonly (string | typeof LINE)[]
  menu: readonly (string | typeof LINE)[]
}

export type ActPlace = 'left' | 'right' | 'bar' | 'menu'

/** Another house's action with the button's `data-id`: offered once it is registered, and while its module is on. */
function theirs(name: string, module = ''): Pick<RowAct, 'run' | 'offered'> {
  return {
    run: (_id, button, event) => tapAction(name)?.(button, event),
    offered: () => !!tapAction(name) && !(module && modules.qwModOff(module)),
  }
}

const ROW_ACTS: RowActs<ChartRecord> = {
  all: CHARTS.all,
  left: ['fav', 'tag', 'hp', 'db'],
  right: ['edit', 'share', 'del'],
  bar: ['fav', 'tag', LINE, 'edit', 'share', 'del'],
  menu: ['open', 'edit', 'share', LINE, 'fav', 'tag', 'db', LINE, 'del'],
  acts: {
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
      run: id => recTagPick(id),
    },
    hp: { icon: 'hepan', label: () => qnT('合盘', 'Match'), ...theirs('hpAddRec', 'hepan') },
    db: {
      icon: 'duibi',
      label: () => qnT('加入对比', 'Compare'),
      longLabel: () => qnT('加入对比', 'Add to Side by Side'),
      ...theirs('dbAddRec', 'duibi'),
    },
    del: { icon: 'trash', label: () => qnT('删除', 'Delete'), run: ppDelRecord },
  },
}

/** By the `data-kind` of the rows; charts have none. */
const kinds: Record<string, RowActs> = { '': ROW_ACTS }

/** Rows of another kind get actions of their own. */
export function addRowActs(kind: string, acts: RowActs): void {
  kinds[kind] = acts
}

export function runAct(button: HTMLElement, event: Event): void {
  const { act = '', id = '', kind = '' } = button.dataset
  kinds[kind]?.acts[act]?.run(id, button, event)
}

/** The buttons for a row. Those of a bar show their labels as tooltips only. */
export function actButtons(row: HTMLElement, place: ActPlace): Markup {
  const { id = '', kind = '' } = row.dataset
  const of = kinds[kind]
  const names = of?.[place]
  const record = names && of.all().find(other => other.id === id)
  if (!record) return html``
  return html`${names.map(name => {
    if (name === LINE) return html`<i role="separator"></i>`
    const act = of.acts[name]!
    if (act.offered && !act.offered()) return null
    const inMenu = place === 'menu'
    const label = ((inMenu || place === 'bar') && act.longLabel?.(inMenu)) || act.label(record)
    const attributes = {
      left: html``,
      right: html``,
      bar: html` aria-label="${label}" title="${label}"`,
      menu: html` class="row" role="menuitem" tabindex="-1"`,
    }[place]
    const starred = name === 'fav' && record.fav
    return html`<button data-tap="recSwAct" data-act="${name}" data-id="${id}" data-kind="${kind}"${starred && html` data-on="1"`}${attributes}>${icon(act.icon)}${place !== 'bar' && html`<span>${label}</span>`}</button>`
  })}`
}
