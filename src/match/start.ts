/** Plugs matching in. Its screens, tables and texts are loaded when it is opened. */
import { actions } from '../base/actions.ts'
import { loadOnce } from '../base/load_once.ts'
import { asRecord } from '../base/storage.ts'
import { ownerNow } from '../cloud/keys.ts'
import { addGroup, openSaved } from '../people/saved/join.ts'
import { closeSheet } from '../people/sheet.ts'
import { keepOnWayBack, navStack, type Showing, type Shown, setNavStack } from '../shell/back_stack.ts'
import { bringOn, fillScreen, withPart } from '../shell/part.ts'
import { modules } from '../shell/ports.ts'
import { activeScreen, qwOnShowAdd, show } from '../shell/screens.ts'
import { hpRepOff, hpRepOffToast } from './report_switch.ts'

const SCREEN = 'screen-hepan'
const REPORT = 'screen-hepan-report'
const RESULT = ['screen-hepan-result', REPORT]

type Part = typeof import('./match.ts')
let part: Part | undefined
const load = loadOnce(async () => (part = await import('./match.ts')))

/** Somebody else uses the app now. */
export const forgetMatch = (): void => part?.forgetMatch()

/** The service has perhaps switched the report: the result offers it or not, and nobody stays in one that was taken down. */
export function reportSwitched(): void {
  part?.offerReport()
  if (!hpRepOff()) return
  closeSheet('hp-repm')
  setNavStack(navStack.filter(({ id }) => id !== REPORT))
  if (activeScreen() !== REPORT) return
  show('screen-hepan-result', true)
  hpRepOffToast()
}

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
  there: ({ data }) => asRecord(data).by === ownerNow(),
}

/** Called once. */
export function startMatch(): void {
  actions('tap', {
    openHePan: () => modules.qwGateOK('hepan') && show(SCREEN),
    openHePanRecs: () => openSaved('hp'),
    hpAddRec: ({ dataset }) => modules.qwGateOK('hepan') && withPart(load, match => match.hpAddRec(dataset.id ?? '')),
  })
  // also on the way back: saved charts may have changed meanwhile
  qwOnShowAdd(id => {
    if (id === SCREEN) void fillScreen(load, match => match.hpSlotsRender())
    if (!RESULT.includes(id)) {
      wanted = undefined
      return
    }
    void fillScreen(load, match => {
      if (wanted) match.showAgain(wanted)
      wanted = undefined
      if (id === REPORT) match.reportShown()
    })
  })
  keepOnWayBack(matchOnWayBack)
  bringOn('screen-records', load)
  addGroup({
    kind: 'hp',
    module: 'hepan',
    label: ['合盘', 'Matches'],
    icon: 'hepan',
    open: id => modules.qwGateOK('hepan') && withPart(load, match => match.hpRecOpen(id)),
    redo: id => modules.qwGateOK('hepan') && withPart(load, match => match.hpRedo(id)),
    renameOpen: () => part?.renameOpen(),
  })
}
