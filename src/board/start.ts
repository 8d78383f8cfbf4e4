/** Plugs the comparison board in. All of it is loaded when it is opened. */
import { cmbGet } from '../archive/combos.ts'
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html } from '../base/html.ts'
import { loadOnce } from '../base/load_once.ts'
import { asRecord } from '../base/storage.ts'
import { ownerNow } from '../cloud/keys.ts'
import { qwL3 } from '../i18n/lang.ts'
import { addGroup, openSaved } from '../people/saved/join.ts'
import { closeSheet } from '../people/sheet.ts'
import { CHARTS } from '../records/charts.ts'
import { recSelected } from '../records/selection.ts'
import { keepOnWayBack, type Showing, type Shown } from '../shell/back_stack.ts'
import { icon } from '../shell/icons.ts'
import { bringOn, fillScreen, partOf, withPart } from '../shell/part.ts'
import { modules } from '../shell/ports.ts'
import { qwOnShowAdd } from '../shell/screens.ts'

const SCREEN = 'screen-duibi'
const RESULT = 'screen-paipan-result'

type Part = typeof import('./board.ts')
let part: Part | undefined
const load = loadOnce(async () => (part = await import('./board.ts')))

/** Opens something of the board, where its module may be used. */
const open = (run: (board: Part) => unknown) => modules.qwGateOK('duibi') && withPart(load, run)

/** Somebody else uses the app now. */
export const forgetBoard = (): void => part?.forgetBoard()

/** The board to which the way back leads on a page that was loaded anew. */
let wanted: Shown | undefined

/** Each step of the way back leads to the people who were on the board. */
const boardOnWayBack: Showing = {
  screens: [SCREEN],
  now: () => part?.boardNow() ?? wanted,
  again(shown) {
    wanted = part ? undefined : shown
    part?.showAgain(shown)
  },
  there({ key, data }) {
    const { by, people } = asRecord(data)
    if (by !== ownerNow()) return false
    // two and more save themselves: those that are not found were deleted
    const alone = !Array.isArray(people) || people.length < 2
    return alone || part?.boardNow()?.key === key || cmbGet('db').some(({ sig }) => sig === key)
  },
}

/** The menu of the chart on the result; a famous person's chart is only looked at. */
function resultMenu(): void {
  const bar = byId(RESULT)!.querySelector('.topbar')!
  const label = qwL3('更多', 'More')
  if (!byId('pp-db-more')) {
    const button = html`<button class="tap tb-keep" id="pp-db-more" data-tap="dbShownMenu" aria-label="${label}">${icon('more')}</button>`
    ;(bar.querySelector('.end') ?? bar).insertAdjacentHTML('beforeend', button.toString())
  }
  byId('pp-db-more')!.hidden = modules.ppFamousView() || modules.qwModOff('duibi')
}

/** The module was perhaps taken down, or has come back. */
export function boardSwitched(): void {
  if (byId('pp-db-more')) resultMenu()
  if (modules.qwModOff('duibi')) closeSheet('db-pop')
}

/** Called once. */
export function startBoard(): void {
  const saved = () => openSaved('db')
  actions('tap', {
    openDuiBi: () => open(board => board.openDuiBi()),
    openDuiBiRecs: saved,
    dbMoreMenu: () => withPart(load, board => board.dbMoreMenu(saved)),
    dbShownMenu: () => withPart(load, board => board.dbShownMenu()),
    dbFromRecSel: () => withPart(load, board => board.dbFromRecSel(recSelected(CHARTS))),
    // who goes on gathering elsewhere loses nobody
    async dbAddRec({ dataset }) {
      const board = modules.qwGateOK('duibi') ? await partOf(load) : undefined
      if (board?.dbAddRec(dataset.id ?? '')) board.dbTrayPill(true)
    },
  })
  qwOnShowAdd(id => {
    document.documentElement.classList.toggle('qw-on-db', id === SCREEN)
    if (id === RESULT) resultMenu()
    if (id === SCREEN) {
      void fillScreen(load, board => {
        if (wanted) board.showAgain(wanted)
        wanted = undefined
        board.boardShown()
      })
    } else {
      wanted = undefined
      part?.boardLeft()
    }
  })
  keepOnWayBack(boardOnWayBack)
  bringOn('screen-records', load)
  addGroup({
    ...{ kind: 'db', module: 'duibi', label: ['对比', 'Compare'], icon: 'duibi' },
    open: id => open(board => board.dbRecOpen(id)),
    renameOpen: () => part?.renameOpen(),
    changed: () => part?.savedChanged(),
  })
}
