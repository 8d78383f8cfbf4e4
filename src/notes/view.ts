/** What the user thinks of the chart (我见). */
import { actions } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { QN_WX, WX_VAR, type Wx } from '../engine/elements.ts'
import { qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { icon } from '../shell/icons.ts'
import { qnClip } from './brief.ts'
import { qnCnt, textCount } from './controls.ts'
import { qnDateParts, qnEvSort, qnGzYear } from './events.ts'
import type { NoteFieldItem, NotePrefs } from './fields.ts'
import { QN_LIM } from './limits.ts'
import { allHidden } from './person.ts'
import { pillarsHtml } from './pillars.ts'
import { noteView } from './ports.ts'
import { QN, qnTouch } from './saving.ts'
import { tagsHtml } from './tags.ts'
import { QN_JI_ORD, QN_STR, QN_STR_EN_S, QN_XI_ORD, qnL, qnLab, qnWxHtml, qnWxName } from './words.ts'

/**
 * Draws the user's reading as a card of rows and handles the taps and typing in them. A field's id
 * selects both its hint and its content, so the full draw and a later redraw of one row share
 * qnJianRow. The handlers write into QN.d.jian and call qnTouch; the taps then redraw their own
 * row, while typing leaves the text field in place. The row of confirmed events stores nothing and
 * is worked out from the events at each draw.
 */
export function qnJianSec(prefs: NotePrefs): Markup {
  const rows = prefs.jian.filter(field => !field.hidden)
  return html`<section class="nt-sec" id="qn-jian"><h2 class="cap"><span><b>${qnT('我见', 'My view')}</b><small>${qnT('你对这张盘的判断，只给自己看', 'Your own reading of this chart — just for you')}</small></span></h2>
<div class="card">${rows.length ? rows.map(row => html`<div class="nt-v" data-row="${row.id}">${qnJianRow(row)}</div>`) : allHidden()}</div></section>`
}

/**
 * Functions rather than finished strings, so that the language is asked for at each draw.
 */
const HINTS: Readonly<Record<string, () => string>> = {
  patterns: () => qnT('最多 3 个，也可自己写', 'up to 3, or write your own'),
  xiji: () => qnT('点一下进「喜」，再点进「忌」，再点移除', 'Tap: favour → avoid → clear'),
  proof: () => qnT('点事件旁的「应验」，这里自动汇总', 'Ticked events gather here'),
}

/**
 * The keys are the ids of the built-in `jian` fields. An id without an entry here gets a heading
 * and no content.
 */
const CONTENT: Readonly<Record<string, () => Markup>> = {
  strength: strengthHtml,
  patterns: () => tagsHtml('patterns'),
  xiji: elementsHtml,
  summary: summaryHtml,
  proof: proofHtml,
}

export function qnJianRow(field: NoteFieldItem): Markup {
  const hint = HINTS[field.id]?.()
  // The heading's id is what the strength buttons and the verdict's text field refer to in
  // aria-labelledby, so the two must change together.
  return html`<h3><span id="qn-l-${field.id}">${qnLab(field)}</span>${hint && html`<small>${hint}</small>`}</h3>${CONTENT[field.id]?.()}`
}

function strengthHtml(): Markup {
  const { strength } = QN.d!.jian
  // Levels are stored from 1 and the words are indexed from 0: a stored 2 turns on the second
  // button, Weak. A stored 0 turns on none.
  return html`<div class="seg" role="radiogroup" aria-labelledby="qn-l-strength">${QN_STR.map((word, i) => {
    const on = strength === i + 1
    return html`<button role="radio" class="${on && 'on'}" aria-checked="${String(on)}" aria-label="${qnL(word)}" data-tap="qnStrSet" data-i="${i + 1}">${qnT(word, QN_STR_EN_S[i]!)}</button>`
  })}</div>`
}

function elementsHtml(): Markup {
  const { xi, ji } = QN.d!.jian
  const button = (wx: Wx) => {
    const [good, bad] = [xi.indexOf(wx), ji.indexOf(wx)]
    // An index of -1 finds no word and falls through to the next list. The second element in xi
    // reads 2nd, the first in ji reads Worst, and one in neither list gets an empty place.
    const place = qnL(QN_XI_ORD[good] ?? QN_JI_ORD[bad] ?? '')
    const name = qnWxName(wx)
    const said =
      good >= 0
        ? qnT(`${name}：喜用${place}`, `${name}: favourable, ${place}`)
        : bad >= 0
          ? qnT(`${name}：忌，${place}`, `${name}: unfavourable, ${place}`)
          : qnT(`${name}：未选`, `${name}: not set`)
    return html`<button class="${good >= 0 ? 'yes' : bad >= 0 && 'no'}" style="color:${WX_VAR[wx]}" aria-label="${said}" data-tap="qnWxTap" data-wx="${wx}">${name}<small>${place}</small></button>`
  }
  return html`<div class="nt-wx wx">${QN_WX.map(button)}</div>
<div class="nt-ord wx"><div>${qnT('喜用（按先后）', 'Favourable (in order)')}<p>${xi.length ? qnWxHtml(xi) : '—'}</p></div><div>${qnT('忌（按轻重）', 'Unfavourable (by weight)')}<p>${ji.length ? qnWxHtml(ji) : '—'}</p></div></div>`
}

function summaryHtml(): Markup {
  const { summary } = QN.d!.jian
  const example = qnT('比如：印旺身弱，喜木火扶身', 'e.g. Strong resource, weak self; favours Wood and Fire')
  // The line break right after the opening tag is dropped by the HTML parser. Without it, a
  // verdict that itself begins with an empty line would lose that line.
  return html`<textarea class="nt-lined" id="qn-sum" rows="3" data-k="jian.summary" data-input="qnSumIn" placeholder="${example}" aria-labelledby="qn-l-summary">
${summary}</textarea>${textCount(summary, QN_LIM.sum)}<p class="nt-said" id="qn-said">${qnRaw(summary)}</p>`
}

function proofHtml(): Markup {
  // Filtered after sorting, so the confirmed events keep the order of the timeline.
  const hits = qnEvSort(QN.d!.events).filter(({ hit }) => hit)
  if (!hits.length) return html`<p class="note">${qnT('还没有应验的事', 'Nothing confirmed yet')}</p>`
  return html`${hits.map(
    ({ id, date, text }) =>
      html`<button class="nt-proof num" data-tap="qnJumpEv" data-id="${id}">${icon('check')}${qnDateParts(date).y}${pillarsHtml(qnGzYear(date).gz)}<span>${qnRaw(qnClip(text, 12))}</span></button>`,
  )}`
}

actions('tap', {
  qnStrSet(el) {
    const { jian } = QN.d!
    const level = Number(el.dataset.i)
    // Tapping the chosen level clears it: 2 tapped again becomes 0, while tapping 4 moves the
    // choice there.
    jian.strength = jian.strength === level ? 0 : level
    qnTouch()
    noteView.redrawRow('strength')
  },
  /** First favourable, then unfavourable, then neither. */
  qnWxTap({ dataset: { wx = '' } }) {
    const { jian } = QN.d!
    const without = (list: readonly string[]) => list.filter(other => other !== wx)
    // The old lists are kept, since the tests below must see where the element was before it was
    // taken out of both. With wood and fire in xi, tapping wood leaves fire alone there and puts
    // wood last in ji. The next tap removes wood, and a third puts it back in xi, now behind fire.
    const { xi, ji } = jian
    jian.xi = without(xi)
    jian.ji = without(ji)
    if (xi.includes(wx)) jian.ji.push(wx)
    else if (!ji.includes(wx)) jian.xi.push(wx)
    qnTouch()
    noteView.redrawRow('xiji')
  },
})

actions('input', {
  qnSumIn(el) {
    const field = el as HTMLTextAreaElement
    QN.d!.jian.summary = field.value
    // Only the copy of the text and the count are updated. Redrawing the row would replace the
    // field while it is being typed in.
    setHtml(byId('qn-said'), html`${qnRaw(field.value)}`)
    qnCnt(field, QN_LIM.sum)
    qnTouch()
  },
})
