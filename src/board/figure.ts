/** The wheel of the year: it sits on its own branch, and lines lead from it to the branches that it holds and strikes. */
import { html, type Markup } from '../base/html.ts'
import { type Branch, isBranch, yearPillar } from '../calendar/ganzhi.ts'
import { coloured } from '../chart/pillar_markup.ts'
import type { TwoCat, TwoRelation } from '../engine/match/types.ts'
import { type Met, meetings } from '../engine/match/year_facts.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { type Sitting, tieWord, wheel } from '../people/wheel.ts'
import { hpPosTxt } from '../people/words.ts'
import type { BoardPerson } from './person.ts'
import { DB, DB_KEYS } from './state.ts'
import { relationName } from './words.ts'

const branchesOf = ({ gz }: BoardPerson): Branch[] => gz.map(pillar => pillar.charAt(1)).filter(isBranch)

interface Meeting extends Met {
  key: string
}

/** What a pillar meets among people, by the characters and what they are to each other. */
function byKind(pillar: string, people: readonly BoardPerson[], of: Met['of']): Meeting[][] {
  const kinds = new Map<string, Meeting[]>()
  people.forEach((person, i) => {
    for (const met of meetings(pillar, person.gz)) {
      if (met.of !== of) continue
      const kind = met.t + met.chars
      kinds.set(kind, [...(kinds.get(kind) ?? []), { ...met, key: DB_KEYS[i]! }])
    }
  })
  return [...kinds.values()]
}

/** One kind as the wheel draws it. */
function lineOf(same: readonly Meeting[]): TwoRelation {
  const [{ t, chars, at }] = same as [Meeting]
  const end = (ch: string, pos: number) => ({ k: '', pos, ch })
  return { cat: t as TwoCat, label: chars, a: end(chars.charAt(0), -1), b: end(chars.charAt(1), at), ps: [] }
}

/** Everybody's places of one kind: B年 C年. */
const placesOf = (same: readonly Meeting[]) => same.map(({ key, at }) => `${key}${hpPosTxt(at)}`).join(' ')

export function yearWheel(): Markup {
  const { people, cursor } = DB
  const gz = yearPillar(cursor)
  const branches = byKind(gz, people, 'branch')
  const told = branches.map(same => `${same[0]!.chars}${qnT('', ' ')}${relationName(same[0]!.t)} ${placesOf(same)}`)
  const label = people.length ? `${cursor} ${gz}${told.length ? qnT('：', ': ') : ''}${told.join(qnT('，', ', '))}` : ''
  const sitting = people.map((person, i): Sitting => ({ key: DB_KEYS[i]!, z: branchesOf(person) }))
  const stems = byKind(gz, people, 'stem').map(same => {
    const [{ t, chars }] = same as [Meeting]
    const keys = Array.from(new Set(same.map(({ key }) => key)))
    const who = keys.map(
      key =>
        html` <span class="k${key}"><b>${key}</b>${same.filter(met => met.key === key).map(({ at }) => hpPosTxt(at))}</span>`,
    )
    return html`<span class="${t === 'he' ? 'ganhe' : 'ganchong'}"><span><b>${coloured(chars.charAt(0))}</b><small>${qnT('岁', 'Year')}</small></span>${tieWord(relationName(t))}<span><b>${coloured(chars.charAt(1))}</b><small>${who}</small></span></span>`
  })
  return html`<figure class="hp-fig db-wheel"><figcaption><b class="num">${cursor}</b> <span class="wx">${coloured(gz)}</span></figcaption>${wheel(sitting, branches.map(lineOf), label, { pos: hpPosTxt, en: qnEn(), here: gz.charAt(1) })}${stems.length > 0 && html`<div class="ties wx">${stems}</div>`}</figure>`
}

/** The same for one person, with the luck pillar in force beside the year. */
export function ownWheel(person: BoardPerson, gz: string, luck: string): Markup {
  const lines = [gz, luck].flatMap(pillar => byKind(pillar, [person], 'branch')).map(lineOf)
  const at = { here: gz.charAt(1), luck: luck.charAt(1) }
  return wheel([{ key: '', z: branchesOf(person) }], lines, '', {
    pos: hpPosTxt,
    en: qnEn(),
    cls: 'one-of',
    few: true,
    ...at,
  })
}
