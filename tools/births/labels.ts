/** Labelled texts: what people write about births, and what a careful reader takes from it. `lessons.tsv` explains the form. */
import { readFileSync } from 'node:fs'
import { plainText } from '../../src/archive/import/dates.ts'
import type { Way } from '../../src/archive/import/part.ts'
import { foldOf } from '../../src/archive/import/texts.ts'
import { solarOf } from '../../src/calendar/lunar.ts'
import { simplifiedText } from '../../src/records/import/services.ts'

export interface Person {
  /** `*`: any will do. */
  name: string
  gender: 'm' | 'f' | '?'
  /** As it is told, and as a solar day; undefined where the text leaves it open. */
  born: { day: Way; solar: Way; isLunar: boolean } | undefined
  isLeap: boolean
  /** 08:30, 辰, 早子; empty when it is not known. */
  time: string
}

export interface Labelled {
  text: string
  people: Person[]
}

const fold = foldOf({ t2s: simplifiedText })

/** Signs such as 🐻 take two places; what is learned has one character for each. */
const plain = (text: string) => plainText(text, fold).replace(/[\u{10000}-\u{10ffff}]/gu, '□□')

export function labelledIn(file: string): Labelled[] {
  const lines = readFileSync(file, 'utf8').split('\n')
  return lines
    .filter(line => line && !line.startsWith('#'))
    .map(line => {
      const [written = '', ...people] = line.split('\t')
      return { text: plain(written.replace(/\\n/g, '\n').replace(/\\t/g, '\t')), people: people.map(personOf) }
    })
}

export function solarDay([year, month, day]: Way, leap: boolean): Way | undefined {
  const found = solarOf({ year, month, day, leap })
  return found && [found.y, found.m, found.d]
}

function personOf(label: string): Person {
  const [name = '', gender, date = '', time = ''] = label.split('|')
  const [, lunar, y, m, leap, d] = /^(L?)(\d+)-(\d+)(x?)-(\d+)$/.exec(date) ?? []
  const day: Way = [Number(y), Number(m), Number(d)]
  const solar = y && (lunar ? solarDay(day, !!leap) : day)
  return {
    name: plain(name),
    gender: gender === 'm' || gender === 'f' ? gender : '?',
    born: solar ? { day, solar, isLunar: !!lunar } : undefined,
    isLeap: !!leap,
    time: time === '?' ? '' : time,
  }
}
