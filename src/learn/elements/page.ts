/** The learn tab below its table of contents: the five elements. */
import '../pages.css'
import './elements.css'
import { html } from '../../base/html.ts'
import type { Part } from '../parts.ts'
import { wuXingDiagramHtml } from './cycle.ts'
import { wuXingCardsHtml } from './kinds.ts'
import { liuShiJiaZiHtml } from './sixty.ts'
import { jieQiTableHtml } from './year.ts'

export const PARTS: readonly Part[] = [
  wuXingDiagramHtml,
  wuXingCardsHtml,
  liuShiJiaZiHtml,
  () => html`${jieQiTableHtml()}
<p class="note foot">五行学说为中华传统文化，内容供学习参考。</p>`,
]
