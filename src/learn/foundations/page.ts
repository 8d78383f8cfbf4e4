/** The foundations of reading a chart: how strong elements are, roots, growth stages and the ten gods. */
import '../pages.css'
import './foundations.css'
import { html } from '../../base/html.ts'
import type { Part } from '../parts.ts'
import { bzTongGenHtml } from './roots.ts'
import { bzChangShengHtml } from './stages.ts'
import { bzWangShuaiHtml } from './strength.ts'
import { bzShiShenHtml, shiShenDetailHtml } from './ten_gods.ts'

export const PARTS: readonly Part[] = [
  bzWangShuaiHtml,
  bzTongGenHtml,
  bzChangShengHtml,
  bzShiShenHtml,
  () => html`${shiShenDetailHtml()}
<p class="note foot">八字旺衰、通根、长生、十神为命理基础知识，内容供文化学习参考；命局须通盘合参，非单条断吉凶。</p>`,
]
