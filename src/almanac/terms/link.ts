/** Addresses that name a solar term: `?jq=lichun&y=2026`, and the short links that are shared. */
import { jqSorted, jqYearTerms, QW_JQ_IDS, type SolarTermEntry, type TermId } from '../../calendar/terms.ts'
import { qwShareFallback, qwShareParams, qwShortUrl, qwShortUrlNow } from '../../shell/sharing/share_links.ts'

export interface TermLink {
  term: number
  year: number
}

/** The term that an address names, with its year: the given one, else that of its next occurrence. */
export function termLinkIn(search: string, now = Date.now()): TermLink | null {
  const id = /[?&]jq=([a-z]+)/.exec(search)?.[1]
  const term = QW_JQ_IDS.indexOf(id as TermId)
  if (term < 0) return null
  const given = Number(/[?&]y=(\d{4})\b/.exec(search)?.[1])
  if (given >= 1900 && given <= 2099) return { term, year: given }
  const year = new Date(now).getFullYear()
  const times = [...jqSorted(year - 1, year), ...jqYearTerms(year + 1)].filter(({ i }) => i === term)
  return { term, year: (times.find(({ ms }) => ms > now) ?? times[times.length - 1]!).y }
}

const paramsOf = ({ id, y }: SolarTermEntry) => qwShareParams({ jq: id, y })

/** Asks for the short link of a term, so that it is known when a picture is drawn. */
export function jqLinkSoon(term: SolarTermEntry): Promise<string> {
  return qwShortUrl('jq', paramsOf(term), '')
}

/** Where a term's picture leads: to the term, else to the user's own landing page. */
export function jqShareUrl(term: SolarTermEntry): string {
  return qwShortUrlNow('jq', paramsOf(term), qwShareFallback())
}
