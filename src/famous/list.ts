/** The list of famous people on the records screen. */
import './famous.css'
import { actions } from '../base/actions.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { two } from '../base/text.ts'
import { ymd } from '../calendar/date_text.ts'
import { columnsHtml } from '../chart/pillar_markup.ts'
import { inScript, qnEn, qnT } from '../i18n/lang.ts'
import { loadPinyin, PYMAP, pyIni, pyOf } from '../i18n/pinyin.ts'
import { qnRaw } from '../i18n/raw.ts'
import { drawList } from '../records/long_list.ts'
import { recCalls } from '../records/ports.ts'
import type { Pillar } from '../records/search.ts'
import { recPillar, recQuery } from '../records/search_field.ts'
import { CAT_EN, everybody, famousGz, famousTstOn, type Listed, nameOf } from './library.ts'
import type { FamousEntry } from './people.ts'
import { asTyped } from './typed.ts'
import { famousTstSwHtml } from './view.ts'

/**
 * `cat` is compared with `person.cat` as it stands, so it must be spelled exactly as in the data.
 * The order of the rows is also the order of the sections. 其他 has no chip: such people show only
 * under 全部.
 */
const FM_CATS: readonly [label: string, cat: string, english: string][] = [
  ['全部', '', 'All'],
  ['中国政商', '中国近现代政商', 'China P&B'],
  ['国际政治', '国际政治领袖', 'World Politics'],
  ['科学发明', '科学家发明家', 'Science'],
  ['商业科技', '商业科技', 'Business'],
  ['文艺思想', '文艺思想', 'Arts'],
  ['影视体育', '影视音乐体育', 'Film/Sport'],
]
const ORDER = FM_CATS.slice(1).map(([, cat]) => cat)

/** The chosen category; empty for all. */
let recFamCat = ''

/** Whoever comes back to the library finds everybody. */
export function allCats(): void {
  // Only the choice is reset here; drawing is left to the caller.
  recFamCat = ''
}

/** Draws the list into the records screen, for its present search. */
export function renderFamousList(box: HTMLElement): void {
  // The list is drawn at once without waiting for the pinyin table, and drawn anew when that
  // arrives. If loading fails, this list stays, and the next draw tries again because `PYMAP` is
  // still empty.
  if (!PYMAP.size)
    loadPinyin().then(
      () => recCalls.listAnew(),
      () => {},
    )
  // `everybody` returns a fresh array, so sorting in place leaves `FAMOUS` alone; its order must
  // hold, since ids such as `fm12` are positions in it.
  const people = everybody().sort((a, b) => rank(a) - rank(b) || a.person.y - b.person.y)
  const finds = finder(recQuery, recPillar)
  // The category is tested first, so that a search for pillars casts charts only for people of the
  // chosen category.
  const found = people.filter(({ person }) => (!recFamCat || person.cat === recFamCat) && finds(person))
  const rows = html`<div id="fm-rows"></div>`
  setHtml(
    box,
    html`${famousTstSwHtml()}${catBar()}${headHtml(people.length, found.length)}${found.length ? rows : none()}`,
  )
  // `#fm-rows` is in the page only when somebody was found, so `drawList` must not be reached
  // without it.
  if (!found.length) return
  // The people are already sorted, so taking each category where it first appears keeps the
  // sections in rank order.
  const cats = found.map(({ person }) => person.cat).filter((cat, i, all) => all.indexOf(cat) === i)
  drawList(
    box.querySelector<HTMLElement>('#fm-rows')!,
    cats.map(cat => ({
      key: cat,
      head: html`<h2 class="grp">${(qnEn() && CAT_EN[cat]) || qnRaw(inScript(cat))}</h2>`,
      items: found.filter(({ person }) => person.cat === cat),
    })),
    { id: ({ id }) => id, draw: rowHtml, height: () => 99 },
  )
}

/**
 * `indexOf` gives -1 for a category outside `ORDER`; plus one that is 0, which falls through to 7,
 * after the six known ones.
 */
const rank = ({ person }: Listed) => ORDER.indexOf(person.cat) + 1 || ORDER.length + 1

function catBar(): Markup {
  const chips = FM_CATS.map(([label, cat, english]) => {
    const on = cat === recFamCat
    return html`<button class="chip${on && ' on'}" data-tap="recSetFamCat" data-cat="${cat}" aria-pressed="${String(on)}">${qnT(label, english)}</button>`
  })
  return html`<div class="scroll" id="fm-catbar" role="group" aria-label="${qnT('分类', 'Categories')}">${chips}</div>`
}

function headHtml(all: number, found: number): Markup {
  const some = (recQuery || recFamCat) && qnT(`　·　命中 ${found} 位`, `　·　${found} matched`)
  return html`<p class="note fm-head">${qnT(
    html`名人四柱八字 ${all} 位${some} · 点任一位即排盘（只读参考）。<b>出生日期经核验；时辰多不详（标·缺），仅供文化研习参考。</b>`,
    html`BaZi of ${all} notable figures${some} · tap any to cast (read-only). <b>Birth dates verified; birth hour often unknown (marked n/a), for cultural study only.</b>`,
  )}</p>`
}

