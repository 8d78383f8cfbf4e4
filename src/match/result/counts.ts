/** How many relations of each kind there are, and the sheet that lists them. */
import { actions } from '../../base/actions.ts'
import { html, type Markup } from '../../base/html.ts'
import { coloured } from '../../chart/pillar_markup.ts'
import type { HePanPair, HePanRelation } from '../../engine/match/types.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { closeSheet, openSheet } from '../../people/sheet.ts'
import { hpPosTxt, named } from '../../people/words.ts'
import { hpRepOff } from '../report_switch.ts'
import { scrollToPart } from '../scrolling.ts'
import { HP, type Matched } from '../state.ts'
import { catChip, hpLabel, toneOf } from '../words.ts'

/**
 * Taken from catChip, so the table below can only name categories that a chip accepts.
 */
type Category = Parameters<typeof catChip>[0]

/**
 * After the two names come the categories that are counted together, and the first of them also
 * sets the colour of the button. The order of the keys is the order of the buttons. A category
 * that is in no row is neither counted nor listed.
 */
const HP_CNT: Readonly<Record<string, readonly [zh: string, en: string, ...cats: Category[]]>> = {
  he: ['合', 'Combos', 'ganhe', 'liuhe', 'banhe', 'sanhe', 'sanhui'],
  chong: ['冲', 'Clashes', 'chong', 'ganchong'],
  xing: ['刑', 'Punish.', 'xing', 'zixing', 'xing3'],
  hai: ['害', 'Harms', 'hai'],
  po: ['破', 'Breaks', 'po'],
  anhe: ['暗合', 'Hidden', 'anhe'],
}

interface Item {
  /** Between whom. */
  group: Markup
  cat: Category
  label: Markup
  where: Markup
}

/**
 * Opening and closing must use the same id, or the link to the table would leave this sheet open.
 */
const SHEET = 'hp-pop'

/**
 * The key must be one of HP_CNT, which hpCntOpen checks first. Pairs come before what all three
 * share, and the sheet keeps that order.
 */
function hpCntItems(match: Matched, key: string): Item[] {
  const [, , ...cats] = HP_CNT[key]!
  const person = (k: string) => match.people.find(other => other.key === k)!
  const ofPair = ({ a, b, combos, gan, zhi }: HePanPair) => {
    const group = html`${named(person(a))} · ${named(person(b))}`
    return [...combos, ...gan, ...zhi]
      .filter(({ cat }) => cats.includes(cat))
      .map(rel => ({ group, cat: rel.cat, label: hpLabel(rel), where: whereOf(rel) }))
  }
  const all = html`${qnT('三人合看', 'All three')}`
  const ofThree = match.trio ? [...match.trio.combos, ...match.trio.xing] : []
  return [
    ...match.pairs.flatMap(ofPair),
    ...ofThree
      .filter(({ cat }) => cats.includes(cat))
      .map(rel => ({
        group: all,
        cat: rel.cat,
        label: hpLabel(rel),
        where: html`${rel.by.map(({ k, zh }, i) => html`${i > 0 && ' '}${k}${coloured(zh)}`)}`,
      })),
  ]
}

/** A日支 · B年支, or who brings which branches. */
function whereOf(rel: HePanRelation): Markup {
  // Only relations with ps have pairs of positions. The others are told by the branches that each
  // side brings.
  if (!('ps' in rel)) return html`${rel.a.k} ${coloured(rel.a.zs.join(''))} + ${rel.b.k} ${coloured(rel.b.zs.join(''))}`
  const kind = qnEn() ? '' : rel.cat.startsWith('gan') ? '干' : '支'
  // In each pair the first index is a pillar of a, the second one of b. A branch relation with ps
  // [[2, 0]] reads A日支 · B年支, and several places are listed one after the other.
  const places = rel.ps.map(([i, j]) => `${rel.a.k}${hpPosTxt(i)}${kind} · ${rel.b.k}${hpPosTxt(j)}${kind}`)
  return html`${places.join(qnT('；', '; '))}`
}

/**
 * Reads the same lists with the same filter as hpCntItems, so that the number on a button equals
 * the rows in its sheet; change both together. A relation that occurs at several positions counts
 * once.
 */
function howMany({ pairs, trio }: Matched, key: string): number {
  const [, , ...cats] = HP_CNT[key]!
  const all = pairs.flatMap(({ combos, gan, zhi }) => [...combos, ...gan, ...zhi])
  return [...all, ...(trio ? [...trio.combos, ...trio.xing] : [])].filter(({ cat }) => cats.includes(cat)).length
}

export function hpCountsHtml(match: Matched): Markup {
  const buttons = Object.keys(HP_CNT).map(key => {
    const [zh, en, cat] = HP_CNT[key]!
    const count = howMany(match, key)
    // A zero stays visible, but its button is disabled and has no arrow.
    return html`<button class="${toneOf(cat!)}" data-tap="hpCntOpen" data-key="${key}"${!count && html` disabled`}><b class="num">${count}</b> <span>${qnT(zh, en)}${count > 0 && html`<i aria-hidden="true">›</i>`}</span></button>`
  })
  return html`<div class="hp-cnt" data-walk="1">${buttons}</div>`
}

function hpCntOpen(key: string): void {
  const items = HP.res && key in HP_CNT ? hpCntItems(HP.res, key) : []
  if (!items.length) return
  const [zh, en] = HP_CNT[key]!
  // Items belong together when the text of their heading is equal. A Set keeps the order of first
  // appearance, so the groups stay in the order of the items. The string only serves to compare;
  // the heading shown is the Markup of the first item.
  const groups = Array.from(new Set(items.map(({ group }) => String(group))))
  const list = groups.map(name => {
    const among = items.filter(({ group }) => String(group) === name)
    return html`<h3>${among[0]!.group}</h3><ul class="hp-its wx">${among.map(
      ({ cat, label, where }) => html`<li>${catChip(cat)}<span><b>${label}</b><small>${where}</small></span></li>`,
    )}</ul>`
  })
  const table = qnT('看完整关系表', 'See the full table')
  // Without the report its button goes too, and the link to the table takes the full width.
  const foot = hpRepOff()
    ? html`<div class="sh-go"><button class="btn wide" data-tap="hpGoCross">${table}</button></div>`
    : html`<div class="sh-go two"><button class="btn" data-tap="hpGoCross">${table}</button><button class="btn primary" data-tap="hpReport">${qnT('看逐条解读', 'Read the full report')}</button></div>`
  openSheet(SHEET, `${qnT(zh, en)} · ${items.length}`, html`<div class="sh-in">${list}</div>${foot}`)
}

function hpGoCross(): void {
  closeSheet(SHEET)
  scrollToPart('hp-cross')
}

// The names must match the data-tap values in the markup above. A button without a key yields an
// empty string, which is no row of HP_CNT, so nothing opens.
actions('tap', { hpCntOpen: el => hpCntOpen(el.dataset.key ?? ''), hpGoCross })
