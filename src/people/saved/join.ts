/** Saved matches and comparisons join the records screen as kinds of records. Their lists are loaded when they are opened. */
import { cmbGet } from '../../archive/combos.ts'
import { type ComboKind, combos } from '../../archive/ports.ts'
import { html, setHtml } from '../../base/html.ts'
import { loadOnce } from '../../base/load_once.ts'
import { addOtherList, showOtherList } from '../../records/other_lists.ts'
import { forgetSearch } from '../../records/search_field.ts'
import { withPart } from '../../shell/part.ts'
import { modules, redraw } from '../../shell/ports.ts'
import { activeScreen, show } from '../../shell/screens.ts'
import { type Group, groupOf, groups, savedChanged } from './groups.ts'

const load = loadOnce(() => import('./list.ts'))
let part: Awaited<ReturnType<typeof load>> | undefined

export function addGroup(group: Group): void {
  const { kind, module, label, icon } = group
  groups.push(group)
  addOtherList({
    key: kind,
    place: 'kind',
    label,
    icon,
    offered: () => !modules.qwModOff(module),
    count: () => cmbGet(kind).length,
    search: ['搜索 · 名字 / 拼音 / 干支 / 标记', 'Search name, pinyin, GanZhi, tags'],
    kind: () => part?.savedKind(kind),
    draw(list) {
      setHtml(list, html``)
      void withPart(load, loaded => {
        part = loaded
        if (activeScreen() === 'screen-records') redraw.renderRecords()
      })
    },
  })
}

/** Shows the saved ones of a kind on the records screen. Whoever may not see it is asked where they are, and stays there. */
export function openSaved(kind: ComboKind): void {
  if (!modules.qwGateOK(groupOf(kind).module) || !modules.qwGateOK('records')) return
  forgetSearch()
  showOtherList(kind)
  show('screen-records')
}

/** Called once. */
export function startGroups(): void {
  combos.provide({
    renameOpen: () => groups.forEach(group => void group.renameOpen()),
    redraw: savedChanged,
  })
}
