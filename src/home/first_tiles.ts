/** The module part of home as it stands in the page before any script has run. */
import { renderHomeApp } from './home.ts'
import { qwLayoutMods, qwModVisible } from './modules/modules.ts'
import { dayText } from './today/day_text.ts'

/** Its markup, on one line: a blank between two elements would be a difference to what is drawn later. */
export function firstTiles(): string {
  const drawn = renderHomeApp(qwLayoutMods().filter(qwModVisible)).toString()
  // without what belongs to the device that it is made on
  const neutral = drawn.replace(dayText(new Date(), 'zh'), '—').replace('<span class="tag">南半球</span>', '')
  return `<div id="home-mods">${neutral}</div>\n`
}
