/** What the deep reading says of a stem, a ten god, a year: the texts in `wording/`, sent with each reading. */
import { readWording, type Wording, type WordingFiles, type WordingLanguage } from '../../src/reading/wording.ts'
import branches from './wording/branches.txt?raw'
import dayPillars from './wording/day_pillars.txt?raw'
import elements from './wording/elements.txt?raw'
import endings from './wording/endings.txt?raw'
import openings from './wording/openings.txt?raw'
import personas from './wording/personas.txt?raw'
import stems from './wording/stems.txt?raw'
import tenGods from './wording/ten_gods.txt?raw'
import years from './wording/years.txt?raw'

export const WORDING_FILES: WordingFiles = {
  openings,
  stems,
  branches,
  dayPillars,
  elements,
  tenGods,
  personas,
  years,
  endings,
}

/** The tables for a chart, by its pillars as one text. */
export const wordingFor = (pillars: string, language?: WordingLanguage): Wording =>
  readWording(WORDING_FILES, pillars, language)
