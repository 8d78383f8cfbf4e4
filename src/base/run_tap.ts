/** Does what a tap would do, where nobody has tapped. */
import { tapAction } from './actions.ts'

/** Nothing happens when nobody does it. */
export const runTap = (name: string): unknown => tapAction(name)?.(document.body, new Event(name))
