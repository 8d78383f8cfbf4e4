/** Plugs in everything that home does not need at once, then runs the start-up list. */
import { qwStartUp } from './start/start_up.ts'

if (document.readyState === 'complete') qwStartUp()
else window.addEventListener('load', qwStartUp)
