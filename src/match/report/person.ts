/** A person's own chart, before anybody is compared. */
import { html, type Markup } from '../../base/html.ts'
import { type Branch, HIDDEN_STEMS, nayin, type Stem } from '../../calendar/ganzhi.ts'
import { coloured } from '../../chart/pillar_markup.ts'
import { animalOf, GAN_WX, QN_WX, WX_KE, WX_SHENG, ZHI_WX } from '../../engine/elements.ts'
import { wxGroup } from '../../engine/match/lookups.ts'
import type { HePanPerson } from '../../engine/match/types.ts'
import { levelOf, levelText } from '../names.ts'
import { body, note, personLabel, section, tableHtml } from './kit.ts'
import { marked, POS, ssWhy, stemSaid, type Voice } from './voice.ts'

type State = '旺' | '相' | '休' | '囚' | '死'
const STATES: Readonly<Record<State, string>> = {
  旺: 'prosperous (wang)',
  相: 'supported (xiang)',
  休: 'resting (xiu)',
  囚: 'confined (qiu)',
  死: 'exhausted (si)',
}
/** How a day stem stands in a month, and why. */
function season({ t, wx }: Voice, stem: Stem, month: Branch): { s: State; d: string } {
  // Compares the element of the day stem with that of the month branch. Two elements are equal, or
  // one feeds or controls the other, which makes five cases. 甲 in a 子 month is 木 with 水: 水 feeds
  // 木, so the state is 相.
  const [d, m] = [GAN_WX[stem], ZHI_WX[month]]
  const [day, mon] = [wx(d), wx(m)]
  if (m === d) return { s: '旺', d: t(`月令与日主同为${d}`, 'the month shares the day master’s element') }
  if (WX_SHENG[m] === d) return { s: '相', d: t(`${m}生${d}，月令生日主`, `the month’s ${mon} feeds ${day}`) }
  if (WX_SHENG[d] === m) return { s: '休', d: t(`${d}生${m}，日主生月令`, `${day} feeds the month’s ${mon}`) }
  if (WX_KE[d] === m) return { s: '囚', d: t(`${d}克${m}，日主克月令`, `${day} controls the month’s ${mon}`) }
  // What is left once the other four are ruled out, as for 甲 in a 申 month, where 金 controls 木.
  return { s: '死', d: t(`${m}克${d}，月令克日主`, `the month’s ${mon} controls ${day}`) }
}

