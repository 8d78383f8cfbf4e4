/**
 * The English texts of the interface, loaded on English pages only. Each file beside this one holds an area: the exact
 * Chinese text of a text node, label or placeholder, without outer blanks, and its English.
 *
 *     export const home = { 首页: 'Home', '共 3 步': '3 steps' }
 *
 * One Chinese text has one English text on all screens. A new file is named in `AREAS`.
 */
import * as account from './account.ts'
import * as ai from './ai.ts'
import * as almanac from './almanac.ts'
import * as archive from './archive.ts'
import * as board from './board.ts'
import * as classics from './classics.ts'
import * as cloud from './cloud.ts'
import * as common from './common.ts'
import * as daily from './daily.ts'
import * as documents from './documents.ts'
import * as famous from './famous.ts'
import * as form from './form.ts'
import * as glossary from './glossary.ts'
import * as home from './home.ts'
import * as keep from './keep.ts'
import * as learn from './learn.ts'
import * as legal from './legal.ts'
import * as levels from './levels.ts'
import * as me from './me.ts'
import * as notices from './notices.ts'
import * as phone from './phone.ts'
import * as pillars from './pillars.ts'
import * as profiles from './profiles.ts'
import * as quiz from './quiz.ts'
import * as records from './records.ts'
import * as reports from './reports.ts'
import * as result from './result.ts'
import { byRule } from './rules.ts'
import * as shell from './shell.ts'
import * as stars from './stars.ts'
import * as start from './start.ts'
import * as terms from './terms.ts'
import * as wheel from './wheel.ts'

export { withDatesEn } from '../en_dates.ts'

type Area = Readonly<Record<string, Readonly<Record<string, string>>>>

export const AREAS: Readonly<Record<string, Area>> = {
  account,
  ai,
  almanac,
  archive,
  board,
  classics,
  cloud,
  common,
  daily,
  documents,
  famous,
  form,
  glossary,
  home,
  keep,
  learn,
  legal,
  levels,
  me,
  notices,
  phone,
  pillars,
  profiles,
  quiz,
  records,
  reports,
  result,
  shell,
  stars,
  start,
  terms,
  wheel,
}

/** English texts by the Chinese ones. */
export const ENGLISH = new Map<string, string>()
for (const area of Object.values(AREAS)) {
  for (const table of Object.values(area)) {
    for (const zh of Object.keys(table)) ENGLISH.set(zh, table[zh]!)
  }
}

/** The English of a text without outer blanks: as the tables have it, else by rule. */
export function toEnglish(zh: string): string | undefined {
  return ENGLISH.get(zh) ?? byRule(zh, ENGLISH)
}
