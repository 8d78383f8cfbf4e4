/** What the result offers below the chart: two books to keep, two people to ask. */
import './services.css'
import { tapAction } from '../base/actions.ts'
import { byId } from '../base/dom.ts'
import { html, type Markup, setHtml } from '../base/html.ts'
import { ppFamousView } from '../chart/state.ts'
import { qwFeatOff } from '../cloud/features.ts'
import { QC } from '../cloud/qc.ts'
import { chosenLang, qnT } from '../i18n/lang.ts'
import { type IconName, icon } from '../shell/icons.ts'
import { book } from './book.ts'
import { qwRqGenGet } from './known_readings.ts'
import { shownKey } from './shown_chart.ts'

/** People who can be asked. */
interface Person {
  /** What the ids of its card begin with. */
  id: 'svc-xp' | 'svc-nm'
  card: 'svc-expert' | 'svc-naming'
  icon: IconName
  /** Switched on, and described. */
  on(): boolean
  text(key: 'title' | 'desc' | 'price' | 'duration'): string
  title: readonly [string, string]
  button: readonly [string, string]
  tap: string
}

export const EXPERT: Person = {
  id: 'svc-xp',
  card: 'svc-expert',
  icon: 'person',
  on: QC.expertOn,
  tap: 'qwExpertOpen',
  text: key => QC.expertText(key, chosenLang()),
  title: ['专家一对一解读', 'Expert 1-on-1 Reading'],
  button: ['预约专家解读', 'Book an Expert Reading'],
}
export const NAMING: Person = {
  id: 'svc-nm',
  card: 'svc-naming',
  icon: 'brush',
  on: QC.namingOn,
  tap: 'qwNamingOpen',
  text: key => QC.namingText(key, chosenLang()),
  title: ['起名服务', 'Naming Service'],
  button: ['申请起名', 'Request a Name'],
}

export const titleOf = (person: Person) => person.text('title') || qnT(...person.title)

/** People are asked about charts of one's own. */
const offered = (person: Person) => QC.base !== '' && person.on() && !ppFamousView

function personCard(person: Person): Markup {
  const { id, card, button, tap } = person
  return html`<div class="sv" id="${card}"${!offered(person) && html` hidden`}>${icon(person.icon)}<div><h4 id="${id}-t">${titleOf(person)}</h4><p id="${id}-d">${person.text('desc')}</p><p class="price" id="${id}-p">${person.text('price')}</p></div><button class="sv-ask" data-tap="${tap}">${qnT(...button)}${icon('go', 'go')}</button></div>`
}

/** Whether the chart on the result has a reading that can be opened at once. */
const made = () => QC.loggedIn() && !!qwRqGenGet(shownKey())

const qwBjEntryTx = () =>
  made() ? qnT('打开深度解读（同盘已生成）', 'Open Deep Reading') : qnT('生成深度解读', 'Deep Reading')

function deepCard(): Markup {
  const contents = qnT(
    '逐项细读五行、十神与大运流年，可存 PDF、发到邮箱',
    'A full written read of your Five Elements, ten gods and luck pillars — save as PDF or email it',
  )
  const whatIsSent = qnT(
    '名字、出生时间与地点会发给青梧道的服务；写好后存进「我的报告」。',
    'The name, time and place of birth go to our service. The reading is then kept in My Reports.',
  )
  return html`<div class="card sv">${book('深度解读')}<div><h4>${qnT('深度解读报告', 'Deep Reading Report')}</h4><p>${contents}</p></div><button class="btn primary" data-tap="openBaojie"><span id="bj-entry-tx">${qwBjEntryTx()}</span></button><p class="note" id="bj-entry-note"${made() && html` hidden`}>${whatIsSent}</p></div>`
}

function guideCard(): Markup {
  const contents = qnT(
    '这张时间局连同五行说明印成 PDF，留存或分享',
    'This chart with its Wu Xing guide as a PDF to keep or share',
  )
  return html`<div class="card sv">${book('五行说明书')}<div><h4>${qnT('青梧道·五行说明书', 'Five Elements Guide')}</h4><p>${contents}</p></div><button class="btn wide" data-tap="ppExportReport">${qnT('青梧道·五行说明书（存 PDF）', 'Export PDF Report')}</button></div>`
}

/** `deep`: the chart has a date, and can be read. */
export function qwSvcHtml({ deep }: { deep: boolean }): Markup {
  const books = [
    ...(deep && QC.base && !qwFeatOff('baojie_full') ? [deepCard()] : []),
    ...(tapAction('ppExportReport') ? [guideCard()] : []),
  ]
  const people = offered(EXPERT) || offered(NAMING)
  return html`<div class="svc" id="pp-svc"${!books.length && !people && html` hidden`}><h3 class="cap">${qnT('解 读 服 务', 'Reading Services')}</h3>
${books}<div class="card" id="svc-people"${!people && html` hidden`}>${personCard(EXPERT)}${personCard(NAMING)}</div></div>`
}

/** The same expert, at the foot of the luck pillars. */
export function ppDtXpHtml(): Markup {
  return html`<div class="card pp-dt-xp"${!offered(EXPERT) && html` hidden`}><button class="row" id="pp-dt-xp" data-tap="qwExpertOpen">${icon('person')}<span><b id="pp-dt-xp-t">${titleOf(EXPERT)}</b><small id="pp-dt-xp-p">${expertLine()}</small></span>${icon('go', 'go')}</button></div>`
}

const expertLine = () =>
  EXPERT.text('price') || qnT('请老师一对一细看这张时间局', 'Have an expert read this chart with you')

/** The configuration of the services has come: charts that were drawn before it get their cards. */
export function refreshServices(): void {
  for (const person of [EXPERT, NAMING]) {
    const card = byId(person.card)
    if (card) card.hidden = !offered(person)
    setHtml(byId(`${person.id}-t`), html`${titleOf(person)}`)
    setHtml(byId(`${person.id}-d`), html`${person.text('desc')}`)
    setHtml(byId(`${person.id}-p`), html`${person.text('price')}`)
  }
  const anybody = offered(EXPERT) || offered(NAMING)
  const people = byId('svc-people')
  if (people) people.hidden = !anybody
  const all = byId('pp-svc')
  if (all && anybody) all.hidden = false
  const entry = byId('pp-dt-xp')?.parentElement
  if (entry) entry.hidden = !offered(EXPERT)
  setHtml(byId('pp-dt-xp-t'), html`${titleOf(EXPERT)}`)
  setHtml(byId('pp-dt-xp-p'), html`${expertLine()}`)
}

/** The button of the deep reading: the present chart may have one now. */
export function refreshEntry(): void {
  setHtml(byId('bj-entry-tx'), html`${qwBjEntryTx()}`)
  const note = byId('bj-entry-note')
  if (note) note.hidden = made()
}
