/** The people of the library: those that come with the app (`people.txt`, whose head says how it is laid out). */
import type { PlaceToken } from '../engine/chart_input.ts'
import text from './people.txt?raw'

/** How the hour of a birth is known: from a record, by hearsay, not at all. The service may send other words. */
export type TimeConf = '实' | '传' | '缺' | (string & {})

/** A well-known person's birth. Those of the service may lack whatever is optional here. */
export interface FamousEntry {
  name: string
  /** 1 or true for a man. */
  gender: 0 | 1 | boolean
  y: number
  m: number
  d: number
  /** -1 when unknown. */
  hour: number
  minute: number
  timeConf: TimeConf
  place: string
  pl?: PlaceToken
  /** Summer time was in force. */
  dst?: boolean
  cat: string
  brief: string
  name_en?: string
  brief_en?: string
  place_en?: string
  /** Born in the southern hemisphere. */
  south?: boolean
  /** The id of the service's record. */
  _id?: string
  /** Stands below the chart of a person whom the service sent. */
  tstNote?: string
}

export const FAMOUS: readonly FamousEntry[] = readPeople(text)

function readPeople(lines: string): FamousEntry[] {
  const people: FamousEntry[] = []
  let cat = ''
  for (const line of lines.split('\n')) {
    if (line.startsWith('## ')) cat = line.slice(3)
    else if (line && !line.startsWith('#')) people.push(readPerson(line, cat))
  }
  return people
}

function readPerson(line: string, cat: string): FamousEntry {
  const [name, name_en, sex, born, time, place, place_en, degrees, hours, brief, brief_en] = line.split('|')
  const [y, m, d] = born!.split('-').map(Number) as [number, number, number]
  const [clock, timeConf = '缺'] = time!.split(' ')
  const [hour, minute] = clock ? (clock.split(':').map(Number) as [number, number]) : [-1, 0]
  const south = degrees!.endsWith('S')
  const [offset, zone = ''] = hours!.split(' ')
  const [standard, summer] = offset!.split('+')
  return {
    name: name!,
    name_en,
    gender: sex === 'm' ? 1 : 0,
    y,
    m,
    d,
    hour,
    minute,
    timeConf,
    place: place!,
    place_en,
    pl: [place, degrees!.replace('S', ''), standard, south ? 1 : 0, zone].join('|'),
    dst: summer === '1',
    cat,
    brief: brief!,
    brief_en,
    ...(south && { south }),
  }
}
