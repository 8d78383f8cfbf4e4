/** A new chart is cast for a place in the match. */
import { qnT } from '../../i18n/lang.ts'
import { castFor } from '../../people/cast.ts'
import { hpSnapFromShown } from '../../people/snapshot.ts'
import { show } from '../../shell/screens.ts'
import { appToast } from '../../shell/toast.ts'
import { hpRerun } from '../run.ts'
import { HP, HP_KEYS, isChosen } from '../state.ts'

export const alreadyChosen = () => qnT('这位已经在合盘里了', 'Already in the comparison')

/** `ofResult`: a person of the shown result is to change. */
export function hpNew(i: number, ofResult: boolean): void {
  castFor({
    module: 'hepan',
    told: qnT(`排完会自动带回合盘「${HP_KEYS[i]}」位`, `When done, it comes back to slot ${HP_KEYS[i]}`),
    person: hpSnapFromShown,
    take(person) {
      // the same birth cast once more is the same record
      const twice = isChosen(person, i)
      if (twice) appToast(alreadyChosen())
      else HP.slots[i] = person
      if (!ofResult) show('screen-hepan', true)
      else if (twice) show('screen-hepan-result', true)
      else hpRerun(true)
    },
  })
}
