/** Plugs matching in. Its screens, tables and texts are loaded when it is opened. */
import { cmbGet } from '../archive/combos.ts'
import { combos } from '../archive/ports.ts'
import { actions } from '../base/actions.ts'
import { html, setHtml } from '../base/html.ts'
import { loadOnce } from '../base/load_once.ts'
import { asRecord } from '../base/storage.ts'
import { qwNsKey } from '../cloud/keys.ts'
import { addOtherList, otherList, showOtherList } from '../records/other_lists.ts'
import { forgetSearch, recQuery } from '../records/search_field.ts'
import { keepOnWayBack, type Showing, type Shown } from '../shell/back_stack.ts'
import { fillScreen, withPart } from '../shell/part.ts'
import { modules, redraw } from '../shell/ports.ts'
import { activeScreen, qwOnShowAdd, show } from '../shell/screens.ts'

const SCREEN = 'screen-hepan'
const RESULT = ['screen-hepan-result', 'screen-hepan-report']
const SAVED = 'hp'

type Part = typeof import('./match.ts')
let part: Part | undefined
const load = loadOnce(async () => (part = await import('./match.ts')))

/** Somebody else uses the app now. */
export const forgetMatch = (): void => part?.forgetMatch()

/** The match to which the way back leads on a page that was loaded anew. */
let wanted: Shown | undefined

/** Each step of the way back leads to the match that was there, by whoever made it. */
const matchOnWayBack: Showing = {
  screens: RESULT,
  now: () => part?.matchNow() ?? wanted,
  again(shown) {
    wanted = part ? undefined : shown
    part?.showAgain(shown)
  },
  there: ({ data }) => asRecord(data).by === qwNsKey(''),
}

function openSaved(): void {
  if (!modules.qwGateOK('hepan')) return
  forgetSearch()
  showOtherList(SAVED)
  show('screen-records')
}

function drawSaved(list: HTMLElement): void {
  const draw = ({ drawSaved }: Part) => otherList()?.key === SAVED && drawSaved(list, recQuery)
  if (part) draw(part)
  else {
    setHtml(list, html``)
    void withPart(load, draw)
  }
}

/** Called once. */
export function startMatch(): void {
  actions('tap', {
    openHePan: () => modules.qwGateOK('hepan') && show(SCREEN),
    openHePanRecs: openSaved,
    hpAddRec: ({ dataset }) => modules.qwGateOK('hepan') && withPart(load, match => match.hpAddRec(dataset.id ?? '')),
  })
  // also on the way back: saved charts may have changed meanwhile
  qwOnShowAdd(id => {
    if (id === SCREEN) void fillScreen(load, match => match.hpSlotsRender())
    if (!RESULT.includes(id)) return
    void fillScreen(load, match => {
      if (wanted) match.showAgain(wanted)
      wanted = undefined
      if (id === 'screen-hepan-report') match.reportShown()
    })
  })
  keepOnWayBack(matchOnWayBack)
  combos.provide({
    renameOpen: names => part?.renameOpen(names),
    redraw: () => activeScreen() === 'screen-records' && redraw.renderRecords(),
  })
  addOtherList({
    key: SAVED,
    place: 'kind',
    label: ['合盘', 'Matches'],
    icon: 'hepan',
    offered: () => !modules.qwModOff('hepan'),
    count: () => cmbGet('hp').length,
    draw: drawSaved,
  })
}
