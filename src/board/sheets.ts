/** The sheet of the board: a pillar, what a year is for somebody, and the menus. */
import { seeRecord } from '../archive/store.ts'
import { actions } from '../base/actions.ts'
import { html, type Markup } from '../base/html.ts'
import { isPillar } from '../chart/pillar_markup.ts'
import { chartCalls } from '../chart/ports.ts'
import { ppShenSha, ppSsName } from '../chart/stars_card.ts'
import { ppShenShaHu } from '../chart/unknown_hour.ts'
import { gzPillarCol } from '../engine/birth_chart.ts'
import { gzSouthMonth } from '../engine/cycle.ts'
import { diShi, shiShen, wxColor } from '../engine/elements.ts'
import { meetings, type YearFacts, yearFacts } from '../engine/match/year_facts.ts'
import { ppLiuNianObj } from '../engine/pillar_wrappers.ts'
import { qnT } from '../i18n/lang.ts'
import { closeSheet, openSheet } from '../people/sheet.ts'
import { named } from '../people/words.ts'
import { type IconName, icon } from '../shell/icons.ts'
import { pillarHtml } from './band.ts'
import { ownWheel } from './figure.ts'
import { dbSsZ } from './page2.ts'
import { dbAddShown, dbClear, dbEditOn, dbOffToast, dbPick, dbRemove } from './people.ts'
import { type BoardPerson, lifeOf } from './person.ts'
import { dbSettle, dbSig, savedBoards } from './saving.ts'
import { DB, DB_KEYS, DB_MAX } from './state.ts'
import { agesOf, dbSsTx, type Line, metLine, noLuck, wholeLine } from './words.ts'

/**
 * Turns a tap on the board into a sheet: details of a pillar, the relations of a year, a single
 * year of somebody's life, or a menu. The actions at the end read the place and the year from the
 * tapped element, the functions look the person up in DB by that place, and dbPop shows the
 * result. All share one sheet, so a new one takes the place of the last. Menus also leave their
 * entries in a variable, where the next tap on a row finds them. The id of the sheet is written
 * out again in start.ts, which closes it when the module is switched off; change both together.
 */
const SHEET = 'db-pop'

const dbPop = (title: Markup | string, body: Markup, foot: Markup | false = false) =>
  openSheet(SHEET, title, html`<div class="sh-in">${body}</div>${foot && html`<div class="sh-go">${foot}</div>`}`)

/**
 * The place must be one that is filled: callers look the person up and return early before they
 * come here.
 */
const who = (i: number): Markup => named({ key: DB_KEYS[i]!, name: DB.people[i]!.name })

const row = (name: Markup | string, value: Markup | string): Markup =>
  html`<div class="kvr"><dt>${name}</dt><dd>${value}</dd></div>`
const pillar = (gz: string) => html`<b>${pillarHtml(gz)}</b>`

