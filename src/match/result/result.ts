/** The result of a match on one page: the people, the picture, the counts, the tables. */
import { actions } from '../../base/actions.ts'
import { all, byId, markPressed } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { oneStopEach } from '../../base/walk.ts'
import { columnsHtml } from '../../chart/pillar_markup.ts'
import type { HePanPerson } from '../../engine/match/types.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { badge, hpGs, hpPosTxt } from '../../people/words.ts'
import { icon } from '../../shell/icons.ts'
import { hpRepOff } from '../report_switch.ts'
import { layOutLater } from '../scrolling.ts'
import { HP, type Matched } from '../state.ts'
import { animal, labelText, withElement } from '../words.ts'
import { hpCountsHtml } from './counts.ts'
import { type FigureWords, pairFigure, trioFigure } from './figure.ts'
import { hpDyHtml } from './luck.ts'
import { hpSsTables } from './stars.ts'
import { hpCrossTable, hpKeyTable, hpNayinTable, hpPosTableHtml, hpTrioTable, hpWxTable } from './tables.ts'

/** Draws the match as it stands in `HP.res`. */
export function hpResultRender(): void {
  // With no match in `HP.res`, or without the page element, nothing is drawn and the page keeps
  // what it shows.
  const match = HP.res
  const page = byId('hp-res')
  if (!match || !page) return
  const { people, trio } = match
  // This replaces the whole class list, the class set by `layOutLater` included, so that call has
  // to come after it. Two people give `n2`, three give `n3`.
  page.className = `n${people.length}`
  // `scrollToPart` takes this class off the page, so it has to be put back with each drawing.
  layOutLater(page)
  // The button for a third person carries index 2, the place C counted from 0, and is drawn for
  // two people only. The picture starts at view 0, which agrees with the button that `segment`
  // draws as pressed.
  setHtml(
    page,
    html`${people.map((person, i) => hpCard(match, person, i))}${
      people.length === 2 &&
      html`<button class="btn wide hp-add" data-tap="hpSwapOpen" data-i="2">+ ${qnT('加第三人一起合', 'Add a third person')}</button>`
    }
<figure class="hp-fig">${trio && segment(match)}<div id="hp-pic">${picture(match, 0)}</div></figure>
${hpCountsHtml(match)}${hpKeyTable(people)}${hpWxTable(people)}${hpPosTableHtml(people)}${hpNayinTable(people)}${hpCrossTable(match)}${
  trio && hpTrioTable(trio)
}${hpSsTables(people)}
<div class="hp-end">${!hpRepOff() && html`<button class="btn primary wide" id="hp-repgo" data-tap="hpReport">${qnT('合盘深度报告 · 逐条解读', 'In-depth report · every relation explained')}</button>`}<button class="btn wide" data-tap="hpChange">${qnT('换人重合', 'Change people')}</button><p class="note foot">${qnT(
      '以上为干支之间的客观关系，供娱乐和参考；平台所有产品拒绝向未成年人提供服务。',
      'The above lists objective relations between stems and branches, for entertainment and reference only. Our products are not offered to minors.',
    )}</p></div>`,
  )
  // Comes after `setHtml`, which has just replaced the elements inside the page.
  oneStopEach(page)
}

/**
 * `snaps[i]` belongs to `person` only because `matchOf` keeps the snapshots in the order of the
 * people; reordering one list without the other would show somebody else's luck pillars on this
 * card. Only the first `n` pillars are passed on: with `n` at 3 the hour pillar is left out,
 * though `letters` still has four captions.
 */
function hpCard({ people, snaps }: Matched, person: HePanPerson, i: number): Markup {
  const { key, name, gender, gz, n, dg, sx } = person
  const none = html`<i class="none">—</i><i class="none">—</i>`
  const letters = [0, 1, 2, 3].map(pos => html`<small>${hpPosTxt(pos)}</small>`)
  return html`<article class="card hp-card"><button class="hp-hd" data-tap="hpSwapOpen" data-i="${i}" title="${qnT('换掉', 'Replace')} ${key}">${badge(key)}<span class="n">${qnRaw(name)}</span>${hpGs(gender)}${icon('swap')}</button>
<div class="gz wx mid">${columnsHtml(gz.slice(0, n), none, letters)}</div>
<p class="hp-dm wx">${qnT('日主', 'Day')} <b>${withElement(dg)}</b> · ${animal(sx)}</p>
${hpDyHtml(snaps[i]!, people.length === 2 ? 8 : 6, key)}</article>`
}

/** The picture's words in the language of the page. */
export const figureWords = (): FigureWords => ({ en: qnEn(), pos: hpPosTxt, label: labelText })

/** What only three have, or one of their pairs. All at once would be a thicket. */
function picture(match: Matched, view: number): Markup {
  // In a trio view 0 is all three, so the pairs begin at view 1: view 2 draws `pairs[1]`. For two
  // people there is no switch, and `pairs[0]` is drawn whatever the view.
  const { pairs, trio } = match
  if (trio && !view) return trioFigure(match, figureWords())
  return pairFigure(match, pairs[trio ? view - 1 : 0]!, figureWords())
}

/**
 * A button's index is the view that `picture` expects, so "Trio" must stay first and the pairs
 * must keep the order of `match.pairs`.
 */
function segment({ pairs }: Matched): Markup {
  const names = [qnT('三人', 'Trio'), ...pairs.map(({ a, b }) => `${a}·${b}`)]
  return html`<div class="seg" role="group" aria-label="${qnT('看谁之间', 'Between whom')}">${names.map(
    (name, i) =>
      html`<button class="${!i && 'on'}" data-tap="hpView" data-i="${i}" aria-pressed="${String(!i)}">${name}</button>`,
  )}</div>`
}

actions('tap', {
  hpView(el) {
    // `emptyMatch` sets `HP.res` to null without touching the page, so a button can outlive its
    // match.
    if (!HP.res) return
    for (const button of all('.hp-fig .seg button')) markPressed(button, button === el)
    // Only the picture is redrawn. The buttons stay in place, which is why their pressed state is
    // changed one by one above.
    setHtml(byId('hp-pic'), picture(HP.res, Number(el.dataset.i)))
  },
})
