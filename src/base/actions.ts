/**
 * What elements do when they are used. Markup names an action, the file that owns it registers it,
 * and one listener on the page serves them all:
 *
 *     html`<button data-tap="openPaiPan">`        actions('tap', { openPaiPan: () => … })
 *
 * An element without a button's manners (role, Enter, Space) gets them when it carries role="button" and a tabindex.
 */
import { guard } from './guard.ts'
import { port } from './port.ts'

export type ActionKind = 'tap' | 'input' | 'change'
export type Action = (el: HTMLElement, event: Event) => unknown

const table: Record<ActionKind, Map<string, Action>> = { tap: new Map(), input: new Map(), change: new Map() }

/** The second part of the app, which is loaded after the first paint. False when it cannot be had. */
export const late = port({ loaded: (): Promise<boolean> => Promise.resolve(true) })

/** Registers actions by the names that markup uses. A name has one owner. */
export function actions(kind: ActionKind, entries: Record<string, Action>): void {
  for (const name of Object.keys(entries)) table[kind].set(name, entries[name]!)
}

/** The registered tap action of a name, for parts that run an action without a tap. */
export function tapAction(name: string): Action | undefined {
  return table.tap.get(name)
}

let taps = 0

/** Does what needs the second part of the app once that is loaded, unless something else was tapped meanwhile. */
export async function whenLoaded(action: () => unknown): Promise<void> {
  const tap = taps
  if ((await late.loaded()) && tap === taps) action()
}

function run(kind: ActionKind, event: Event): void {
  const target = event.target instanceof Element ? event.target : null
  const el = target?.closest<HTMLElement>(`[data-${kind}]`)
  if (!el || el.matches(':disabled, [aria-disabled="true"]')) return
  if (kind === 'tap') taps++
  const name = el.getAttribute(`data-${kind}`) ?? ''
  const act = () => guard(`${kind} ${name}`, () => table[kind].get(name)?.(el, event))
  if (table[kind].has(name)) act()
  else void whenLoaded(act)
}

/** Starts the page's listeners. Called once. */
export function listen(root: Document = document): void {
  root.addEventListener('click', event => run('tap', event))
  root.addEventListener('input', event => run('input', event))
  root.addEventListener('change', event => run('change', event))
  root.addEventListener('keydown', event => {
    if (event.isComposing || (event.key !== 'Enter' && event.key !== ' ')) return
    const el = event.target instanceof HTMLElement ? event.target : null
    if (!el?.matches('[role][data-tap]:not(button):not(a):not(input)')) return
    event.preventDefault()
    el.click()
  })
}
