/** Work for the moment when the user comes back to the page. */
import { guard } from './guard.ts'

/** Runs an action each time the page becomes visible again. */
export function onVisible(name: string, action: () => unknown): void {
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'visible') guard(`on return: ${name}`, action)
  })
}
