/** Plugs together what the home screen needs. The rest of the app (`main_late.ts`) follows right after the first paint. */
import { startEarlySplash } from './account/splash/early.ts'
import { late, listen, whenLoaded } from './base/actions.ts'
import { runSteps } from './base/guard.ts'
import { loadOnce } from './base/load_once.ts'
import { ignoreSecondTaps } from './base/second_tap.ts'
import { QC } from './cloud/client.ts'
import { renderHome } from './home/home.ts'
import { qwModGo } from './home/modules/gate.ts'
import { qwModNeedLogin, qwModOff } from './home/modules/modules.ts'
import { qwScreenBlocked, qwScreenOffMod } from './home/modules/take_downs.ts'
import { i18nBoot, i18nLate } from './i18n/page.ts'
import { comeBack, site } from './i18n/ports.ts'
import { loadTexts } from './i18n/text.ts'
import { logFaults } from './shell/error_log.ts'
import { QW_APP } from './shell/mode.ts'
import { modules, moves, phoneBack, redraw } from './shell/ports.ts'
import { startShell } from './shell/start_shell.ts'
import { tapWaits } from './start/late.ts'

logFaults()
site.provide({ siteCfg: QC.siteCfg })
comeBack.provide({ appMode: () => QW_APP })
redraw.provide({ renderHome })
// Me comes with the second part, and then as the change of tab that it was asked for
const openMe = () => whenLoaded(() => comeBack.openMe())
modules.provide({ qwModOff, qwModNeedLogin, qwModGo, openMe })
moves.provide({ qwScreenBlocked, qwScreenOffMod })
phoneBack.provide({ brandEnd: () => window.qwBrandEnd?.('back') ?? false })

const loadLate = loadOnce(() => import('./main_late.ts'))
late.provide({ loaded: tapWaits(loadLate) })
ignoreSecondTaps()
startEarlySplash()

// nothing is drawn before its language is there
loadTexts(() => {
  i18nLate()
  renderHome()
}).then(() => {
  runSteps([
    ['languages', i18nBoot],
    ['shell', startShell],
    ['home', renderHome],
    ['taps', () => listen(window.qwTap0?.())],
  ])
  performance.mark('home')
  followUp()
})

/** Loads the rest after the first paint; a page in the background paints nothing. */
function followUp(): void {
  const load = () => void loadLate().catch(() => {})
  if (document.hidden) load()
  else requestAnimationFrame(() => setTimeout(load))
  window.addEventListener('online', load)
}
