/**
 * Runs right behind the markup that is painted first and finishes it: the site's brand texts, the day, the open tab,
 * the season's drawing, texts that fit their tiles.
 */
import { all, byId } from '../base/dom.ts'
import { runSteps } from '../base/guard.ts'
import { local } from '../base/storage.ts'
import { qwGridFit } from '../home/grid/grid_fit.ts'
import { dayText } from '../home/today/day_text.ts'
import { APP_LANG } from '../i18n/lang.ts'
import { drawHome, keptArt } from '../shell/season/drawing.ts'

const root = document.documentElement

runSteps([
  [
    'brand texts on the page',
    () => {
      const texts = window.QW_BN0
      if (texts) for (const el of all('[data-bn]')) el.textContent = texts[el.dataset.bn as keyof typeof texts] ?? ''
    },
  ],
  ['show brand texts', () => root.classList.contains('qw-bn') && root.classList.add('qw-bn-ok')],
  // before the tiles are measured, so that the tab does not fade in
  [
    'open tab',
    () => {
      const tab = root.classList.contains('qw-lr-me') ? 'me' : 'home'
      document.querySelector(`.tabbar [data-tab="${tab}"]`)?.classList.add('on')
    },
  ],
  [
    'day',
    () => {
      byId('home-date')!.textContent = dayText(new Date(), APP_LANG)
    },
  ],
  [
    'seasonal drawing',
    () => {
      const art = root.dataset.palette === 'jieqi' && keptArt(Number(root.dataset.jq))
      if (art) drawHome(art)
    },
  ],
  ['tiles', () => qwGridFit()],
  // tiles that the service has laid out are not those of the markup; `renderHome` shows them
  ['tiles of the service', () => local.read('qw_layout') && root.classList.add('qw-tiles-wait')],
  ['show the page', () => root.classList.remove('qw-wait')],
])
