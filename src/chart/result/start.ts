/** Plugs the result in. */
import { shownChart } from '../../archive/ports.ts'
import { local } from '../../base/storage.ts'
import { qwNsKey } from '../../cloud/keys.ts'
import { chartSettings } from '../../engine/birth_chart.ts'
import { qnEn } from '../../i18n/lang.ts'
import { loadPinyin } from '../../i18n/pinyin.ts'
import { redraw } from '../../shell/ports.ts'
import { activeScreen } from '../../shell/screens.ts'
import { chartCalls } from '../ports.ts'
import { shown } from '../stars_card.ts'
import './diagram/diagram.ts'
import { onNewWidth, ppRefitHead } from './fit.ts'
import { ppApplyName } from './header.ts'
import { startLevels } from './levels/levels.ts'
import { redrawResult } from './result.ts'
import { ppTabSwipeBind } from './tabs.ts'
import './time_basis.ts'

/** Called once, when the page's markup is there. */
export function startResult(): void {
  // The key is put into the current user's namespace at each read, not once here, so the settings
  // follow a change of account without another call.
  chartSettings.provide({ read: key => local.read(qwNsKey(key)) })
  chartCalls.provide({ redrawResult })
  shownChart.provide({ ppApplyName })
  redraw.provide({ ppRefitHead })
  // On any other screen this yields false without drawing, and ppSsCfgApply hands that on as
  // nothing redrawn.
  shown.provide({ redraw: () => activeScreen() === 'screen-paipan-result' && redrawResult() })
  // Binds nothing when pp-result is absent; a second call would leave two sets of listeners, so
  // one wheel turn would count twice.
  ppTabSwipeBind()
  startLevels()
  // birthplaces are spelled out there
  if (qnEn()) void loadPinyin().then(redrawResult, () => {})
  onNewWidth(ppRefitHead)
}
