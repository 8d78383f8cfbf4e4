/** The messages as they stand on the page. An answer that grows is drawn where it has changed, and nowhere else. */
import { byId } from '../base/dom.ts'
import { html, type Markup, raw, setHtml } from '../base/html.ts'
import { asRecord, asText } from '../base/storage.ts'
import { cut } from '../base/text.ts'
import { APP_LANG, qnT, qwL3 } from '../i18n/lang.ts'
import { s2t } from '../i18n/s2t.ts'
import { aiList, qwAiName } from './availability.ts'
import { asYet, qwAiMd } from './markdown.ts'
import { qwAiMsg } from './messages.ts'
import { QW_AI, type ShownMessage } from './state.ts'

/** The answer is being written: text may still follow. */
const writing = ({ pending, typed }: ShownMessage) => !!pending || typed !== undefined

/**
 * While an answer is being typed out, typed says how far to show it: with 12, cut gets 12 as its
 * limit however much text has arrived. Zero is a valid value, hence the comparison with undefined.
 * A withdrawn answer shows no text at all; statusHtml says why.
 */
function shownText(msg: ShownMessage): string {
  const { text, typed, state } = msg
  if (state === 'retract') return ''
  const said = typed === undefined ? text : cut(text, typed)
  // one that broke off has marks that were only begun, too
  return writing(msg) || state === 'error' || state === 'cancelled' ? asYet(said) : said
}

/** What stands below the text of an answer: how it goes, or has ended. */
function statusHtml(msg: ShownMessage): Markup | false {
  const { state, pending, text, err = '', errD } = msg
  const line = (words: string, kind = '') => html`<p class="ai-st ${kind}" role="status">${words}</p>`
  // Comes before the waiting line, so an answer withdrawn while still pending shows the refusal
  // and not that it is thinking.
  if (state === 'retract') return line(qwAiMsg('content_risk'), 'bad')
  // The waiting line goes as soon as the first text is there, even if the answer is still pending.
  if (pending && !text) {
    return line(QW_AI.slow ? qnT('有点慢，再等等…', 'Taking a moment, hang on…') : qnT('思考中…', 'Thinking…'), 'wait')
  }
  if (state === 'error') return line(qwAiMsg(err, errD), 'bad')
  return state === 'cancelled' && line(qnT('已停止', 'Stopped'))
}

/**
 * The index goes into data-i of each button, so it must be the message's place in QW_AI.msgs.
 * Samples get a tag instead of buttons, the greeting gets nothing, and an answer being written has
 * no buttons until it is complete.
 */
function actionsHtml(msg: ShownMessage, i: number): Markup | false {
  const { demo, greet, text, rid, state, retry } = msg
  if (demo) return !greet && html`<div class="ai-act"><span>${qnT('示例', 'Sample')}</span></div>`
  if (writing(msg)) return false
  const failed = state === 'error'
  const button = (tap: string, label: string, main = false) =>
    html`<button class="${main && 'main'}" data-tap="${tap}" data-i="${i}">${label}</button>`
  // Copy needs a text, and Report a rid as well. Retry is offered after any answer that did not
  // fail, but after a failed one only if retry is set, and then as the main button. A failure
  // without text thus shows Retry alone.
  return html`<div class="ai-act"><span>${labelOf(msg)}</span>${text && button('qwAiCopy', qnT('复制', 'Copy'))}${
    rid && text && button('qwAiReport', qnT('举报', 'Report'))
  }${(!failed || retry) && button('qwAiRetry', qnT('重试', 'Retry'), failed)}</div>`
}

/** Says that a program has written it. */
export function labelOf({ label }: ShownMessage): string {
  return label || qwL3('内容由 AI 生成', 'AI-generated')
}

/**
 * Made into a string so that repaint can compare it with what it drew last; the first drawing uses
 * it too, which keeps both alike.
 */
const below = (msg: ShownMessage, i: number) => String(html`${statusHtml(msg)}${actionsHtml(msg, i)}`)

/** What of an answer is on the page already. */
const drawn = new WeakMap<Element, { blocks: string[]; below: string }>()

/**
 * A question is put in as it was typed, without qwAiMd. In an answer, the text box must stay the
 * first child, for repaint takes everything after it to be status and buttons.
 */
function qwAiBubble(msg: ShownMessage, i: number): Markup {
  const { role, demo, text } = msg
  if (role === 'user') return html`<div class="ai-q qw-raw${demo && ' demo'}">${text}</div>`
  return html`<div class="ai-a${writing(msg) && ' typing'}" data-i="${i}"><div class="ai-md qw-raw">${raw(qwAiMd(shownText(msg)).join(''))}</div>${raw(below(msg, i))}</div>`
}

