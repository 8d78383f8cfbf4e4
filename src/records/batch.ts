/** What is done to all chosen records at once: tags and stars, export, deletion. */
import { actions } from '../base/actions.ts'
import { loadOnce } from '../base/load_once.ts'
import { bringOn, withPart } from '../shell/part.ts'
import { CHARTS } from './charts.ts'
import type { Kind } from './kind.ts'
import { recKind } from './other_lists.ts'
import { recSelClear, recSelected } from './selection.ts'

const tagDialogs = loadOnce(() => import('./tag_dialogs.ts'))
bringOn('screen-records', tagDialogs)

/** Asks for the tags of one record. */
export function recTagPick(id: string, kind: Kind = CHARTS): void {
  void withPart(tagDialogs, part => part.recTagPick(id, kind))
}

/** Does something with the chosen ones, if there are any. */
const withChosen = (run: (kind: Kind, records: ReturnType<Kind['all']>) => unknown) => () => {
  const kind = recKind()
  const records = recSelected(kind)
  return records.length > 0 && run(kind, records)
}

actions('tap', {
  recBatchMark: withChosen((kind, records) => withPart(tagDialogs, part => part.recBatchMark(kind, records))),
  recBatchExport: withChosen((kind, records) => kind.send(records)),
  recBatchDelete: withChosen(async (kind, records) => (await kind.remove(records)) && recSelClear()),
})
