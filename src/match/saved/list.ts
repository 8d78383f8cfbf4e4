/** The saved matches on the records screen, and opening one of them. */
import { cmbGet } from '../../archive/combos.ts'
import type { ComboRecord } from '../../archive/ports.ts'
import { actions } from '../../base/actions.ts'
import { guard } from '../../base/guard.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { localDay } from '../../calendar/dates.ts'
import { columnsHtml } from '../../chart/pillar_markup.ts'
import { ymd } from '../../engine/date_text.ts'
import { qnT } from '../../i18n/lang.ts'
import { qnRaw } from '../../i18n/raw.ts'
import type { PersonSnapshot } from '../../people/snapshot.ts'
import { mark } from '../../people/wheel.ts'
import { modules } from '../../shell/ports.ts'
import { appToast } from '../../shell/toast.ts'
import { matchOf, showMatch } from '../run.ts'
import { setSlots } from '../state.ts'
import { findMatch, savedPeople } from './saved.ts'

/**
 * A record without either time counts as 0 and so sorts behind the dated ones.
 */
const changedAt = ({ updatedAt, createdAt }: ComboRecord) => updatedAt ?? createdAt ?? 0

/** Whether a match has what is looked for: in its name, its people's names or their pillars, blanks or not. */
function isFound(match: ComboRecord, people: readonly PersonSnapshot[], query: string): boolean {
  // Names are lowered here but the query is not, so the caller has to pass it in lower case.
  const names = [match.name ?? '', ...people.map(({ name }) => name)]
  // Each person's pillars are joined without blanks, so the query must lose its own: "甲子 乙丑" is
  // looked for as "甲子乙丑". A hit may run across neighbouring pillars, but not from one person to
  // the next.
  const pillars = query.replace(/\s/g, '')
  return (
    names.some(name => name.toLowerCase().includes(query)) || people.some(({ gz }) => gz.join('').includes(pillars))
  )
}

/** Draws the matches that hold the search text, the latest first. */
export function drawSaved(list: HTMLElement, query: string): void {
  const matches = cmbGet('hp')
  // The people are restored once and travel with their match, so that the search and the card use
  // the same ones. `filter` returns a new array, so the sort does not reorder the list that came
  // from the archive.
  const shown = matches
    .map(match => ({ match, people: savedPeople(match) }))
    .filter(({ match, people }) => !query || isFound(match, people, query))
    .sort((a, b) => changedAt(b.match) - changedAt(a.match))
  // Tells a search without hits from an archive that holds nothing yet.
  const none = matches.length
    ? qnT('没有找到', 'No match')
    : qnT('还没有合盘记录。每次合盘会自动存在这里。', 'No saved matches yet. Each one is saved here automatically.')
  setHtml(list, shown.length ? html`<ul>${shown.map(card)}</ul>` : html`<p class="note cmb-none">${none}</p>`)
}

function card({ match, people }: { match: ComboRecord; people: readonly PersonSnapshot[] }): Markup {
  const { id, name, named } = match
  // `hpRecSave` fills in `name` by itself from the people's names, so a name alone is not enough:
  // it becomes the title only when `named` is set too.
  const title = named && name ? qnRaw(name) : qnT(`${people.length} 人合盘`, `Match · ${people.length}`)
  const date = changedAt(match) && ymd(localDay(new Date(changedAt(match))))
  const columns = people.map(
    ({ name: who, gz }) =>
      html`<span class="cp"><b title="${who}">${qnRaw(who)}</b><span class="wx" role="img" aria-label="${gz.join(' ')}">${columnsHtml(gz, html`<i class="none">—</i>`)}</span></span>`,
  )
  // a damaged one is listed, so that it can be deleted
  const figure = guard('figure', () => {
    // A record keeps the people and not the result, so the match is worked out again for the
    // figure. `matchOf` throws on damaged pillars; inside the guard that costs only the figure,
    // not the card. For two people the relations between stems are left out.
    const { people: sitting, pairs, trio } = matchOf(people)
    return mark(
      sitting,
      trio ? [...trio.combos, ...trio.xing] : pairs.flatMap(({ combos, zhi }) => [...combos, ...zhi]),
    )
  })
  return html`<li class="cmb" data-tap="hpRecOpen" data-id="${id}"><p><button class="cmb-t">${title}</button><time class="num">${date}</time><button data-tap="hpRecRename" data-id="${id}">${qnT('改名', 'Rename')}</button><button data-tap="hpRecDel" data-id="${id}">${qnT('删除', 'Delete')}</button></p><div class="cps">${columns}${figure}</div></li>`
}

/**
 * Opening does not save: `showMatch` leaves the archive alone, so the record keeps its time and
 * its place in the list.
 */
function hpRecOpen(id: string): void {
  if (!modules.qwGateOK('hepan')) return
  const match = findMatch(id)
  if (!match) return
  const people = savedPeople(match)
  try {
    // `matchOf` runs before anything is changed. If it throws, the result shown and the chosen
    // people stay as they were, and only the message appears.
    showMatch(matchOf(people))
    // Puts the same people into the places, so that changing one of them starts from the match on
    // show.
    setSlots(people)
  } catch {
    appToast(qnT('这条合盘打不开了', 'This comparison cannot be opened'))
  }
}

actions('tap', { hpRecOpen: el => hpRecOpen(el.dataset.id ?? '') })
