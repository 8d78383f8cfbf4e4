/** The luck pillars on a person's card, and the sheet that sets one of them against the other people. */
import { actions } from '../../base/actions.ts'
import { all } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { HIDDEN_STEMS, isBranch, yearPillar } from '../../calendar/ganzhi.ts'
import { coloured } from '../../chart/pillar_markup.ts'
import { shiShen } from '../../engine/elements.ts'
import { HP_SS_EN } from '../../engine/god_names.ts'
import { ganRel, zhiRel } from '../../engine/match/lookups.ts'
import { type LuckStep, luckIndexAt } from '../../engine/match/luck_steps.ts'
import type { HePanRelTag } from '../../engine/match/types.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { openSheet } from '../../people/sheet.ts'
import { hpCurDy, hpDy, type PersonSnapshot } from '../../people/snapshot.ts'
import { badge, chip, named, type Tone } from '../../people/words.ts'
import { hpRepOff } from '../report_switch.ts'
import { HP, HP_KEYS } from '../state.ts'
import { NONE } from '../words.ts'
import { hpTable } from './tables.ts'

const pillar = (gz: string) => html`<b class="c">${coloured(gz)}</b>`

/** A window of so many steps, which begins with the one before the present. */
export function hpDyHtml(person: PersonSnapshot, steps: number, key: string): Markup {
  const luck = hpDy(person)
  const now = hpCurDy(luck)
  // Starts one step before the present but stops early enough to fill the window. With 10 steps
  // and a window of 5, present index 3 gives 2 to 6, and index 7 gives 5 to 9. The outer bound of
  // 0 covers the first step and lists shorter than the window; without a present step the window
  // starts at the beginning.
  const from = now < 0 ? 0 : Math.max(0, Math.min(now - 1, luck.length - steps))
  const shown = luck.slice(from, from + steps)
  // The look at the first step further down relies on this return for an empty list.
  if (!shown.length) return html``
  const buttons = shown.map(({ g, a, y }, n) => {
    // The index in the whole list, not in the window, because hpDyOpen looks the step up in the
    // full list again.
    const i = from + n
    // The choice is kept in HP, so a card that is drawn anew still marks the step.
    const sel = HP.dySel?.k === key && HP.dySel.i === i
    return html`<button class="${i === now && 'now'}${sel && ' sel'}"${i === now && html` aria-current="true"`} data-tap="hpDyOpen" data-k="${key}" data-i="${i}"><small>${a}</small><b>${coloured(g)}</b><small>${y}</small></button>`
  })
  const unborn = luck[0]!.a === null && qnT('（无出生时间）', ' (no birth time)')
  return html`<div class="hp-dy wx"><p>${qnT('大运 · 点一步看流年', 'Luck · tap a step')}${unborn}</p><div class="dys" data-walk="1" style="--n:${steps}">${buttons}</div></div>`
}

/**
 * Kinds without an entry, such as same, bi, sheng and ke, are dropped by hpRelShort. The note at
 * the foot of the sheet names what is listed, so it has to change along with this table.
 */
const SHORT: Readonly<Partial<Record<HePanRelTag['t'], readonly [zh: string, en: string, tone: Tone]>>> = {
  he: ['合', 'combine', 'he'],
  chong: ['冲', 'clash', 'cl'],
  liuhe: ['合', 'harmony', 'he'],
  banhe: ['半合', 'half', 'he'],
  xing: ['刑', 'punish', 'cl'],
  zixing: ['自刑', 'self-punish', 'cl'],
  hai: ['害', 'harm', 'cl'],
  po: ['破', 'break', 'cl'],
  anhe: ['暗合', 'hidden', 'he'],
}

/** What combines and clashes between two pillars, in short: 甲己合, 子午冲. */
function hpRelShort(one: string, other: string): Markup[] {
  // Stem and branch of the first pillar, then of the second. For 甲子 and 己丑 the stems give 甲己合 and
  // the branches 子丑合, in that order.
  const [s, b, t, c] = [one.charAt(0), one.charAt(1), other.charAt(0), other.charAt(1)]
  const chips = (chars: string, tags: readonly HePanRelTag[]) =>
    tags.flatMap(({ t: kind }) => {
      const words = SHORT[kind]
      return words ? [chip(words[2], chars + qnT(words[0], ` ${words[1]}`))] : []
    })
  return [...chips(s + t, ganRel(s, t)), ...chips(b + c, zhiRel(b, c))]
}

const orNone = (chips: readonly Markup[]) => (chips.length ? html`${chips}` : NONE)

/** The luck pillars that somebody stands in during the ten years from `first` on. */
function during(luck: readonly LuckStep[], first: number): LuckStep[] {
  // Ten years can touch two steps. From 2000 on, with steps that begin in 1996 and 2006, the years
  // up to 2005 fall in the first and the rest in the second. Negative indexes, for years outside
  // the luck, are left out, and the Set reduces the remaining years to one entry per step.
  const years = Array.from({ length: 10 }, (_, i) => luckIndexAt(luck, first + i))
  return Array.from(new Set(years.filter(i => i >= 0))).map(i => luck[i]!)
}

const god = (day: string, stem: string) => {
  const name = shiShen(day, stem)
  return name && qnT(name, HP_SS_EN[name])
}

