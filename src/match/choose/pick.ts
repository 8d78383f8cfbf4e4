/** Choosing somebody for a place in the match, and changing the people of a result. */
import type { ChartRecord } from '../../archive/record.ts'
import { actions } from '../../base/actions.ts'
import { byId, focusNext } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { openPicker } from '../../people/picker.ts'
import { hpSnapFromRec, type PersonSnapshot } from '../../people/snapshot.ts'
import { appToast } from '../../shell/toast.ts'
import { hpOffToast, hpRerun } from '../run.ts'
import { HP, HP_KEYS, setSlots } from '../state.ts'
import { hpNew } from './cast.ts'
import { hpClear, hpSlotsRender } from './slots.ts'

/** A saved chart as one of the match; the user is told when it cannot be. */
export function asPerson(record: Readonly<ChartRecord> | undefined): PersonSnapshot | null {
  const person = hpSnapFromRec(record)
  if (!person) appToast(qnT('这条记录排不出四柱，换一条试试', 'This record has no valid pillars. Try another.'))
  return person
}

/** Asks who comes to a place. `ofResult`: a person of the shown result is changed, and it is worked out anew. */
function hpPick(i: number, ofResult = false): void {
  const now = HP.slots[i]
  const key = HP_KEYS[i]!
  const changed = () => (ofResult ? hpRerun() : toNextPlace())
  openPicker({
    title: ofResult && now ? replace(key, now) : qnT(`选择 ${key}`, `Choose ${key}`),
    taken: new Set(HP.slots.flatMap((person, at) => (person?.rid && at !== i ? [person.rid] : []))),
    fits: record => !!asPerson(record),
    onPick([record]) {
      const person = hpOffToast() ? null : asPerson(record)
      if (!person) return
      HP.slots[i] = person
      changed()
    },
    onNew: () => hpOffToast() || hpNew(i, ofResult),
    ...(ofResult &&
      now &&
      HP.slots[2] && {
        onRemove() {
          if (hpOffToast()) return
          hpClear(i)
          hpRerun()
        },
      }),
  })
}

/** Whoever chooses by key goes on with the next empty place, or starts. */
function toNextPlace(): void {
  hpSlotsRender()
  focusNext(document.querySelector<HTMLElement>('#hp-slots li:not(.on):not(.third) .hp-in') ?? byId('hp-go'))
}

const replace = (key: string, { name }: PersonSnapshot): Markup => html`${qnT('换掉', 'Replace')} ${key} ${qnRaw(name)}`

actions('tap', {
  hpPick: el => hpPick(Number(el.dataset.i)),
  /** A person of the shown result: it is they who are chosen then, whoever was chosen before. */
  hpSwapOpen(el) {
    if (!HP.res || hpOffToast()) return
    setSlots(HP.res.snaps)
    hpPick(Number(el.dataset.i), true)
  },
})
