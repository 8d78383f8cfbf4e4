/** A new chart is cast for a place in the match. */
import { qnT } from '../../i18n/lang.ts'
import { castFor } from '../../people/cast.ts'
import { hpSnapFromShown } from '../../people/snapshot.ts'
import { show } from '../../shell/screens.ts'
import { hpRerun } from '../run.ts'
import { HP, HP_KEYS } from '../state.ts'

/** `ofResult`: a person of the shown result is to change. */
export function hpNew(i: number, ofResult: boolean): void {
  castFor({
    module: 'hepan',
    screen: 'screen-hepan',
    told: qnT(`排完会自动带回合盘「${HP_KEYS[i]}」位`, `When done, it comes back to slot ${HP_KEYS[i]}`),
    person: hpSnapFromShown,
    take(person) {
      HP.slots[i] = person
      if (ofResult) hpRerun(true)
      else show('screen-hepan', true)
    },
  })
}
