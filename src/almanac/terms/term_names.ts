/** What a solar term is called on the page, in the hemisphere and language of the reader. */
import { jqDisp, type SolarTermEntry, type TermReading } from '../../calendar/terms.ts'
import { termZone } from '../../engine/term_zone.ts'
import { qnT } from '../../i18n/lang.ts'

export interface TermNames extends TermReading {
  /** The name in the page's language. */
  label: string
  /** Which term the other hemisphere has at the moment, long and short. */
  otherTag: string
  otherShort: string
}

/** The term as the given hemisphere names it; by default that of the terms' zone. */
export function termNames(term: SolarTermEntry, south: boolean = termZone().south): TermNames {
  const reading = jqDisp(term, south)
  const [there, letter] = south ? [qnT('北半球', 'N. Hemisphere'), 'N'] : [qnT('南半球', 'S. Hemisphere'), 'S']
  const other = qnT(`${reading.other}时节`, reading.otherEn)
  return {
    ...reading,
    label: qnT(reading.name, reading.en),
    otherTag: `${there} · ${other}`,
    otherShort: `${qnT(there, letter)} · ${other}`,
  }
}
