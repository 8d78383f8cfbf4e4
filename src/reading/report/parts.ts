/** What the chapters of a reading are made of. */
import { html, type Markup } from '../../base/html.ts'
import type { Day } from '../../calendar/dates.ts'
import { WX_COLOR, type Wx, wxColor } from '../../engine/elements.ts'
import type { BaojieAnalysis, ReadPillar } from '../analyze.ts'
import type { ReadingInput } from '../input.ts'
import type { Voice } from './voice.ts'
import type { WordingRows } from './wording_rows.ts'

/** What each chapter is written from. */
export interface Told {
  input: ReadingInput
  read: BaojieAnalysis
  words: WordingRows
  voice: Voice
  /** Not grown up yet: the reading speaks of school, home and friends. */
  young: boolean
  /** Too young for school: the reading does not speak of it either. */
  small: boolean
}

const AT_SCHOOL = 6
const GROWN_UP = 18
/** From here on many have left work behind. */
const OLD = 60

/**
 * Nobody is young whose year of birth is unknown. Whoever reaches an age in the course of the year may not have done so
 * yet, and counts as younger; whoever is born in January comes before the year of the reading has changed.
 */
const upTo = (age: number) => (year: number, birthYear: number | null) => birthYear !== null && year - birthYear <= age

export const smallIn = upTo(AT_SCHOOL)
export const youngIn = upTo(GROWN_UP)

/** Whether somebody who was born on one day has grown up on the other. */
export const grownOn = ({ y, m, d }: Day, born: Day) => (y - born.y - GROWN_UP || m - born.m || d - born.d) >= 0

export const oldIn = (year: number, birthYear: number | null) => birthYear !== null && year - birthYear >= OLD

/** A chapter: its numeral, title and subtitle stay in sight while it is read. */
export function sec(voice: Voice, numeral: string, title: string, subtitle: string, body: Markup): Markup {
  return html`<section class="bj-sec">
<header class="bj-sec-h"><span class="bj-no">${voice.no(numeral)}</span><div><h2 class="bj-sec-t serif">${title}</h2>${subtitle && html`<p class="bj-sec-s">${subtitle}</p>`}</div></header>
<div class="bj-sec-b">${body}</div></section>`
}

/** A side of a person; `god` is the ten god that it follows from. */
export function dimLine(label: string, god: string | undefined, text: Markup | string): Markup {
  return html`<div class="bj-dim"><p class="bj-dim-h"><b class="bj-dim-lab">${label}</b>${god && html`<span class="bj-dim-ss">${god}</span>`}</p><p class="bj-dim-p">${text}</p></div>`
}

export const chips = (words: readonly string[], more = '') =>
  html`<div class="bj-kw${more} serif">${words.map(word => html`<span class="bj-chip">${word}</span>`)}</div>`

/** The round sign of an element, alone. */
export const dot = (wx: Wx | undefined) => html`<i class="bj-dot" style="background:${wx ? WX_COLOR[wx] : '#888'}"></i>`

/** As it begins a line. */
export const capital = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)

/** The sign of an element with its name. */
export const wxDot = (voice: Voice, wx: Wx) => html`<span class="bj-wx">${dot(wx)}${voice.wx(wx)}</span>`

const colour = (char: string) => (char === '—' ? 'var(--ink-soft)' : wxColor(char))

/** Stems and branches in the colours of their elements. */
export const chars = (text: string) =>
  text.split('').map(char => html`<b class="serif" style="color:${colour(char)}">${char}</b>`)

/** A text in the day master's colour. */
export const own = ({ day }: BaojieAnalysis, text: string) => html`<b style="color:${wxColor(day.gan)}">${text}</b>`

export function pillarMini(voice: Voice, { label, gan, zhi, ganSS, missing }: ReadPillar): Markup {
  const kind = missing ? ' none' : label === '日' ? ' day' : ''
  return html`<div class="bj-col${kind}"><span class="bj-col-lab">${capital(voice.pillar(label))}</span><span class="bj-col-ss">${voice.god(ganSS)}</span>${chars(gan + zhi)}</div>`
}

/** The eye that looks out of the cover and the last page. */
export const EYE = html`<span class="bj-eye"><svg class="eye" viewBox="0 0 240 200" aria-hidden="true" focusable="false"><path d="M18 124Q120 26 222 124Q120 222 18 124Z" fill="none" stroke="currentColor" stroke-width="13" stroke-linejoin="round"/><circle cx="120" cy="124" r="31" fill="currentColor"/><path d="M120 46V14M68 58 54 30M172 58 186 30" fill="none" stroke="currentColor" stroke-width="12" stroke-linecap="round"/></svg></span>`