function hpDyOpen(key: string, i: number, button: HTMLElement): void {
  const { res } = HP
  // One index serves HP_KEYS, people and snaps, so the three must stay in the same order. An
  // unknown key gives -1 and finds nobody.
  const at = HP_KEYS.indexOf(key)
  const person = res?.people[at]
  const step = person && hpDy(res.snaps[at]!)[i]
  if (!res || !person || !step) return
  HP.dySel = { k: key, i }
  // The marks are moved by hand, since the cards are not drawn again here. The selector covers the
  // cards of all people, so one step at a time is selected.
  for (const other of all('#hp-res .dys .sel')) other.classList.remove('sel')
  button.classList.add('sel')

  const { g, a, y } = step
  const [stem, branch] = [g.charAt(0), g.charAt(1)]
  // A branch has no ten god of its own; it is read through its first hidden stem, for example 癸
  // for 子.
  const main = isBranch(branch) ? HIDDEN_STEMS[branch][0]! : ''
  const age = a !== null && qnT(`${a}–${a + 9}岁 · `, `age ${a}–${a + 9} · `)
  // A step covers ten years, both ends included: age 8 in 1998 gives 8–17 and 1998–2007. Without a
  // year only the number of the step is left, counted from 1.
  const span = y === null ? qnT(`第 ${i + 1} 步`, `step ${i + 1}`) : html`${age}${y}–${y + 9}`
  const only = qnT(
    '只列合、冲、刑、害、破、暗合',
    'Only combinations, clashes, punishments, harms, breaks and hidden combinations are listed',
  )
  // Continues the sentence in only, which is why that one ends without a full stop.
  const more = hpRepOff()
    ? qnT('。', '.')
    : qnT('；逐条解读见「合盘深度报告」。', '; see the full report for readings.')
  openSheet(
    'hp-dypop',
    html`${named(person)} · <span class="wx">${coloured(g)}</span>${qnT('运', ' luck')}<small>${span}</small>`,
    html`<div class="sh-in"><p class="hp-two wx"><span>${qnT('运干', 'Stem')} <b>${coloured(stem)}</b> ${god(person.dg, stem)}</span><span>${qnT('运支', 'Branch')} <b>${coloured(branch)}</b> ${
      qnEn() ? `(${main}) ` : `本气${main} · `
    }${god(person.dg, main)}</span></p>
<h3>${qnT('与各人', 'With the others')}</h3>${withOthers(key, step)}
${
  y === null
    ? html`<p class="note">${qnT('这位没有出生时间（四柱直输），没有年份，排不出流年。', 'No birth time for this person, so no years or yearly pillars.')}</p>`
    : html`<h3>${qnT('流年（以立春换年）', 'Years (each begins in early February)')}</h3>${years(y)}`
}<p class="note">${only}${more}</p></div>`,
  )
}

function withOthers(key: string, { g, y }: LuckStep): Markup {
  // Relies on hpDyOpen having returned already when there is no result.
  const { people, snaps } = HP.res!
  const rows = people.flatMap((other, i) => {
    if (other.key === key) return []
    const day = other.gz[2]!
    const cells = [named(other), html`${pillar(day)}<br>${orNone(hpRelShort(g, day))}`]
    // Without years nothing can be matched in time, so the row ends after two cells. The headings
    // below make the same distinction; rows and headings must keep equal lengths.
    if (y === null) return [cells]
    const luck = hpDy(snaps[i]!)
    const same = during(luck, y)
    // The loose comparison catches both a first step without a year and an empty list.
    if (luck[0]?.y == null) return [[...cells, chip('nu', qnT('无年份', 'no dates')), NONE]]
    // If the tapped step ends before the other person's first one begins, their luck has not
    // started: 1990–1999 against a start in 2003. Otherwise the cell just shows NONE.
    if (!same.length) return [[...cells, y + 9 < luck[0].y ? chip('nu', qnT('未起运', 'not started')) : NONE, NONE]]
    // Both cells go through the same steps with the same line breaks, so each line of relations
    // belongs to the step on that line in the cell before.
    return [
      [
        ...cells,
        html`${same.map((step, n) => html`${n > 0 && html`<br>`}${pillar(step.g)}<small>${qnT(`${step.y} 起`, `from ${step.y}`)}</small>`)}`,
        html`${same.map((step, n) => html`${n > 0 && html`<br>`}${orNone(hpRelShort(g, step.g))}`)}`,
      ],
    ]
  })
  const heads = ['', qnT('日柱', 'Day pillar')]
  if (y !== null) heads.push(qnT('同期的运', 'Their luck'), qnT('两运之间', 'Between'))
  return hpTable(heads, rows, 't-with')
}

function years(first: number): Markup {
  const { people } = HP.res!
  const rows = Array.from({ length: 10 }, (_, i) => {
    const year = first + i
    const gz = yearPillar(year)
    // Here the person whose step was tapped has a column too, unlike in the table of the others.
    return [String(year), pillar(gz), ...people.map(person => orNone(hpRelShort(gz, person.gz[2]!)))]
  })
  const heads = people.map(({ key }) => html`${badge(key)}${qnT('日柱', ' day')}`)
  // The last argument is the row of the present year: 6 for a step from 2020 when it is 2026. For
  // a past or future step it lies outside 0 to 9 and matches no row.
  return hpTable([qnT('年', 'Year'), qnT('流年', 'Pillar'), ...heads], rows, 't-yrs', new Date().getFullYear() - first)
}

// A missing index becomes NaN, which finds no step, so hpDyOpen returns before it changes
// anything.
actions('tap', { hpDyOpen: el => hpDyOpen(el.dataset.k ?? '', Number(el.dataset.i), el) })
