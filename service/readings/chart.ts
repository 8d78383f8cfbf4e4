/** Reads the chart that a reading is to be written from. It comes from a device, and its texts end up in markup. */
import { asRecord } from '../../src/base/storage.ts'
import { isBranch, isStem } from '../../src/calendar/ganzhi.ts'
import type { FamousMatch, LuckEntry, ReadingInput } from '../../src/reading/input.ts'
import { type Field, line } from '../http/fields.ts'
import { refuse } from '../http/refusal.ts'

const LUCK_MOST = 24
const FAMOUS_MOST = 6

const bad = () => refuse(400, 'bad_chart', '这张盘读不出来 · This chart cannot be read')

function sign(value: unknown, known: (text: string) => boolean): string {
  if (typeof value !== 'string' || !known(value)) throw bad()
  return value
}

function whole(value: unknown, from: number, to: number): number {
  if (!Number.isInteger(value) || Number(value) < from || Number(value) > to) throw bad()
  return Number(value)
}

const listOf = <T>(value: unknown, read: (entry: unknown) => T, most = Infinity): T[] =>
  (Array.isArray(value) ? value : []).slice(0, most).map(read)

export const readingChart: Field<ReadingInput> = value => {
  const sent = asRecord(value)
  const hu = sent.hu === true
  const gans = listOf(sent.gans, stem => sign(stem, isStem))
  const zhis = listOf(sent.zhis, branch => sign(branch, isBranch))
  if (gans.length !== (hu ? 3 : 4) || zhis.length !== gans.length) throw bad()
  return {
    gans,
    zhis,
    hu,
    dayGan: gans[2]!,
    name: line(60)(sent.name, 'name'),
    gender: sent.gender === 1 ? 1 : 0,
    birthYear: sent.birthYear === null ? null : whole(sent.birthYear, -9999, 9999),
    ...(sent.grown === true && { grown: true }),
    year: whole(sent.year, 1900, 9999),
    lnGan: sign(sent.lnGan, isStem),
    lnZhi: sign(sent.lnZhi, isBranch),
    daYun: listOf(sent.daYun, luckPillar, LUCK_MOST),
    showAnhe: sent.showAnhe === true,
    famousMatch: sent.famousMatch ? listOf(sent.famousMatch, famousPerson, FAMOUS_MOST) : null,
    jieqi: line(4)(sent.jieqi, 'jieqi'),
    ...(sent.lang === 'en' && { lang: 'en' }),
  }
}

function luckPillar(value: unknown): LuckEntry {
  const { gz, startAge, startYear } = asRecord(value)
  const [stem, branch] = String(gz)
  return {
    gz: sign(stem, isStem) + sign(branch, isBranch),
    startAge: whole(startAge, 0, 999),
    startYear: whole(startYear, -9999, 99_999),
  }
}

function famousPerson(value: unknown): FamousMatch {
  const { name, brief, cat, sameTime, bazi } = asRecord(value)
  return {
    name: line(40)(name, 'name'),
    brief: line(200)(brief, 'brief'),
    cat: line(40)(cat, 'cat'),
    sameTime: sameTime === true,
    bazi: line(40)(bazi, 'bazi'),
  }
}
