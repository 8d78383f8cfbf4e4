/** The first lines of a report: the people in one moment of an ordinary day, each as their day stem would have it. */
import { html, type Markup } from '../../base/html.ts'
import { qnRaw } from '../../i18n/raw.ts'
import type { Book } from './book.ts'
import { note, personLabel } from './kit.ts'

export function meeting({ voice, match }: Book): Markup {
  const { t, sayOf } = voice
  const { people } = match
  const days = people.map(({ gz }) => gz[2]!)
  // The texts are chosen with the day pillars of all the people, in their order.
  const say = (key: string) => sayOf(`meeting ${key}`, ...days)
  // When two share a name, or both have none, names alone cannot tell them apart, so the key is
  // put before each.
  const alike = new Set(people.map(({ name }) => name)).size < people.length
  const names = people.map(person => html`<b>${alike ? personLabel(person) : qnRaw(person.name)}</b>`)
  const acts = people.map(({ dg }, i) => {
    // Finds the first person with this day stem, at the latest oneself. For 甲, 丙, 甲 the third
    // finds place 0 and is said to do the same as the first, so no act is told twice.
    const before = people.findIndex(other => other.dg === dg)
    const act = before < i ? html`${t('跟', 'does the same as ')}${names[before]}${t('一样', '')}` : say(dg)
    // In English three people are joined by a comma and then “, and ”, two by a semicolon.
    const link = i === 0 ? '' : t('；', i < people.length - 1 ? ', ' : people.length > 2 ? ', and ' : '; ')
    return html`${link}${names[i]}${t('', ' ')}${act}`
  })
  const from = t(
    `取自各位出生那天的干支：${days.map(day => `「${day}」`).join('')}。`,
    `Drawn from the stem and branch of each birth day: ${days.join(', ')}.`,
  )
  return html`<section class="hpr-meet"><p class="serif">${say('at')}${t('：', '. ')}${acts}${t('。', '. ')}${say('end')}</p>${note(from)}</section>`
}
