/**
 * The look of the solar term in force: while the page wears the seasonal palette it has the term's colours, a drawing
 * behind home and in some cards, and a seal with the term's name. It changes at the moment when a term begins.
 */
import { all, byId } from '../../base/dom.ts'
import { guard, runSteps } from '../../base/guard.ts'
import { html, type Markup, raw } from '../../base/html.ts'
import { loadOnce } from '../../base/load_once.ts'
import { port } from '../../base/port.ts'
import { local } from '../../base/storage.ts'
import { onVisible } from '../../base/visible.ts'
import { jqCurTerm, jqNextTerm, QW_JQ_NAMES } from '../../calendar/terms.ts'
import { jqDeviceTz, qwDeviceSouth } from '../../engine/hemisphere.ts'
import { siteSteps } from '../../i18n/ports.ts'
import { redraw } from '../ports.ts'
import { drawHome, drawingSvg, keepArt, keptArt, MOTIFS, type SeasonArt } from './drawing.ts'

/** The settings name the term whose colours are worn. */
export const captions = port({ qwThCapSync: (): void => {} })

/** The term in force: its number, the one that the device's hemisphere shows, and when the next one begins. */
export interface TermRecord {
  readonly i: number
  readonly p: number
  readonly s: boolean
  readonly nx: number
}

const root = document.documentElement

/** Whether the page wears the seasonal look. */
function qwJqOn(): boolean {
  return root.getAttribute('data-palette') === 'jieqi'
}

export function qwJqNow(now = Date.now()): TermRecord {
  const { i } = jqCurTerm(now)
  const s = qwDeviceSouth()
  return { i, p: s ? (i + 12) % 24 : i, s, nx: jqNextTerm(now).ms }
}

/** The number of the term that is shown. */
export function qwJqP(): number {
  const shown = root.getAttribute('data-jq')
  return qwJqOn() && /^(1?\d|2[0-3])$/.test(shown ?? '') ? Number(shown) : qwJqNow().p
}

/** The palette that the home-screen widgets wear in a term. */
export function qwJqWx(p = qwJqP()): 'wood' | 'fire' | 'metal' | 'water' | 'paper' {
  return (['wood', 'fire', 'metal', 'water'] as const)[Math.floor(p / 6)] ?? 'paper'
}

let last: TermRecord | null = null
let timer: ReturnType<typeof setTimeout> | undefined
/** Home still names an earlier term. */
let homeStale = false

/**
 * Puts the present term on the page, or takes the look off it; answers whether the colours changed. `force` when the
 * page has been in use meanwhile: home is then drawn anew.
 */
export function qwJqApply(force = false): boolean {
  if (!qwJqOn()) {
    qwJqOff()
    return false
  }
  const now = qwJqNow()
  const before = last
  last = now
  const changed = root.getAttribute('data-jq') !== String(now.p)
  // the system's bars watch the attribute
  if (changed) root.setAttribute('data-jq', String(now.p))
  const { p, i, nx, s } = now
  local.writeJson('qw_jq_pal', { p, i, nx, s, tz: jqDeviceTz() })
  clearTimeout(timer)
  timer = setTimeout(() => guard('next term', () => qwJqApply(true)), Math.max(300, nx - Date.now() + 300))
  runSteps([
    ['seasonal drawings', drawAll],
    ['name of the term', captions.qwThCapSync],
    ['widgets', () => changed && siteSteps.qwWidgetThemeSync()],
  ])
  if ((changed && force) || (before && (before.i !== i || before.s !== s))) homeStale = true
  qwJqHomeKick()
  return changed
}

function qwJqOff(): void {
  root.removeAttribute('data-jq')
  clearTimeout(timer)
  last = null
  homeStale = false
  for (const id of ['jq-motif', 'jq-motif-w']) byId(id)?.remove()
  for (const ground of all('.jq-cbg')) ground.remove()
}

/** Home is being drawn, with the present term. */
export function qwJqHomeDrawn(): void {
  homeStale = false
}

/** Lets home name the present term once nothing would be disturbed by it. */
function qwJqHomeKick(): void {
  const seen = byId('screen-cover')?.classList.contains('active') && !document.hidden
  if (homeStale && seen && !byId('app-dialog')?.classList.contains('show')) guard('home', redraw.renderHome)
}

// ---- Drawings ----

let present: SeasonArt = { m: '', d: [] }
const drawings = loadOnce(() => import('./motifs.data.ts'))

/** Cards that have the drawing in their ground: what there is to read on home, and an opened text. */
const QW_JQ_BG_SEL = '#home-mods [data-ct], #ct-body'

async function drawAll(): Promise<void> {
  const term = qwJqP()
  const m = MOTIFS[term]!
  if (present.m !== m) {
    const art = keptArt(term) ?? { m, d: (await drawings()).QW_JQ_MOTIF[m]! }
    // the look may have changed while the drawing was loaded
    if (!qwJqOn() || qwJqP() !== term) return
    present = art
    keepArt(art)
  }
  drawHome(present)
  qwJqBgSync()
}

/** The drawing for the ground of a card, as the first thing in it; nothing without the seasonal look. */
export function qwJqBgHtml(): Markup | null {
  return qwJqOn()
    ? html`<span class="jq-cbg" aria-hidden="true" data-m="${present.m}">${raw(drawingSvg(present.d))}</span>`
    : null
}

/** Brings the grounds of cards that are on the page in line. */
function qwJqBgSync(): void {
  for (const card of all(QW_JQ_BG_SEL)) {
    const ground = card.querySelector<HTMLElement>(':scope > .jq-cbg')
    if (!ground) card.insertAdjacentHTML('afterbegin', String(qwJqBgHtml() ?? ''))
    else if (ground.dataset.m !== present.m) {
      ground.dataset.m = present.m
      ground.innerHTML = drawingSvg(present.d)
    }
  }
}

/** A seal with the term's name; nothing without the seasonal look. */
export function qwJqSealHtml(): Markup | null {
  const p = qwJqP()
  return qwJqOn()
    ? html`<span class="hi jq-seal" data-p="${p}" title="${QW_JQ_NAMES[p]}"><i>${QW_JQ_NAMES[p]}</i></span>`
    : null
}

/** Follows the year from now on. */
export function startSeason(): void {
  redraw.provide({ qwJqHomeKick })
  onVisible('seasonal look', () => qwJqOn() && qwJqApply(true))
}
