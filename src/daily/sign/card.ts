/** The daily sign: a card for the day, shown once a day and whenever somebody asks for it. */
import { degrees, wxTxt } from '../../almanac/weather/codes.ts'
import { ppSeeRecords } from '../../archive/store.ts'
import { actions } from '../../base/actions.ts'
import { still } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { asRecord, asText, local } from '../../base/storage.ts'
import { localDay } from '../../calendar/dates.ts'
import { QC } from '../../cloud/qc.ts'
import type { DailySwitches } from '../../cloud/service_config.ts'
import { QN_WX_EN, WX_VAR, wxColor } from '../../engine/elements.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { translated } from '../../i18n/text.ts'
import { icon, qwS5Ico } from '../../shell/icons.ts'
import { celebClose, showCard } from '../cards.ts'
import { moonSvg } from '../drawing/moon.ts'
import { type DailyQuote, GZQUOTES } from '../texts/sign_texts.ts'
import { blessingOf } from './blessing.ts'
import { celebSeedFor, type DailyContext, dayCtx } from './day.ts'
import { dayWords } from './day_words.ts'
import { filled, keptBlessing } from './kept_blessing.ts'
import { dailyMark, qwLeapOn, qwSeals, type StreakRecord } from './streak.ts'

/** What the last card said; the pictures of the day are made from it. */
export interface DailyRecord {
  day: DailyContext
  greet: string
  bless: string
  quote: DailyQuote | null
}

export let shownSign: DailyRecord | null = null

let english: typeof import('../texts/english.ts') | undefined

/** Gets what the sign says in the page's language. */
export async function ready(): Promise<void> {
  if (qnEn()) english = await import('../texts/english.ts')
}

const FIRST = 'qw_first_seen'

/** Of the sign's own words: those that are Chinese stay as they are. */
const LANG = qnT('zh-Hans', 'en')

/** Everything is on until the service has said something else. */
const ALL_ON: DailySwitches = {
  enabled: true,
  showBless: true,
  showQuote: true,
  showWeather: true,
  showWelcome: true,
}

/** Shows the card of today. */
export function dailyShow(): void {
  const date = localDay()
  const day = dayCtx(date)
  const on = QC.dailyCfg() ?? ALL_ON
  const name = QC.loggedIn() ? QC.nick() : ''
  const unseen = local.read(FIRST) === null
  if (unseen) local.write(FIRST, day.date)
  // whoever has charts here already comes back on another phone
  const first = unseen && !ppSeeRecords().length
  const template = keptBlessing(day) || blessingOf(day)
  const streak = dailyMark(day.date, day.gz, day.jieqiToday)
  const chinese = GZQUOTES[celebSeedFor(date) % GZQUOTES.length]!
  const quote = english ? english.quoteEn(chinese) : chinese
  const bless = (name: Markup | string) => (english ? [english.lineEn(template, day.gz)] : filled(template, name, day))
  shownSign = {
    day,
    greet: on.showWelcome ? [name, dailyGreet()].filter(Boolean).join(qnT('，', ', ')) : '',
    bless: on.showBless ? bless(name).join('') : '',
    quote: on.showQuote ? quote : null,
  }
  const card = showCard(
    html`<div class="celeb-card daily-card wx" role="dialog" aria-modal="true" aria-label="今日一签" tabindex="-1">
<button class="tap dc-share" data-tap="dailyPoster" aria-label="分享 · 存图">${icon('share')}</button>
<p class="dc-cap">今 日 一 签</p>
<p class="note">${dayWords(day)}</p>${on.showWeather && weatherLine(day.date)}
<div class="dc-day">${moonSvg(day.moon, WX_VAR[day.wx])}${pillarLines(day)}</div>
${on.showWelcome && welcome(name, first)}
${on.showBless && html`<p class="dc-bless" lang="${LANG}">${bless(name && qnRaw(name))}</p>`}
${on.showQuote && quoteLines(quote)}
${streak && streak.n > 0 && streakLine(streak)}
<button class="btn primary wide dc-take" data-tap="dailyTake" data-gz="${day.gz}">${qwS5Ico('spark')}收下今日</button>
<button class="tap low" data-tap="dailyPoster">保存 · 分享今日一签 ›</button></div>`,
    '.dc-take',
  )
  card.querySelector('.celeb-card')!.scrollTop = 0
}