function dbPillarPop(i: number, at: number): void {
  const person = DB.people[i]
  // A missing person or position gives an empty text, so that the one check below can end both
  // cases before anything is read from the pillar.
  const gz = person?.gz[at] ?? ''
  if (dbOffToast() || !person || !isPillar(gz)) return
  // The day stem is the first character of the third pillar, and the gods are reckoned from it.
  // With 庚辰 丁亥 甲戌 戊辰 it is 甲; a tap at place 1 then splits 丁亥 into 丁 and 亥.
  const day = person.gz[2]!.charAt(0)
  const [stem, branch] = [gz.charAt(0), gz.charAt(1)]
  const { main, hide, hideStar, xingYun, kong, nayin } = gzPillarCol(day, stem, branch)
  const self = qnT(person.gender ? '元男（日主）' : '元女（日主）', 'Self (Day Master)')
  // Stars are worked out for the whole chart and come as one list for each pillar, of which only
  // the tapped one is shown. An unknown hour has a function of its own.
  const stars = (person.hu ? ppShenShaHu : ppShenSha)(person.gz, person.gender)[at]!
  // The hidden stems and their gods are two lists in step: the same index belongs together.
  const hidden = hide.map(
    (char, n) =>
      html`<span class="hz"><b style="color:${wxColor(char)}">${char}</b> ${dbSsTx(hideStar[n]!, true)}</span>`,
  )
  // Indexed by the same place as the pillars. At place 2 stands the day stem itself, so the sheet
  // names the self there instead of a god.
  const name = qnT(['年柱', '月柱', '日柱', '时柱'], ['Year pillar', 'Month pillar', 'Day pillar', 'Hour pillar'])[at]
  dbPop(
    html`${who(i)} · ${name} <span class="wx">${pillarHtml(gz)}</span>`,
    html`<dl class="wx">${row(qnT('天干十神', 'Stem god'), at === 2 ? self : dbSsTx(main, true))}${row(qnT('藏干 · 副星', 'Hidden stems'), html`${hidden}`)}${row(qnT('星运', 'Life stage'), xingYun)}${row(qnT('自坐', 'Self-seat'), diShi(stem, branch))}${row(qnT('纳音', 'Nayin'), nayin)}${row(qnT('空亡', 'Void'), kong)}${row(
      qnT('神煞', 'Stars'),
      stars.length ? html`${stars.map(star => html`<span class="hz">${ppSsName(star)}</span>`)}` : '—',
    )}</dl>`,
  )
}

/** Everything that a pillar does to somebody, in full. */
function lines(person: BoardPerson, gz: string, facts: YearFacts['ofYear']): Line[] {
  // The filter makes a new list, so sorting leaves the facts as they were. A fact without a
  // position counts as position 0, and one for which wholeLine has no words drops out.
  const whole = (...types: string[]) =>
    facts
      .filter(({ t }) => types.includes(t))
      .sort((a, b) => (a.at ?? 0) - (b.at ?? 0))
      .flatMap(fact => wholeLine(fact, gz) ?? [])
  const met = meetings(gz, person.gz)
  // Goes through the natal pillars in order: for each one first its fuyin, then what it meets.
  // Lines about the same pillar so stay together.
  const each = person.gz.flatMap((_, at) => [
    ...facts.filter(fact => fact.t === 'fuyin' && fact.at === at).flatMap(fact => wholeLine(fact, gz) ?? []),
    ...met.filter(one => one.at === at).map(metLine),
  ])
  // Facts of the year come through by type: a type that is neither one of these three nor fuyin
  // shows no line until it is added here.
  return [...whole('bingling'), ...whole('benming'), ...whole('fanyin'), ...each]
}

/** The relations of the year, or those of the luck pillar in force. */
function dbRelLines(person: BoardPerson, facts: YearFacts, kind: 'ln' | 'dy'): Markup {
  const { gz, luck, step, ofYear, ofLuck } = facts
  const none = (text: string) => html`<span class="rl nu">${text}</span>`
  // Before luck begins, or without a year of birth, there are words for it; any other year without
  // a luck pillar gets a dash. Past this line luck is there whenever the kind is dy, which the
  // next line relies on.
  if (kind === 'dy' && !luck) return none(step === 'pre' || step === 'nob' ? noLuck(step) : '—')
  const told = kind === 'ln' ? lines(person, gz, ofYear) : lines(person, luck!.g, ofLuck)
  if (!told.length) return none(qnT('没有合冲刑害', 'No relations'))
  return html`${told.map(({ look, text }) => html`<span class="rl ${look}">${text}</span>`)}`
}

