/** Runs right behind the markup that is painted first: writes the site's brand texts into it and marks the open tab. */
import { all } from '../base/dom.ts'
import { runSteps } from '../base/guard.ts'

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
  [
    'open tab',
    () => {
      const tab = root.classList.contains('qw-lr-me') ? 'me' : 'home'
      document.querySelector(`.tabbar [data-tab="${tab}"]`)?.classList.add('on')
    },
  ],
])
