/** The learn tab's table of contents: there before anything else of the tab is loaded. */
import './contents.css'
import { html, type Markup, raw } from '../base/html.ts'
import { icon } from '../shell/icons.ts'

/** Action, title, subtitle and icon of each page. */
const ENTRIES: readonly (readonly [tap: string, title: string, more: string, shape: string])[] = [
  [
    'openHeluo',
    '河图洛书',
    '源头 · 河图为体 / 洛书为用 · 后天八卦之本',
    '<g fill="currentColor"><circle cx="5" cy="5" r="1.9"/><circle cx="19" cy="5" r="1.9"/><circle cx="5" cy="19" r="1.9"/><circle cx="19" cy="19" r="1.9"/></g><circle cx="12" cy="5" r="1.9"/><circle cx="5" cy="12" r="1.9"/><circle cx="12" cy="12" r="1.9"/><circle cx="19" cy="12" r="1.9"/><circle cx="12" cy="19" r="1.9"/>',
  ],
  [
    'openYijing',
    '易经 · 六十四卦',
    '群经之首 · 卦辞爻辞 / 速查表 / 方圆图',
    '<path d="M4 3.5h6.5M13.5 3.5H20M4 6.9h6.5M13.5 6.9H20M4 10.3h6.5M13.5 10.3H20M4 13.7H20M4 17.1H20M4 20.5H20"/>',
  ],
  [
    'openGanzhiRel',
    '干支关系 · 刑冲合害',
    '进阶 · 天干五合 / 地支六合三合三会…',
    '<circle cx="12" cy="12" r="9"/><path d="M12 3L4.2 16.5H19.8Z"/>',
  ],
  [
    'openBaziJichu',
    '八字根基 · 旺衰·长生·十神',
    '进阶 · 五行旺衰 / 十二长生 / 十神生克',
    '<path d="M4 4V17M9.3 4V17M14.7 4V17M20 4V17M2.5 20.5H21.5"/>',
  ],
  [
    'openWxBooks',
    '五行智慧 · 必读书目',
    '精髓 · 道德经/黄帝内经/易经系辞…',
    '<path d="M5 3H19V21H5ZM15 3V21M15 7H19M15 12H19M15 17H19M8 6.5V12"/>',
  ],
]

/**
 * One button for each entry, in the order of `ENTRIES`. The first value of an entry goes into
 * `data-tap` as the name of the action, so it has to match a registered one letter by letter.
 */
export function contentsHtml(): Markup {
  // The shape goes through `raw` because it is SVG markup that must arrive as elements; title and
  // subtitle are plain text. All shapes share the box of 24 by 24, so a new one has to be drawn to
  // that size.
  return html`${ENTRIES.map(
    ([tap, title, more, shape]) =>
      html`<button data-tap="${tap}"><svg class="ico" viewBox="0 0 24 24" aria-hidden="true">${raw(shape)}</svg><span><b>${title}</b><small>${more}</small></span>${icon('go', 'go')}</button>`,
  )}`
}