function dbRelPop(i: number): void {
  const person = DB.people[i]
  if (dbOffToast() || !person) return
  // The year is the cursor's at the moment of the tap, unlike dbCellPop, which is given its own.
  // lifeOf keeps its result by the person object, so a second tap does not work the life out
  // again.
  const facts = yearFacts(lifeOf(person), DB.cursor)
  const luck = facts.luck?.g ?? ''
  const title = qnT('岁运对原局', 'vs natal')
  dbPop(
    html`${who(i)} · ${DB.cursor} ${title}`,
    html`${ownWheel(person, facts.gz, luck)}<dl>${row(html`${qnT('流年', 'Year')} <b class="wx">${pillarHtml(facts.gz)}</b>`, dbRelLines(person, facts, 'ln'))}${row(
      html`${qnT('大运', 'Luck')} <b class="wx">${luck ? pillarHtml(luck) : '—'}</b>`,
      dbRelLines(person, facts, 'dy'),
    )}</dl><p class="note">${qnT('只列干支事实；括号里是原局柱位。', 'Stem-branch facts only; brackets show the natal pillar.')}</p>`,
  )
}

function dbCellPop(i: number, year: number): void {
  const person = DB.people[i]
  if (dbOffToast() || !person) return
  const facts = yearFacts(lifeOf(person), year)
  const { gz, step, luck, age } = facts
  const day = person.gz[2]!.charAt(0)
  const ages = luck && luck.a !== null && qnT(` 运 · ${agesOf(luck.a)}`, ` · ${agesOf(luck.a)}`)
  // Only these two steps have no age to show. In the years before luck begins the age is still
  // given, while the row of the luck pillar says that there is none yet.
  const old = step === 'nob' || step === 'unborn' ? noLuck(step) : String(age)
  // The cast holds as long as yearFacts gives a word, not a number, as the step of each year
  // without luck.
  const inLuck = luck ? html`${pillar(luck.g)}${ages}` : noLuck(step as Exclude<typeof step, number>)
  dbPop(
    html`${who(i)} · ${year}`,
    html`<dl class="wx">${row(qnT('流年', 'Year'), html`${pillar(gz)} · ${dbSsTx(shiShen(day, gz.charAt(0)), true)}`)}${row(qnT('支本气', 'Branch qi'), dbSsTx(dbSsZ(day, gz.charAt(1)), true))}${row(qnT('虚岁', 'Age'), old)}${row(qnT('所在大运', 'Luck'), inLuck)}${row(
      qnT('关系', 'Relations'),
      step === 'unborn' ? '—' : dbRelLines(person, facts, 'ln'),
    )}</dl>${months(person, year)}`,
    html`<button class="btn wide" data-tap="dbYear" data-year="${year}" data-from="cell">${qnT(`游标移到 ${year}`, `Move the cursor to ${year}`)}</button>`,
  )
}

function months(person: BoardPerson, year: number): Markup {
  const day = person.gz[2]!.charAt(0)
  const all = ppLiuNianObj(year, 0, 0).getLiuYue()
  const cells = all.map((month, n) => {
    // For the southern hemisphere the pillar is changed before its god is taken, so both agree.
    // The name of the month stays as it is.
    const gz = person.south ? gzSouthMonth(month.getGanZhi()) : month.getGanZhi()
    const name = qnT(`${month.getMonthInChinese()}月`, `M${n + 1}`)
    return html`<span><small>${name}</small><b>${pillarHtml(gz)}</b><small>${dbSsTx(shiShen(day, gz.charAt(0)))}</small></span>`
  })
  return html`<h3>${qnT('流月', 'Months')}</h3><div class="ym wx">${cells}</div>`
}

// ---- Menus ----

interface Entry {
  icon: IconName
  label: string
  /**
   * May be false, so that an entry can write a condition before its text.
   */
  about?: string | false
  off?: boolean
  run(): unknown
}

/**
 * The entries of the menu opened last. A row carries only its index, so this list must be the one
 * from which the rows were drawn.
 */
let menu: readonly Entry[] = []

