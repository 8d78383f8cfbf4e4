/**
 * The line under the name on a chart's picture.
 *
 * `captions.txt`: strongest element | weakest element | 少, 无 or 平 | Chinese | English. For each strongest element the
 * four others, each once present but weak (少) and once missing (无), then the balanced chart (平), which names no weakest.
 * One light picture a line: up to 21 characters, 55 in English. 少 and 无 must not read alike.
 */
import type { Wx } from '../../engine/elements.ts'
import captions from './captions.txt?raw'
import { rows } from './rows.ts'

export interface Caption {
  dom: Wx
  /** Empty for a balanced chart. */
  weak: Wx | ''
  /** The weakest element is not there at all. */
  missing: boolean
  zh: string
  en: string
}

export const QW_CHART_LINES: readonly Caption[] = rows(captions).map(([dom, weak, how, zh = '', en = '']) => ({
  dom: dom as Wx,
  weak: weak as Wx | '',
  missing: how === '无',
  zh,
  en,
}))
