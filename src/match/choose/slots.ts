/** The screen on which two or three people are chosen. Whoever is chosen sits down on the wheel. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { isBranch } from '../../calendar/ganzhi.ts'
import { columnsHtml } from '../../chart/pillar_markup.ts'
import { qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import { asSavedNow, type PersonSnapshot } from '../../people/snapshot.ts'
import { type Sitting, wheel } from '../../people/wheel.ts'
import { badge, hpGs, hpPosTxt } from '../../people/words.ts'
import { icon } from '../../shell/icons.ts'
import { HP, HP_KEYS, hpFilled } from '../state.ts'

/** The branches that a person's pillars show; an unknown hour has none. */
function sitting({ gz }: PersonSnapshot, i: number): Sitting {
  return { key: HP_KEYS[i]!, z: gz.map(pillar => pillar.charAt(1)).filter(isBranch) }
}

/** Draws the screen, with what has become of the people's saved charts meanwhile. */
export function hpSlotsRender(): void {
  HP.slots = HP.slots.map(person => person && asSavedNow(person))
  const [a, b, c] = HP.slots
  const places = HP.slots.map((person, i) => (i < 2 || c || (a && b) ? place(person, i) : null))
  const seated = HP.slots.flatMap((person, i) => (person ? [sitting(person, i)] : []))
  setHtml(
    byId('hp-choose'),
    html`<p class="hp-lead">${qnT('选 2–3 位，看彼此之间的合、会、刑、冲', 'Choose two or three people to see where their charts combine, clash and rub')}</p>
<ul id="hp-slots">${places}</ul>
<div class="hp-fig">${wheel(seated, [], '', { pos: hpPosTxt })}</div>
<button class="btn primary wide" id="hp-go" data-tap="hpStart"${hpFilled().length < 2 && html` disabled`}>${qnT('开始合盘', 'Compare')}</button>
<p class="note foot">${qnT('平台所有产品拒绝向未成年人提供服务，仅供娱乐和参考', 'For entertainment and reference only. Our products are not offered to minors.')}</p>`,
  )
}

function place(person: PersonSnapshot | null, i: number): Markup {
  const key = HP_KEYS[i]!
  if (person) {
    const { name, gender, gz } = person
    return html`<li class="on">${badge(key)}<button class="hp-in" data-tap="hpPick" data-i="${i}"><span class="n">${qnRaw(name)}</span>${hpGs(gender)}<span class="gz wx mid">${columnsHtml(gz, html`<i class="none">—</i>`)}</span></button><button class="tap" data-tap="hpClear" data-i="${i}" aria-label="${qnT('移除', 'Remove')} ${key}">${icon('x')}</button></li>`
  }
  const ask = i < 2 ? qnT('选一位', 'Choose a person') : qnT('加第三人（可选）', 'Add a third person (optional)')
  return html`<li class="${i === 2 && 'third'}">${badge(key)}<button class="hp-in" data-tap="hpPick" data-i="${i}">${icon('plus')}<span>${ask}</span></button></li>`
}

/** Empties a place; the third person moves up into it. */
export function hpClear(i: number): void {
  HP.slots[i] = null
  if (i < 2) [HP.slots[i], HP.slots[2]] = [HP.slots[2] ?? null, null]
  hpSlotsRender()
}

actions('tap', {
  hpClear(el) {
    const i = Number(el.dataset.i)
    hpClear(i)
    // the button is gone: the place that it has emptied takes its focus
    byId('hp-slots')?.querySelectorAll<HTMLElement>('.hp-in')[i]?.focus({ preventScroll: true })
  },
})
