/** What another tab has changed on this device, for who shows it here. */
import { guard } from './guard.ts'

/** Runs an action when another tab has stored something else under a key, be it the guest's or a user's (`key@id`). */
export function onOtherTab(name: string, key: string, action: () => unknown): void {
  const run = () => guard(`other tab: ${name}`, action)
  window.addEventListener('storage', event => {
    if (event.storageArea === window.localStorage && event.key?.split('@')[0] === key) run()
  })
  // a page that the browser has put aside was told nothing
  window.addEventListener('pageshow', event => event.persisted && run())
}
