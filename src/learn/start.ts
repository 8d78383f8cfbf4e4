/** Plugs the learning pages in. What stands on a page is loaded when it is opened. */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, setHtml } from '../base/html.ts'
import { loadOnce } from '../base/load_once.ts'
import { fillScreen } from '../shell/part.ts'
import { modules } from '../shell/ports.ts'
import { qwOnShowAdd, show } from '../shell/screens.ts'
import { contentsHtml } from './contents.ts'
import { drawParts, type Part } from './parts.ts'

/** The element that a page's content goes into, and the code that makes it. */
type Page = readonly [body: string, load: () => Promise<{ PARTS: readonly Part[] }>]

const PAGES: Readonly<Record<string, Page>> = {
  'screen-knowledge': ['kn-body', loadOnce(() => import('./elements/page.ts'))],
  'screen-bazijichu': ['bz-body', loadOnce(() => import('./foundations/page.ts'))],
  'screen-ganzhi': ['gz-body', loadOnce(() => import('./relations/page.ts'))],
  'screen-yijing': ['yi-body', loadOnce(() => import('./yijing/page.ts'))],
  'screen-heluo': ['heluo-body', loadOnce(() => import('./heluo.ts'))],
}

/** Opens a page, drawn afresh. */
function open(screen: string): void {
  if (!modules.qwGateOK('knowledge')) return
  setHtml(byId(PAGES[screen]![0]), html``)
  show(screen)
}

/** Draws a page that is empty; on the way back it is still as it was. */
function fill([id, load]: Page): void {
  const body = byId(id)
  if (!body || body.firstChild) return
  // who has left while it was loading, and come back, has asked for it twice
  void fillScreen(load, ({ PARTS }) => body.firstChild || drawParts(body, PARTS))
}

/** Called once. */
export function startLearn(): void {
  setHtml(byId('kn-toc'), contentsHtml())
  actions('tap', {
    openKnowledge: () => open('screen-knowledge'),
    openBaziJichu: () => open('screen-bazijichu'),
    openGanzhiRel: () => open('screen-ganzhi'),
    openYijing: () => open('screen-yijing'),
    openHeluo: () => open('screen-heluo'),
  })
  qwOnShowAdd(id => {
    const page = PAGES[id]
    if (page) fill(page)
  })
}
