/** The result screen: how the five elements are spread, and the person that they describe. */
import { byId } from '../base/dom.ts'
import { html, type Markup, raw, setHtml } from '../base/html.ts'
import { QN_WX_EN, type Wx } from '../engine/elements.ts'
import { ELEMENTS } from '../engine/profiles.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { drawingSvg } from '../shell/season/drawing.ts'
import { QW_JQ_MOTIF } from '../shell/season/motifs.data.ts'
import { drawRadar } from './radar.ts'
import { DRAWING, inBalance, type QuizResult } from './result_rules.ts'

/** The colours of the profiles, for bars and edges, and for words. */
const FILL: Readonly<Record<Wx, string>> = { 木: '--mu', 火: '--huo', 土: '--tu', 金: '--jin', 水: '--shui' }
/**
 * The `-t` names are the shades for words: 木 gives color:var(--mu-t) here, while its bar gets
 * background:var(--mu) below. Neither declaration ends in a semicolon, so whoever joins one to
 * others must add it.
 */
const word = (wx: Wx) => `color:var(${FILL[wx]}-t)`
const fill = (wx: Wx) => `background:var(${FILL[wx]})`

const name = (wx: Wx) => qnT(wx, QN_WX_EN[wx])
const role = (wx: Wx) => qnT(ELEMENTS[wx].role, ELEMENTS[wx].roleEn)
const virtue = (wx: Wx) => qnT(`五常之德：${ELEMENTS[wx].virtue}`, `Virtue: ${ELEMENTS[wx].virtueEn}`)

/** Fills the screen. */
export function fillResult(result: QuizResult): void {
  const { dom, weak, c } = result
  const of = (wx: Wx) => (qnEn() ? `${name(wx)} (${role(wx)})` : `${wx}（${role(wx)}）`)
  // A balanced result still carries a `dom` and a `weak`, both then the first element of the
  // order, so titles and cards have to ask for balance before they name either.
  const balance = inBalance(c)
  byId('r-title')!.textContent = balance ? qnT('五行均衡', 'In balance') : `${qnT('主导', 'Dominant')} · ${of(dom)}`
  byId('r-summary')!.textContent = balance
    ? qnT('五行选得一样多，没有哪一行偏强或偏弱。', 'You chose all five equally often: none is dominant, none is weak.')
    : `${qnT('偏弱', 'Weakest')} · ${of(weak)}${qnT('　|　', '  |  ')}${virtue(dom)}`
  // The drawing is a string of markup, hence `raw`. The `!` relies on every name in DRAWING having
  // a motif. In balance the first element's drawing is shown.
  setHtml(byId('r-art'), raw(drawingSvg(QW_JQ_MOTIF[DRAWING[dom]]!)))
  byId('r-art')!.style.cssText = word(dom)
  setHtml(byId('r-overview'), overviewHTML(result))
  // Empty markup in balance also clears the card that an earlier result left on the screen.
  setHtml(byId('r-dominant'), balance ? html`` : cardHTML(dom))
  setHtml(byId('r-weak'), balance ? html`` : weakHTML(weak))
  // A canvas offers screen readers no text of its own, so the counts go into its label, the
  // strongest first.
  byId('radar')!.setAttribute('aria-label', result.order.map(wx => `${name(wx)} ${c[wx]}`).join(qnT('，', ', ')))
  // once the screen is laid out
  setTimeout(() => drawRadar(c), 60)
}

function overviewHTML({ c, order }: QuizResult): Markup {
  // Bars are measured against the largest count, not the total: counts of 6, 3 and 0 give 100%,
  // 50% and 0%. The 1 keeps a result without answers from dividing 0 by 0.
  const most = Math.max(1, ...order.map(wx => c[wx]))
  return html`<div class="wxov"><h3 class="cap">五 行 全 览</h3>${order.map(
    wx =>
      html`<div><span><b style="${word(wx)}">${name(wx)}</b>${role(wx)}</span><i><s style="width:${Math.round((c[wx] / most) * 100)}%;${fill(wx)}"></s></i><em class="num">${c[wx]}</em></div>`,
  )}</div>`
}

/**
 * The frame that both cards share; only the content differs between the dominant and the weak
 * element.
 */
const kind = (wx: Wx, content: Markup) =>
  html`<div class="card nature" style="border-left-color:var(${FILL[wx]})"><span class="dm" style="background:var(${FILL[wx]}-t)">${name(wx)} · ${role(wx)}</span>${content}</div>`

function cardHTML(wx: Wx): Markup {
  const { portrait, pros, works, classic } = ELEMENTS[wx]
  const chips = (texts: readonly string[]) => html`<p class="has">${texts.map(text => html`<span>${text}</span>`)}</p>`
  return kind(
    wx,
    html`<h3>${qnT(`${wx}型人格`, `${name(wx)} Personality`)} · ${role(wx)}</h3><p class="note">${virtue(wx)}</p>
<p class="say">${portrait}</p><h4>你的天赋</h4>${chips(pros)}<h4>成长课题</h4>${chips(works)}
<div class="classic"><p class="note">${classic.src}</p><b>${classic.txt}</b><p class="note">${classic.exp}</p></div>`,
  )
}

function weakHTML(wx: Wx): Markup {
  const say = qnT(
    `你身上的「${wx}」能量偏弱，这往往是成长的方向。`,
    `Your ${name(wx)} energy is the weakest — often the direction to grow.`,
  )
  return html`<h3 class="feed">需 要 滋 养 的 一 行</h3>${kind(wx, html`<p class="say">${say}</p><h4>如何调和</h4><p>${ELEMENTS[wx].nourish}</p>`)}`
}
