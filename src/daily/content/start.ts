/**
 * Plugs in what there is to read each day: two cards on home, and the screen that they open. All the rest is loaded once home
 * has been drawn.
 */
import { actions } from '../../base/actions.ts'
import type { Markup } from '../../base/html.ts'
import { loadOnce } from '../../base/load_once.ts'
import { runTap } from '../../base/run_tap.ts'
import { onVisible } from '../../base/visible.ts'
import { type Day, localDay, sameDay } from '../../calendar/dates.ts'
import type { ContentKind } from '../../cloud/wire.ts'
import { keepOnWayBack } from '../../shell/back_stack.ts'
import { fillScreen, withPart } from '../../shell/part.ts'
import { modules, redraw } from '../../shell/ports.ts'
import { activeScreen, qwOnShowAdd } from '../../shell/screens.ts'
import { cur, entryOf, SCREEN, setCur } from './state.ts'

type Part = typeof import('./content.ts')
let part: Part | undefined
const load = loadOnce(async () => {
  const loaded = await import('./content.ts')
  await loaded.englishNames()
  part = loaded
  return loaded
})

/** The day of home's cards. */
let drawn: Day | undefined

/** Home's cards for these modules; none until they are loaded, then home is drawn again. */
export function readingStream(cards: readonly string[]): Markup | null {
  drawn = localDay()
  if (part) return part.homeHtml(cards)
  load().then(
    ({ redrawHome }) => redrawHome(),
    () => {},
  )
  return null
}

/** The kind on the reading screen, for the switches of its modules. */
export const kindOnScreen = (): string => cur?.k ?? ''

/** Modules have been taken down or come back: what belongs to them goes or comes. */
export function contentSwitched(): void {
  if (cur && modules.qwModOff(cur.k) && document.querySelector('#dp-ov.show [data-kind="content"]')) {
    runTap('dailyPosterClose')
  }
  if (activeScreen() === SCREEN) part?.render()
}

const openToday = (k: ContentKind) => () => withPart(load, ({ open }) => open(k))

/** The id of the text that an address names (`?c=`). */
export const contentLinkIn = (search: string) => /[?&]c=([\w-]{1,60})/.exec(search)?.[1]

/** Opens the text that a shared link names. */
export function openContentLink(id: string): void {
  const k = /^w-/i.test(id) ? 'word' : 'read'
  if (modules.qwGateOK(k)) void withPart(load, ({ openById }) => openById(k, id, 'share'))
}

/** Called once. */
export function startContent(): void {
  actions('tap', { openReading: openToday('read'), openWord: openToday('word') })
  qwOnShowAdd(id => {
    if (id === SCREEN) void fillScreen(load, ({ render }) => render())
    else part?.endReading()
  })
  keepOnWayBack({
    screens: [SCREEN],
    now: () => (cur?.item ? { key: `${cur.k} ${cur.item.id}`, data: cur } : undefined),
    // a newer text from the service takes the place of today's: nobody has gone on
    mark: () => (cur?.d ? `${cur.k} ${cur.d}` : cur),
    again: ({ data }) => setCur(entryOf(data)!),
    there: ({ data }) => entryOf(data) !== null,
  })
  const end = () => part?.endReading()
  window.addEventListener('pagehide', end)
  document.addEventListener('visibilitychange', () => document.hidden && end())
  onVisible('reading', () => {
    if (activeScreen() === SCREEN && cur) part?.startReading(cur)
    // a page that was left open yesterday
    if (activeScreen() === 'screen-cover' && drawn && !sameDay(drawn, localDay())) redraw.renderHome()
  })
}