function openMenu(title: Markup | string, entries: readonly Entry[]): void {
  menu = entries
  const rows = entries.map(
    ({ icon: picture, label, about, off }, n) =>
      html`<button class="row" data-tap="dbMenuGo" data-n="${n}"${off && html` disabled`}>${icon(picture)}<span>${label}${about && html`<small>${about}</small>`}</span></button>`,
  )
  dbPop(title, html`<div class="menu">${rows}</div>`)
}

/**
 * A function, not a constant: label and number of people are read each time a menu opens.
 */
const orderEntry = (): Entry => ({
  icon: 'grip',
  label: qnT('调整顺序', 'Reorder'),
  off: DB.people.length < 2,
  run: dbEditOn,
})

function dbPerson(i: number): void {
  const person = DB.people[i]
  if (dbOffToast() || !person) return
  // The person on the board is a snapshot and outlives the record. Without the record only the
  // full chart is out of reach; replacing and removing go by place.
  const saved = seeRecord(person.rid)
  openMenu(who(i), [
    {
      icon: 'paipan',
      label: qnT('看完整排盘', 'Open the full chart'),
      about: !saved && qnT('原记录已不在（快照照样能对比）', 'The original record is gone (this snapshot still works)'),
      off: !saved,
      run: () => chartCalls.ppLoadRecord(person.rid),
    },
    { icon: 'swap', label: qnT('换人', 'Replace'), run: () => dbPick(i) },
    { icon: 'trash', label: qnT('移除', 'Remove'), run: () => dbRemove(i) },
    orderEntry(),
  ])
}

export function dbMoreMenu(openSaved: () => void): void {
  if (dbOffToast()) return
  const { length } = DB.people
  // what was changed a moment ago is saved now: a full storage keeps nothing
  dbSettle()
  // Compared by signature, so the order of the people does not matter. It has to follow dbSettle,
  // or a change still waiting for its second would not be found among the saved boards.
  const saved = length > 1 && savedBoards().some(({ sig }) => sig === dbSig(DB.people))
  openMenu(qnT('对比盘', 'Side by Side'), [
    {
      icon: 'plus',
      label: qnT(`加一位（最多 ${DB_MAX} 位）`, `Add a person (up to ${DB_MAX})`),
      off: length >= DB_MAX,
      // Without a place somebody is added; dbPerson passes one, to replace whoever is there.
      run: () => dbPick(),
    },
    orderEntry(),
    {
      icon: 'refresh',
      label: qnT('换一组', 'Start a new board'),
      about: saved && qnT('当前这组已自动保存在对比记录里', 'This board is already saved'),
      off: !length,
      run: dbClear,
    },
    { icon: 'records', label: qnT('对比记录', 'Saved boards'), run: openSaved },
  ])
}

/** The menu of the chart on the result. */
export function dbShownMenu(): void {
  if (dbOffToast()) return
  const about = qnT('放进对比板的下一个空位', 'Goes into the next empty place on the board')
  openMenu(qnT('时间局', 'Chart'), [
    { icon: 'duibi', label: qnT('加入对比盘', 'Add to Side by Side'), about, run: dbAddShown },
  ])
}

export const dbPopClose = (): void => closeSheet(SHEET)

/**
 * Pillars carry data-at and cells data-year; at wins where both exist. With i 1 and year 2031 this
 * gives 1 and 2031. A missing i becomes NaN, which finds nobody, so no sheet opens.
 */
const numbers = ({ dataset }: HTMLElement) => [Number(dataset.i), Number(dataset.at ?? dataset.year)] as const

actions('tap', {
  dbPillarPop: el => dbPillarPop(...numbers(el)),
  dbRelPop: el => dbRelPop(Number(el.dataset.i)),
  dbCellPop: el => dbCellPop(...numbers(el)),
  dbPerson: el => dbPerson(Number(el.dataset.i)),
  dbMenuGo({ dataset }) {
    const entry = menu[Number(dataset.n)]
    // Closes before the entry runs: the other way round, a sheet that the entry opens under the
    // same id would be shut at once.
    dbPopClose()
    entry?.run()
  },
})
