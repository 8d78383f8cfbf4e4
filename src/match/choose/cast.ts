/** A chart that is cast for a place in the match comes back to it. */
import { tapAction } from '../../base/actions.ts'
import { settle } from '../../chart/keep/after_paint.ts'
import { qnT } from '../../i18n/lang.ts'
import { navStack, setNavStack } from '../../shell/back_stack.ts'
import { modules } from '../../shell/ports.ts'
import { activeScreen, show } from '../../shell/screens.ts'
import { appToast } from '../../shell/toast.ts'
import { hpSnapFromShown } from '../people.ts'
import { hpRerun } from '../run.ts'
import { HP, HP_KEYS } from '../state.ts'

/** Opens the chart form for a place; `forResult`: a person of the shown result is to change. */
export function hpNew(i: number, forResult: boolean): void {
  Object.assign(HP, { newSlot: i, newFrom: activeScreen(), newFromRes: forResult })
  tapAction('openPaiPan')?.(document.body, new Event('match'))
  appToast(qnT(`排完会自动带回合盘「${HP_KEYS[i]}」位`, `When done, it comes back to slot ${HP_KEYS[i]}`), 2400)
}

/** The screens between the form and a finished chart. */
const ON_THE_WAY = ['screen-paipan', 'screen-gzdates', 'screen-hepan']

/** Before a change of screen: true when the chart that was cast has been taken, and the screen with it. */
export function hpCatch(id: string): boolean {
  const { newSlot, newFrom, newFromRes } = HP
  if (newSlot === null) return false
  const off = modules.qwModOff('hepan')
  if (ON_THE_WAY.includes(id) && !off) return false
  Object.assign(HP, { newSlot: null, newFrom: '', newFromRes: false })
  if (id !== 'screen-paipan-result' || off) return false
  // it is stored first, so that the match knows its record
  settle()
  const person = hpSnapFromShown()
  if (!person) return false
  HP.slots[newSlot] = person
  // the way back leads where it led before the cast
  const from = navStack.map(({ id }) => id).lastIndexOf(newFrom)
  if (from >= 0) setNavStack(navStack.slice(0, from))
  if (newFromRes) hpRerun(true)
  else show('screen-hepan', true)
  return true
}