/** Brings the drawn answer up to date; false when it is not on the page. */
export function repaint(msg: ShownMessage): boolean {
  // Searches by identity, so a copy of a message, or one whose conversation has left the screen,
  // is not found.
  const i = QW_AI.msgs.indexOf(msg)
  // The buttons inside carry the same data-i, but the bubble precedes them in the document and is
  // therefore the one found.
  const bubble = i < 0 ? null : document.querySelector(`#ai-list [data-i="${i}"]`)
  const box = bubble?.firstElementChild
  if (!bubble || !box) return false
  // qwAiRender records nothing here, so the first repaint of a new bubble finds no entry and draws
  // all its blocks again.
  const before = drawn.get(bubble)
  const blocks = qwAiMd(shownText(msg))
  let same = 0
  // Counts the blocks that are unchanged from the start. If A, B, C become A, B, C2, D, same is 2:
  // C is removed, and C2 and D are appended. This needs each block to be exactly one element, as
  // children are counted against blocks.
  while (before && same < blocks.length && before.blocks[same] === blocks[same]) same++
  while (box.children.length > same) box.lastElementChild!.remove()
  if (same < blocks.length) box.insertAdjacentHTML('beforeend', blocks.slice(same).join(''))
  const after = below(msg, i)
  // Left alone while it is unchanged, so a button there keeps its focus while the text is redrawn.
  if (before?.below !== after) {
    while (bubble.lastElementChild !== box) bubble.lastElementChild!.remove()
    box.insertAdjacentHTML('afterend', after)
  }
  bubble.classList.toggle('typing', writing(msg))
  byId('ai-list')?.setAttribute('aria-busy', String(writing(msg)))
  drawn.set(bubble, { blocks, below: after })
  return true
}

/** Draws the conversation; before there is one, a greeting or a sample. */
export function qwAiRender(): void {
  const { msgs, dock } = QW_AI
  // The greeting appears only where the user can chat; with any other dock an empty conversation
  // shows the samples.
  const greets = !msgs.length && dock === 'chat'
  const shown = msgs.length ? msgs : greets ? [greeting()] : qwAiDemo()
  byId('screen-ai')?.classList.toggle('new', greets)
  const sample = !msgs.length && !greets
  const list = byId('ai-list')
  setHtml(
    list,
    html`${sample && html`<span class="tag ai-demo">${qnT('示例对话', 'Sample conversation')}</span>`}${shown.map(qwAiBubble)}`,
  )
  list?.setAttribute('aria-busy', String(msgs.some(writing)))
}

/**
 * The demo mark keeps such messages from being stored or sent along, should they ever get among
 * the real ones.
 */
const sampleMessage = (role: ShownMessage['role'], text: string): ShownMessage => ({
  role,
  text,
  rid: '',
  sig: '',
  state: role === 'user' ? '' : 'answered',
  demo: true,
})

function greeting(): ShownMessage {
  const name = qwAiName()
  const words = qwL3(
    `你好，我是${name}。可以问我五行、八字，或者这张盘的问题。`,
    `Hi, I'm ${name}. Ask me about the Five Elements, BaZi, or this chart.`,
  )
  return { ...sampleMessage('assistant', words), greet: true }
}

/** A text that the service gives in several languages. */
export function inLanguage(texts: unknown): string {
  // The text under t stands in for a missing zh. English falls back to the Chinese text, and
  // traditional Chinese to a conversion of it.
  const { zh, tw, en, t } = asRecord(texts)
  const simplified = asText(zh) || asText(t)
  if (APP_LANG === 'en') return (asText(en) || simplified).trim()
  return (APP_LANG === 'tw' ? asText(tw) || s2t(simplified) : simplified).trim()
}

const SAMPLES = 3

function qwAiDemo(): ShownMessage[] {
  // Cut to three before the unusable ones are dropped: if the first three lack an answer, a good
  // fourth is not reached and the built-in pair is shown.
  const given = aiList('samples').slice(0, SAMPLES).map(asRecord)
  const pairs = given.map(({ q, a }) => [cut(inLanguage(q), 200), cut(inLanguage(a), 1200)] as const)
  const usable = pairs.filter(([q, a]) => q && a)
  const shown = usable.length ? usable : [[qwL3(ASK, ASK_EN), qwL3(SAY, SAY_EN)] as const]
  return shown.flatMap(([q, a]) => [sampleMessage('user', q), sampleMessage('assistant', a)])
}

const ASK = '我的日主是戊土，性格上有什么特点？'
const ASK_EN = 'My day master is Wu Earth. What does that say about me?'
const SAY = `戊土像一座山：稳重、守信、能扛事。
- 长处：踏实、有耐心，适合需要长期投入的事
- 留意：有时太固执，不妨多听听身边人的想法`
const SAY_EN = `Wu Earth is like a mountain: steady, trustworthy, dependable.
- Strengths: patient and grounded, good at long-term work
- Watch out: you can be stubborn, so listen to others more`
