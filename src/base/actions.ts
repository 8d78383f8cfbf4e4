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

/** The element whose action runs. */
let used: HTMLElement | undefined
/** The last wish that waits for the second part, and the element that shows so. */
let waiting: { el?: HTMLElement } = {}

/**
 * Does what needs the second part of the app once that is loaded; until then the tapped element shows that it is busy. Of
 * several wishes the last one counts, and the sign moves to its element.
 */
export async function whenLoaded(action: () => unknown): Promise<void> {
  waiting.el?.removeAttribute('aria-busy')
  const mine = (waiting = { el: used })
  mine.el?.setAttribute('aria-busy', 'true')
  const loaded = await late.loaded()
  if (waiting !== mine) return
  mine.el?.removeAttribute('aria-busy')
  if (loaded) action()
}

function run(kind: ActionKind, event: Event): void {
  const target = event.target instanceof Element ? event.target : null
  const el = target?.closest<HTMLElement>(`[data-${kind}]`)
  if (!el || el.matches(':disabled, [aria-disabled="true"]')) return
  const name = el.getAttribute(`data-${kind}`) ?? ''
  const act = () => guard(`${kind} ${name}`, () => table[kind].get(name)?.(el, event))
  used = el
  if (table[kind].has(name)) act()
  else void whenLoaded(act)
  used = undefined
}

/** Starts the page's listeners. Called once, with the button that was tapped before. */
export function listen(tapped?: HTMLElement | null, root: Document = document): void {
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
  tapped?.click()
}
