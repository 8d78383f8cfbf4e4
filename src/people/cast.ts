/** A chart that is cast for a place in a match or comparison comes back to that place. */
import { settle } from '../chart/keep/after_paint.ts'
import { ppReplaceGuard } from '../chart/keep/leave_guard.ts'
import { chartCalls } from '../chart/ports.ts'
import { navStack, setNavStack } from '../shell/back_stack.ts'
import { modules } from '../shell/ports.ts'
import { activeScreen } from '../shell/screens.ts'
import { appToast } from '../shell/toast.ts'

interface Place<P> {
  /** While its module is switched off, nobody comes to the place. */
  module: string
  /** What the user is told when the form opens. */
  told: string
  /** The chart on the result as one of the people; null when there is none. */
  person(): P | null
  /** Takes the person in and shows them; the way back leads where it led before the cast. */
  take(person: P): void
}

/** The place that waits, and the screen on which it was asked for. */
let waiting: (Place<unknown> & { from: string }) | null = null

/** Opens the chart form for a place. */
export function castFor<P>(place: Place<P>): void {
  if (ppReplaceGuard(() => castFor(place))) return
  waiting = { ...place, from: activeScreen() }
  chartCalls.beginChart()
  appToast(place.told, 2400)
}

/** Nobody waits any more. */
export function forgetCast(): void {
  waiting = null
}

/** The screens between the place and a finished chart: who goes back from there has given it up. */
const ON_THE_WAY = ['screen-paipan', 'screen-gzdates']

/** Before a change of screen: true when the chart that was cast has been taken, and the screen with it. */
export function takeCast(id: string): boolean {
  if (!waiting) return false
  const { module, from, person, take } = waiting
  const off = modules.qwModOff(module)
  if (!off && ON_THE_WAY.includes(id)) return false
  waiting = null
  if (off || id !== 'screen-paipan-result' || !ON_THE_WAY.includes(activeScreen())) return false
  // it is stored first, so that its record is known
  settle()
  const cast = person()
  if (!cast) return false
  const at = navStack.map(step => step.id).lastIndexOf(from)
  if (at >= 0) setNavStack(navStack.slice(0, at))
  take(cast)
  return true
}
