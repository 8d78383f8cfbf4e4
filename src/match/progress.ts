/** The moment before a result: step by step its lines appear on the wheel. A tap goes straight on. */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, setHtml } from '../base/html.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { modules } from '../shell/ports.ts'
import { pairFigure } from './result/figure.ts'
import { figureWords } from './result/result.ts'
import type { Matched } from './state.ts'
import { groupOf } from './texts/texts.ts'

const STEP = 340
const END = 260

let finish = () => {}

/** Shows the steps for two or three people, then runs `done`, unless matching was switched off meanwhile. */
export function hpProgress(match: Matched, done: () => void): void {
  const steps = stepTexts(match.people.length)
  const leads = groupOf('lead', qnEn())
  const overlay =
    byId('hp-prog') ?? document.body.appendChild(Object.assign(document.createElement('div'), { id: 'hp-prog' }))
  overlay.dataset.tap = 'hpProgSkip'
  overlay.hidden = false
  const lead = leads[Math.floor(Math.random() * leads.length)]
  setHtml(
    overlay,
    html`<p class="lead">${lead}</p><div class="draw" aria-hidden="true">${pairFigure(match, match.pairs[0]!, figureWords())}</div><p class="step" role="status"></p><div class="bar"><i></i></div><p class="num" aria-hidden="true"></p><p class="note">${qnT('点任意处直接看结果', 'Tap anywhere to skip')}</p>`,
  )
  let timer = 0
  let over = false
  finish = () => {
    clearTimeout(timer)
    if (over) return
    over = true
    overlay.hidden = true
    if (!modules.qwModOff('hepan')) done()
  }
  const tick = (k: number) => {
    const share = `${Math.round((k / steps.length) * 100)}%`
    overlay.dataset.step = String(k)
    setHtml(overlay.querySelector('.step'), html`${steps[Math.min(k, steps.length - 1)]}`)
    overlay.querySelector<HTMLElement>('.bar i')!.style.width = share
    setHtml(overlay.querySelector('.num'), html`${share}`)
    timer = window.setTimeout(() => (k < steps.length ? tick(k + 1) : finish()), k < steps.length ? STEP : END)
  }
  tick(0)
}

/** The fifth step is about three people. */
const stepTexts = (people: number) => groupOf('steps', qnEn()).filter((_, i) => people === 3 || i !== 4)

actions('tap', { hpProgSkip: () => finish() })