export function personSection(voice: Voice, person: HePanPerson, number: string): Markup {
  const { en, t, say, god, group, wx } = voice
  const { gender, hu, g, z, dg, dz, lack } = person
  // Gives four columns whatever the chart has. Beyond person.n the callback is not called and a
  // dash stands instead, so the lookups inside the cells do not meet a missing hour pillar.
  const cells = (cell: (pos: number) => Markup | string) => [0, 1, 2, 3].map(pos => (pos < person.n ? cell(pos) : '—'))
  const big = (char: string, under: string) =>
    html`<span class="hpr-ch1 serif">${coloured(char)}</span><small>${under}</small>`
  const godOf = (stem: Stem) => god(ssWhy(voice, dg, stem).ss)
  // The first hidden stem is the main one; the ten god of a branch is read from it alone.
  const mainOf = (branch: Branch) => HIDDEN_STEMS[branch][0]!
  // The day stem is the one that the others are measured against, so its cell says "self" and not
  // a ten god. The nayin row is added for Chinese only.
  const rows = [
    [t('天干', 'Stem'), ...cells(pos => big(g[pos]!, pos === 2 ? t('日主', 'self') : godOf(g[pos]!)))],
    [t('地支', 'Branch'), ...cells(pos => big(z[pos]!, godOf(mainOf(z[pos]!))))],
    [t('藏干', 'Hidden'), ...cells(pos => HIDDEN_STEMS[z[pos]!].join(' '))],
    ...(en ? [] : [['纳音', ...cells(pos => nayin(person.gz[pos]!) || '—')]]),
  ]
  // Index 1 is the month pillar, which decides the season.
  const { s, d } = season(voice, dg, z[1]!)
  const month = wx(ZHI_WX[z[1]!])
  const label = stemSaid(voice, dg)
  const level = levelText(levelOf(person), en)
  const main = ssWhy(voice, dg, mainOf(dz))
  // Adds what an element is to the day master, so the same element can carry a different group in
  // another person's chart.
  const withGroup = (e: (typeof QN_WX)[number]) => {
    const kind = group(wxGroup(GAN_WX[dg], e))
    return t(`${e}（${kind}）`, `${wx(e)} (${kind})`)
  }
  // The highest count is found first so that a tie names every element that reaches it: with 木 3,
  // 水 3 and the others lower, both 木 and 水 are listed.
  const most = Math.max(...QN_WX.map(e => person.wx[e]))
  const join = (items: readonly string[]) => items.join(t('、', ', '))
  const counts = join(QN_WX.map(e => t(`${e}${person.wx[e]}`, `${wx(e)} ${person.wx[e]}`)))
  const top = join(QN_WX.filter(e => person.wx[e] === most).map(withGroup))
  // Empty when nothing is lacking, and the sentence below then says so.
  const missing = join(lack.map(withGroup))
  const hidden = join(HIDDEN_STEMS[dz].map(stem => marked(voice, stem)))
  const sex = gender ? t('乾 · 男', 'M') : t('坤 · 女', 'F')

  // With the hour unknown, hu changes the count from eight characters to six and adds a note under
  // the table. Counts and strongest elements then rest on three pillars.
  return html`${section(number, html`${personLabel(person)}<small>${sex}</small>`)}
${tableHtml('hpr-tb4', ['', ...POS.map(([zh, , head]) => t(`${zh}柱`, head))], rows)}
${note(`${say('note hidden')}${hu ? t('', ' ') + say('note noHour') : ''}`)}
${verse(voice, dg)}
${body(
  t(
    `日主${label}，生于「${z[1]}」月（月支属${month}）：${d}，日主在月令处于「${s}」。`,
    `Day master ${label}, born in the ${animalOf(z[1]!)} month (${month}): ${d}, so the day master is ${STATES[s]}. `,
  ) + say('note strength', { level }),
)}
${body(
  t(
    `五行按${hu ? '六' : '八'}个字计：${counts}。最旺为${top}${missing ? `，缺${missing}` : '，五行不缺'}`,
    `Counting the ${hu ? 'six' : 'eight'} characters: ${counts}. Strongest: ${top}${missing ? `; missing: ${missing}` : '; none missing'} `,
  ) + say('note groups'),
)}
${body(
  t(
    `夫妻宫（日支）为「${dz}」，藏${hidden}；本气${stemSaid(voice, mainOf(dz))}对日主是「${main.ss}」（${main.why}）。`,
    `The spouse palace (day branch) is ${dz}, holding ${hidden}; its main stem ${stemSaid(voice, mainOf(dz))} is the day master’s ${god(main.ss)} (${main.why}).`,
  ),
)}`
}

/** The old verse on the day stem, a couplet a line, and what it says. */
function verse({ en, say }: Voice, stem: Stem): Markup {
  const gist = say(`gist ${stem}`)
  // An English report gives the meaning without the Chinese verse.
  if (en) return html`<div class="hpr-verse"><p class="hpr-vg">${gist}</p></div>`
  // Cuts after each 。 and keeps the mark with its line. Text behind the last 。 would be lost, and
  // match returns null where there is none, hence the empty list.
  const lines = say(`verse ${stem}`).match(/[^。]+。/g) ?? []
  return html`<div class="hpr-verse"><p class="hpr-vt serif">${lines.map((line, i) => html`${i > 0 && html`<br>`}${line}`)}</p><p class="hpr-vs">——《滴天髓·天干论》</p><p class="hpr-vg">大意：${gist}</p></div>`
}
