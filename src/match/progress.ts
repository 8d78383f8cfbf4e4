/** The moment before a result: step by step its lines appear on the wheel. A tap goes straight on. */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, setHtml } from '../base/html.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { overlay } from '../shell/overlays.ts'
import { modules } from '../shell/ports.ts'
import { qwOnShowAdd } from '../shell/screens.ts'
import { pairFigure } from './result/figure.ts'
import { figureWords } from './result/result.ts'
import type { Matched } from './state.ts'
import { groupOf } from './texts/texts.ts'

const STEP = 340
const END = 260

/** Ends what is under way: with its result, or without one when somebody has gone elsewhere meanwhile. */
let end = (_done: boolean) => {}

/** Shows the steps for two or three people, then runs `done`, unless matching was switched off meanwhile. */
export function hpProgress(match: Matched, done: () => void): void {
  const steps = stepTexts(match.people.length)
  const leads = groupOf('lead', qnEn())
  end(false)
  const page = byId('hp-prog') ?? make()
  page.hidden = false
  const lead = leads[Math.floor(Math.random() * leads.length)]
  setHtml(
    page,
    html`<p class="lead">${lead}</p><div class="draw" aria-hidden="true">${pairFigure(match, match.pairs[0]!, figureWords())}</div><p class="step" role="status"></p><div class="bar"><i></i></div><p class="num" aria-hidden="true"></p><p class="note">${qnT('点任意处直接看结果', 'Tap anywhere to skip')}</p>`,
  )
  let timer = 0
  end = wanted => {
    end = () => {}
    clearTimeout(timer)
    page.hidden = true
    if (wanted && !modules.qwModOff('hepan')) done()
  }
  const tick = (k: number) => {
    const share = `${Math.round((k / steps.length) * 100)}%`
    page.dataset.step = String(k)
    setHtml(page.querySelector('.step'), html`${steps[Math.min(k, steps.length - 1)]}`)
    page.querySelector<HTMLElement>('.bar i')!.style.width = share
    setHtml(page.querySelector('.num'), html`${share}`)
    timer = window.setTimeout(() => (k < steps.length ? tick(k + 1) : end(true)), k < steps.length ? STEP : END)
  }
  tick(0)
  page.focus({ preventScroll: true })
}

function make(): HTMLElement {
  document.body.insertAdjacentHTML(
    'beforeend',
    html`<div id="hp-prog" data-tap="hpProgSkip" role="dialog" aria-modal="true" aria-label="${qnT('正在合盘', 'Comparing')}" tabindex="-1"></div>`.toString(),
  )
  overlay({ id: 'hp-prog', find: () => document.querySelector('#hp-prog:not([hidden])'), close: () => end(true) })
  qwOnShowAdd(() => end(false))
  return byId('hp-prog')!
}

/** The fifth step is about three people. */
const stepTexts = (people: number) => groupOf('steps', qnEn()).filter((_, i) => people === 3 || i !== 4)

actions('tap', { hpProgSkip: () => end(true) })
