/** Plugs the classics in: the library and the reading list. Their texts are loaded when they are opened. */
import { actions } from '../../base/actions.ts'
import { loadOnce } from '../../base/load_once.ts'
import { fillScreen } from '../../shell/part.ts'
import { modules, qwTrack } from '../../shell/ports.ts'
import { qwOnShowAdd, show } from '../../shell/screens.ts'

const library = loadOnce(() => import('./library.ts'))
const readingList = loadOnce(() => import('./reading_list.ts'))

function openWxBooks(): void {
  if (!modules.qwGateOK('knowledge')) return
  show('screen-wxbooks')
  qwTrack.feature('wxbooks_open')
}

/** Called once. */
export function startClassics(): void {
  actions('tap', { openLibrary: () => modules.qwGateOK('library') && show('screen-library'), openWxBooks })
  qwOnShowAdd(id => {
    if (id === 'screen-library') void fillScreen(library, part => part.renderLibList())
    if (id === 'screen-wxbooks') void fillScreen(readingList, part => part.renderWxBooks())
  })
}
