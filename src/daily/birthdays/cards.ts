/** A card for everybody whose birthday is today, side by side. */
import { qwRelLabel } from '../../archive/rel_tags.ts'
import { actions } from '../../base/actions.ts'
import { all, byId, glides } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { loadOnce } from '../../base/load_once.ts'
import { QN_WX_EN, WX_VAR } from '../../engine/elements.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { icon, qwS5Ico, qwS5Orn } from '../../shell/icons.ts'
import { withPart } from '../../shell/part.ts'
import { show } from '../../shell/screens.ts'
import { appToast } from '../../shell/toast.ts'
import { afterCards, celebClose, showCard } from '../cards.ts'
import { leafSvg } from '../drawing/draw_leaf.ts'
import { type BirthdayCard, cardOf, labelOf } from './card_of.ts'
import { type BirthdayEntry, bdayList } from './list.ts'

/** The cards that are shown, in their order. */
let _bdayCards: readonly BirthdayCard[] = []

/** Shows today's birthdays; without one it tells of tomorrow's. */
export function bdayOpen(): void {
  const list = bdayList()
  const tomorrow = list.filter(({ when }) => when === '明天')
  const today = list.filter(({ when }) => when === '今天').sort((a, b) => Number(b.isSelf) - Number(a.isSelf))
  if (today.length) bdayShow(today.map(cardOf), tomorrow.length)
  else if (tomorrow.length) afterCards(() => appToast(tomorrowText(tomorrow), 3200))
}

function tomorrowText([first, ...others]: readonly BirthdayEntry[]): Markup {
  const name = qnRaw(first!.name)
  const more = others.length
  return qnT(
    html`明天是「${name}」${more > 0 && `等 ${more + 1} 位`}的生日，记得准备祝福`,
    html`${name}${more > 0 && ` and ${more} more`} ${more > 0 ? 'have' : 'has'} a birthday tomorrow`,
  )
}

function bdayShow(cards: readonly BirthdayCard[], tomorrow: number): void {
  _bdayCards = cards
  const n = cards.length
  const arrow = (step: -1 | 1, label: string) =>
    html`<button data-tap="bdayGo" data-step="${step}" aria-label="${label}">${step < 0 ? '‹' : '›'}</button>`
  const card = showCard(
    html`<div class="celeb-card wx" role="dialog" aria-modal="true" aria-label="生日快乐" tabindex="-1">
${n > 1 && html`<p class="bd-n">${qnT(`今天 ${n} 位过生日 · 左右滑动`, `${n} birthdays today · swipe`)}</p>`}
<div class="bd-track" id="bd-track">${cards.map(slide)}</div>
${n > 1 && html`<div class="bd-dots">${arrow(-1, '上一位')}${cards.map((_, i) => html`<i${i === 0 && html` class="on"`}></i>`)}${arrow(1, '下一位')}</div>`}
<button class="btn primary wide bd-close" data-tap="celebClose">${qwS5Ico('spark')}谢谢，开心收下</button>
${
  tomorrow > 0
    ? html`<p class="bd-next">${qwS5Ico('cake')}<span>${qnT(`明天还有 ${tomorrow} 位亲友过生日 · `, `${tomorrow} more birthday${tomorrow > 1 ? 's' : ''} tomorrow · `)}</span><button data-tap="bdayRecords">${qnT('去看看', 'Have a look')}</button></p>`
    : html`<p class="bd-end"></p>`
}</div>`,
    '.bd-close',
  )
  card.querySelector('#bd-track')?.addEventListener('scroll', markDot, { passive: true })
}

function slide(card: BirthdayCard, i: number): Markup {
  const { name, isSelf, rel, dayWx, chart, gender, selfTxt, wxLine, liu, days } = card
  const tag = isSelf
    ? html`<span class="tag self">${qwRelLabel('本人')}</span>`
    : html`<span class="tag">${rel ? qwRelLabel(rel) : '亲友'}</span>`
  return html`<section class="bd-slide"><div class="bd-top"><div>${icon('cake', 'cake')}<h2>${qnT('生日快乐', 'Happy Birthday')}</h2></div>${chart && leafSvg(chart.cnt, i)}</div>
<p class="bd-sub">${qnT(html`青梧道 · 写给「${qnRaw(name)}」的五行寄语`, html`Wu Xing wishes for ${qnRaw(name)}`)}</p>
<div class="bd-tags">${tag}${dayWx && html`<span class="tag wxt" style="background:${WX_VAR[dayWx]}">${qnT(`日主 ${dayWx}`, `Day Master ${QN_WX_EN[dayWx]}`)}</span>`}<span class="bd-orn" aria-hidden="true">${qwS5Orn(gender)}</span></div>
<div class="bd-body" lang="zh-Hans"><p>${selfTxt}</p>${wxLine && html`<p>${labelled('wxLine')}${wxLine}</p>`}${liu && html`<p>${labelled('liu')}${liu}</p>`}</div>
${days > 0 && html`<p class="bd-days">${qwS5Ico('cal', 's5i-l')}${together(days)}</p>`}
<button class="btn wide" data-tap="bdaySharePoster" data-i="${i}">${qwS5Ico('link')}生成生日海报 · 分享</button></section>`
}

const labelled = (text: keyof typeof labelOf) => html`<b lang="${qnT('zh-Hans', 'en')}">${labelOf[text]()}</b>`

function together(days: number): Markup {
  const n = html`<b class="num">${days}</b>`
  return qnEn()
    ? html`${n} day${days > 1 && 's'} with QingWu Dao · thank you for coming along`
    : html`<span>你与青梧道，已相伴 </span>${n}<span> 天 · 谢谢一路同行</span>`
}

const track = () => byId('bd-track')

/** The card in view. */
function bdayIdx(): number {
  const el = track()
  return el?.clientWidth ? Math.round(el.scrollLeft / el.clientWidth) : 0
}

function markDot(): void {
  const shown = bdayIdx()
  all('.bd-dots i').forEach((dot, i) => void dot.classList.toggle('on', i === shown))
}

function bdayGo(button: HTMLElement): void {
  const el = track()
  const i = Math.max(0, Math.min(_bdayCards.length - 1, bdayIdx() + Number(button.dataset.step)))
  el?.scrollTo({ left: i * el.clientWidth, behavior: glides() ? 'smooth' : 'auto' })
}

const loadPoster = loadOnce(() => import('./poster.ts'))

actions('tap', {
  bdayGo,
  bdayRecords() {
    celebClose()
    show('screen-records')
  },
  bdaySharePoster: ({ dataset }) =>
    withPart(loadPoster, poster => poster.bdaySharePoster(_bdayCards[Number(dataset.i)])),
})
