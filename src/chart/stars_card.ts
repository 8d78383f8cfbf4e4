/** Symbolic stars as the chart's screens show them, what a tap on one explains, and the card of relations. */
import './stars_card.css'
import { actions } from '../base/actions.ts'
import { guard } from '../base/guard.ts'
import { html, type Markup } from '../base/html.ts'
import { port } from '../base/port.ts'
import { QC } from '../cloud/client.ts'
import { relationInEnglish, relationsOf } from '../engine/relations.ts'
import { basisInEnglish, starOptions } from '../engine/star_options.ts'
import { QWShenSha, type ShenShaOptions, type ShenShaStar } from '../engine/stars.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { asMeant } from '../shell/part.ts'
import { relationCard, showKBRaw, showRelKB, starMeaning } from '../terms/term_card.ts'

/** The screen that shows the chart. */
export const shown = port({
  /** Draws the chart on screen again; false when there is none. */
  redraw: (): boolean => false,
})

/** The star options last applied, as JSON. */
let ppSsCfgSeen: string | undefined

/** The engine's options as the site configuration now sets them. */
function ppSsCfgKey(): ShenShaOptions {
  return starOptions(QC.siteCfg()?.shensha)
}

/** The same for a chart that is about to be drawn: a later change redraws it. */
export function ppSsOpts(): ShenShaOptions {
  const options = ppSsCfgKey()
  ppSsCfgSeen ??= JSON.stringify(options)
  return options
}

/** Takes in a site configuration that has arrived. True when a chart on screen was drawn again for it. */
export function ppSsCfgApply(): boolean {
  const now = JSON.stringify(ppSsCfgKey())
  const before = ppSsCfgSeen
  ppSsCfgSeen = now
  return before !== undefined && before !== now && shown.redraw()
}

/** The stars of year, month, day and hour; none for pillars that are not valid. `gender` is 1 for a man. */
export function ppShenSha(pillars: readonly string[], gender: number | undefined): ShenShaStar[][] {
  const options = { ...ppSsOpts(), gender: gender === 1 ? 'M' : 'F' }
  return guard('symbolic stars', () => QWShenSha.calc(pillars, options).pillars, [[], [], [], []])
}

export function ppSsName({ id, name }: Pick<ShenShaStar, 'id' | 'name'>): string {
  return qnT(name, QWShenSha.EN[id] ?? name)
}

/** English names for the narrow columns of a table, where a long word would be broken; the card has the full ones. */
const SHORT: Readonly<Record<string, string>> = {
  wenchang: 'Wen Chang',
  jinyu: 'Golden Coach',
  lushen: 'Lu',
  zaisha: 'Harm Sha',
  liue: 'Six Trials',
  sangmen: 'Grief Door',
  diaoke: 'Grief Guest',
  pima: 'Grief Cloth',
  posui: 'Broken',
  jinshen2: 'Rising Spirit',
  gonglu: 'Held Lu',
  yinchayangcuo: 'Yin-Yang Mix-up',
}

/** How a star was found, in the page's language. */
export function ppSsBasis(basis: string): string {
  return qnEn() ? basisInEnglish(basis) : basis
}

/** A cell of a pillar table with the stars of one pillar. */
export function ppSsCell(stars: readonly ShenShaStar[], cls = ''): Markup {
  const chips = stars.map(
    star =>
      html`<button class="star" data-tap="ppSsShow" data-id="${star.id}" data-basis="${star.basis}">${qnT(star.name, SHORT[star.id] ?? ppSsName(star))}</button>`,
  )
  return html`<td class="${cls}">${chips.length ? chips : '—'}</td>`
}

/** Explains a star that was tapped: what it means, and how it was found in this chart. */
async function ppSsShow(chip: HTMLElement): Promise<void> {
  const { id, basis = '' } = chip.dataset
  const rule = QWShenSha.RULES.find(known => known.id === id)
  if (!rule) return
  const isMeant = asMeant()
  const meaning = await starMeaning(rule.name)
  if (!isMeant()) return
  showKBRaw(
    qnT(`神煞 · ${rule.tone}`, `Stars · ${QWShenSha.TONE_EN[rule.tone]}`),
    qnT(rule.name, `${rule.en} · ${rule.name}`),
    `${meaning ? `${meaning}\n─────\n` : ''}${qnT('查法：', 'How it is found: ')}${ppSsBasis(basis)}`,
  )
}

/** The card of relations between the stems and branches of a chart, with its heading. */
export function ganZhiRelHtml(stems: readonly string[], branches: readonly string[]): Markup {
  const { zhi, gan, zhu } = relationsOf(stems, branches)
  return html`<h3 class="cap">干 支 关 系</h3>
<div class="card pad">${row('地支', zhi)}${row('天干', gan)}${row('整柱', zhu)}</div>`
}

function row(label: string, relations: readonly string[]): Markup {
  const chips = relations.map(text => {
    const name = qnT(text, relationInEnglish(text))
    return relationCard(text)
      ? html`<button data-tap="ppRelShow" data-text="${text}">${name}</button>`
      : html`<span>${name}</span>`
  })
  return html`<div class="rel"><b>${label}</b>${chips.length ? html`<p>${chips}</p>` : html`<p class="soft">无</p>`}</div>`
}

actions('tap', {
  ppSsShow,
  ppRelShow: el => showRelKB(el.dataset.text ?? ''),
})
