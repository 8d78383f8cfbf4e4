/** The seal album: a seal for each of the sixty day pillars, a stamp for each solar term. */
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { localDay } from '../../calendar/dates.ts'
import { PILLARS } from '../../calendar/ganzhi.ts'
import { QW_JQ_EN, QW_JQ_NAMES } from '../../calendar/terms.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { dayCtx } from './day.ts'
import { qwLeapOn, qwSeals, qwStreak } from './streak.ts'
import './seals.css'

/**
 * Rebuilds the whole album from the stored streak and seals, so it has to run again before a newly
 * collected seal shows.
 */
export function renderSeals(): void {
  const { n, fz } = qwStreak()
  const { gz, jq } = qwSeals()
  // While leap days are off, their count and the note that explains them are both left out.
  const leap = qwLeapOn()
  // Marks today's place in both lists. On most days no term begins, jieqiToday is empty, and no
  // stamp matches it.
  const today = dayCtx(localDay())
  const sum = (name: string, count: number, unit: string) => html`<p>${name} <b>${count} <small>${unit}</small></b></p>`
  setHtml(
    byId('seals-body'),
    html`<div class="sl-sum num">${[
      sum(qnT('连修', 'In a row'), n, qnT('日', n === 1 ? 'day' : 'days')),
      leap && sum(qnT('闰日', 'Leap Days'), fz, qnT('枚', '')),
      sum(qnT('甲子印', 'Seals'), Object.keys(gz).length, '/ 60'),
      sum(qnT('节气章', 'Stamps'), Object.keys(jq).length, '/ 24'),
    ]}</div>
${leap && html`<p class="note">每连修 7 日，得「闰日」一枚：哪天忙忘了，它替你守住连修不断。</p>`}
<h2 class="cap">六 十 甲 子 印</h2><ul class="sl-grid" lang="zh-Hans">${PILLARS.map(pillar => seal(pillar, pillar, gz[pillar], '收印', pillar === today.gz))}</ul>
<h2 class="cap">节 气 限 定 章</h2><ul class="sl-grid sl-jq" lang="zh-Hans">${QW_JQ_NAMES.map((term, i) => seal(term, qnT(term, QW_JQ_EN[i]!), jq[term], '收章', term === today.jieqiToday))}</ul>`,
  )
}

/** A seal with the day on which it was collected; a dashed place while it is missing. */
function seal(text: string, name: string, date: string | undefined, got: string, now: boolean): Markup {
  // Comes before the mark for today, so today's pillar stands out once its seal is collected and
  // looks like the other missing ones until then.
  if (!date) return html`<li>${text}</li>`
  // Gives "2026-12-22 收印", or "2026-12-22 collected" in English; the same words serve as tooltip
  // and as label.
  const when = `${date} ${qnEn() ? 'collected' : got}`
  return html`<li class="on${now && ' now'}" title="${when}" aria-label="${name}，${when}">${text}</li>`
}
