/** Plugs the famous people in: a tab of the records screen. The library is loaded when somebody opens it. */
import { actions } from '../base/actions.ts'
import { html, setHtml } from '../base/html.ts'
import { loadOnce } from '../base/load_once.ts'
import { addOtherList, otherList, showOtherList } from '../records/other_lists.ts'
import { recCalls } from '../records/ports.ts'
import { fillScreen } from '../shell/part.ts'
import { modules } from '../shell/ports.ts'
import { activeScreen, show } from '../shell/screens.ts'

const KEY = 'famous'

/**
 * Stays undefined until the import has resolved; meanwhile the tab draws its loading line and
 * gives no count.
 */
let list: typeof import('./list.ts') | undefined

const loadLibrary = loadOnce(async () => {
  const [people, { loadFamous }] = await Promise.all([import('./list.ts'), import('./server_people.ts')])
  list = people
  // Not awaited, so the tab opens without waiting for the service; a later answer redraws it.
  void loadFamous(() => isShown() && recCalls.listAnew())
  return people
})

/**
 * Asked when a load ends, not when it starts: by then the reader may be on another screen or tab,
 * which must not be redrawn.
 */
const isShown = () => activeScreen() === 'screen-records' && otherList()?.key === KEY

/** Called once. */
export function startFamous(): void {
  addOtherList({
    key: KEY,
    place: 'tab',
    label: ['名人库', 'Famous'],
    icon: 'star',
    offered: () => !modules.qwModOff('famous'),
    left: () => list?.allCats(),
    draw(box) {
      if (list) return list.renderFamousList(box)
      setHtml(box, html`<p class="empty">名人库加载中…</p>`)
      // By the time this redraws, `list` is set, so drawing takes the first branch.
      void fillScreen(loadLibrary, () => isShown() && recCalls.listAnew())
    },
  })
  actions('tap', {
    openFamous() {
      // it is a tab of the records
      if (!modules.qwGateOK('records')) return
      show('screen-records')
      showOtherList(KEY)
    },
  })
}