function none(): Markup {
  const query = qnRaw(recQuery)
  return html`<div class="empty"><b>${qnT(html`没有匹配「${query}」的名人。`, html`No match for "${query}".`)}</b><p class="note">${qnT('支持中文 / 拼音全拼 / 首字母。', 'Try Chinese / pinyin / initials.')}</p></div>`
}

const CONF: Readonly<Record<string, readonly [zh: string, en: string]>> = {
  实: ['时辰·实', 'time·known'],
  传: ['时辰·传', 'time·rumored'],
  缺: ['时辰·缺', 'time·n/a'],
}

function rowHtml({ id, person }: Listed): Markup {
  const { hour, minute, timeConf, gender, brief, brief_en, place, place_en } = person
  const conf = CONF[timeConf]
  const sex = gender
    ? qnT(html`乾<small aria-hidden="true">男</small>`, html`M`)
    : qnT(html`坤<small aria-hidden="true">女</small>`, html`F`)
  // Hour 0 is a real hour, so the test is for a negative value, not for a falsy one.
  const time = hour >= 0 ? ` ${two(hour)}:${two(minute)}` : ''
  const lines = [(qnEn() && brief_en) || inScript(brief), (qnEn() && place_en) || inScript(place)]
  return html`<li class="rec-row"><button class="rec-in fm-row" data-tap="famousLoad" data-id="${id}"><span class="rec-who"><span class="nm nm-s"><b class="qw-raw">${nameOf(person)}</b><span class="sex">${sex}</span>${conf && html`<span class="mk">${qnT(...conf)}</span>`}</span><span class="note"><span class="num">${ymd(person)}${time}</span>${lines.map(line => line && html`<span class="fm-line">${qnRaw(line)}</span>`)}</span></span>${famousBaziHtml(person)}</button></li>`
}

/** Pillars that were worked out, by the way of casting. */
const cast = new WeakMap<FamousEntry, { tst: boolean; pillars: readonly string[] }>()

/**
 * Casting is kept for each person object together with the way of casting, so a changed setting
 * makes the entry stale and it is overwritten. A date that cannot be cast is kept as an empty
 * array and is not tried again.
 */
function pillarsOf(person: FamousEntry): readonly string[] {
  const known = cast.get(person)
  const tst = famousTstOn()
  if (known?.tst === tst) return known.pillars
  const pillars = famousGz(person) ?? []
  cast.set(person, { tst, pillars })
  return pillars
}

/** The four pillars; the hour is dim unless a record tells it. */
function famousBaziHtml(person: FamousEntry): Markup {
  const pillars = pillarsOf(person)
  if (!pillars.length) return html``
  // A rumoured hour (传) is dimmed like an unknown one, although its time is printed in the row.
  const sure = person.timeConf === '实' && person.hour >= 0
  return html`<span class="gz wx low${!sure && ' fm-unsure'}">${columnsHtml(pillars, html`—`)}</span>`
}

/**
 * Prepares the query once and returns the test for one person. With a pillar chosen, only that
 * pillar is searched; otherwise the texts come first and the pillars are cast only when those do
 * not match.
 */
function finder(query: string, pillar: Pillar): (person: FamousEntry) => boolean {
  if (!query) return () => true
  const inPillars = (person: FamousEntry) => {
    // Without a stem or branch in the query no pillar can match, so nobody's chart is cast for it.
    if (!/[甲乙丙丁戊己庚辛壬癸子丑寅卯辰巳午未申酉戌亥]/.test(query)) return false
    const pillars = pillarsOf(person)
    // 日 is at index 2 and picks the day pillar. Without a choice the pillars are joined, so 己卯 丁卯,
    // its space removed, matches 己卯丁卯, and a query may also run across two neighbouring pillars.
    return (pillar ? (pillars['年月日时'.indexOf(pillar)] ?? '') : pillars.join('')).includes(query.replace(/\s/g, ''))
  }
  if (pillar) return inPillars
  const wanted = asTyped(query)
  return person => {
    const { name, brief, place, cat, name_en = '', brief_en = '', place_en = '' } = person
    const chinese = [name, brief, place, cat].join('|')
    const texts = [chinese, inScript(chinese), pyOf(name), pyIni(name), name_en, brief_en, place_en]
    // Query and texts go through the same `asTyped`; changing only one side would break the match.
    return asTyped(texts.join('|')).includes(wanted) || inPillars(person)
  }
}

actions('tap', {
  recSetFamCat({ dataset }) {
    recFamCat = dataset.cat ?? ''
    recCalls.listAnew()
  },
})