/** The weather, when the almanac has asked for it today. */
function weatherLine(today: string): Markup | false {
  const { d, code, t, label } = asRecord(local.readJson('qw_wx_cache'))
  const fresh = d === today || d === new Date().toISOString().slice(0, 10)
  if (!fresh || typeof code !== 'number' || typeof t !== 'number') return false
  return html`<p class="note num"><span>此刻</span> <span>${asText(label)}</span> · ${wxTxt(code)} ${degrees(t)}</p>`
}

function pillarLines({ gz, wx, nayin }: DailyContext): Markup {
  const meta = qnT(html`日主属${wx}\u3000·\u3000纳音 ${nayin}`, html`${QN_WX_EN[wx]} day · ${translated(nayin)}`)
  return html`<p class="dc-gz" lang="zh-Hans">${Array.from(gz, char => html`<span style="color:${wxColor(char)}">${char}</span>`)}<small> 日</small></p>
<p class="dc-meta"><i style="background:${WX_VAR[wx]}" lang="zh-Hans" aria-hidden="true">${wx}</i>${meta}</p>`
}

function welcome(name: string, first: boolean): Markup {
  const comma = qnT('，', ', ')
  return first
    ? html`<p class="dc-hi"><span>初次见面 · 欢迎来到青梧道</span>${name && html`${comma}${qnRaw(name)}`}<small>${qwS5Ico('spark', 's5i-l')}<span>愿你在这里，照见更完整的自己</span></small></p>`
    : html`<p class="dc-hi">${name && html`${qnRaw(name)}${comma}`}<span>${dailyGreet()}</span></p>`
}

const quoteLines = ({ q, v, p }: DailyQuote): Markup =>
  html`<div class="dc-quote" lang="${LANG}"><blockquote>${qnT(`「${q}」`, `“${q}”`)}</blockquote><p class="note" lang="zh-Hans">${v}</p><p class="note">${qnT('——', '—')} ${p}</p></div>`

/** How far the days in a row have come. The seven strokes are those towards the next leap day. */
function streakLine({ n, fz }: StreakRecord): Markup {
  const leap = qwLeapOn()
  const seals = Object.keys(qwSeals().gz).length
  const words = qnT(
    ['已连修 ' + n + ' 日', leap && fz > 0 && `闰日 ×${fz}`, `已集印 ${seals}/60 ›`],
    [`${n} day${n === 1 ? '' : 's'} in a row`, leap && fz > 0 && `Leap Day ×${fz}`, `${seals}/60 seals ›`],
  )
  const week = Array.from({ length: 7 }, (_, i) => html`<i${i <= (n - 1) % 7 && html` class="on"`}></i>`)
  return html`${leap && html`<span class="dc-week" aria-hidden="true">${week}</span>`}<button class="dc-streak" data-tap="openSeals"><span class="num">${words.filter(Boolean).join(' · ')}</span></button>`
}

/** A greeting for the hour of the day. */
function dailyGreet(hour = new Date().getHours()): string {
  if (hour < 5 || hour > 22) return qnT('夜深了，看完这签，早点休息', 'It is late, read this and rest early')
  if (hour < 11) return qnT('早上好', 'Good morning')
  if (hour < 14) return qnT('中午好，歇一口气，再出发', 'Good noon, take a breath')
  if (hour < 18) return qnT('下午好，日子正当中', 'Good afternoon')
  return qnT('晚上好，今天辛苦了', 'Good evening, well done today')
}

/** Sets the day's seal on the moon, and closes the card. */
function dailyTake(button: HTMLElement): void {
  const card = button.closest('.celeb-card')
  if (!card || card.classList.contains('took')) return
  if (still()) {
    celebClose()
    return
  }
  card.classList.add('took')
  card.scrollTop = 0
  card
    .querySelector('.dc-day')
    ?.insertAdjacentHTML(
      'beforeend',
      String(html`<i class="stamp dc-took" lang="zh-Hans" aria-hidden="true">${button.dataset.gz}</i>`),
    )
  // unless a birthday has taken its place
  setTimeout(() => card.isConnected && celebClose(), 520)
}

actions('tap', { dailyTake })
// its picture greets whoever was signed in
window.addEventListener('qw:auth', () => {
  shownSign = null
})
