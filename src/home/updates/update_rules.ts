/** Whether a version of the app is to be updated. */
import type { AppRelease } from '../../cloud/release_config.ts'
import type { Lang } from '../../i18n/lang.ts'
import { qwIsAiText } from '../../notices/texts.ts'

export interface UpdateDecision {
  kind: 'none' | 'latest' | 'update' | 'force'
  latest: string
  url: string
  notes: string
  /** The oldest version that still works. */
  min: string
}

/** Compares dotted versions: 1, -1 or 0. What is missing or no number counts as 0. */
export function qwVerCmp(a: unknown, b: unknown): number {
  const [left, right] = [a, b].map(version =>
    String(version ?? '')
      .trim()
      .replace(/^v/i, '')
      .split('.')
      .map(part => Number.parseInt(part, 10) || 0),
  ) as [number[], number[]]
  for (let i = 0; i < Math.max(left.length, right.length); i++) {
    const difference = (left[i] ?? 0) - (right[i] ?? 0)
    if (difference) return difference > 0 ? 1 : -1
  }
  return 0
}

/** What is to be done with version `current`. The notes are in the language or not there; traditional pages convert. */
export function qwUpdDecide(
  current: string,
  release: Partial<AppRelease> | null | undefined,
  lang: Lang,
): UpdateDecision {
  if (!release) return { kind: 'none', latest: '', url: '', notes: '', min: '' }
  const { latest = '', minVer: min = '', url = '', notes = '', notesTw = '', notesEn = '' } = release
  const rest = { url, notes: lang === 'en' ? notesEn : (lang === 'tw' && notesTw) || notes, min }
  if (min && qwVerCmp(current, min) < 0) {
    return { kind: 'force', latest: latest && qwVerCmp(latest, min) >= 0 ? latest : min, ...rest }
  }
  if (latest && qwVerCmp(current, latest) < 0) return { kind: 'update', latest, ...rest }
  return { kind: latest || min ? 'latest' : 'none', latest: latest || min, ...rest }
}

/** The notes without the lines that speak of the assistant, for those who do not have it. */
export function withoutAi(notes: string): string {
  const lines = notes.split(/\r?\n/).filter(line => !qwIsAiText(line))
  return lines.join('\n').trim()
}
