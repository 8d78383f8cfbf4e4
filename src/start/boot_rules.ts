/** What the script in the page's head decides, as functions of what is stored on the device. */
import { asRecord } from '../base/storage.ts'

/** The value of `data-theme`, or '' when the page follows the system. */
export function startTheme(theme: string | null, palette: string | null): string {
  if (palette === 'jieqi') return ''
  if (theme === 'qing') return 'paper'
  return theme === 'paper' || theme === 'dark' ? theme : ''
}

/** The classes that hide home after a reload for another language, until the screen that was open is back. */
export function veilOf(record: unknown, app: boolean, now: number): string[] {
  const { id, t } = asRecord(record)
  if (!(now - Number(t) < 60_000)) return []
  if (id === 'screen-me' && app) return ['qw-lr', 'qw-lr-me']
  return id === 'screen-cover' ? ['qw-lr'] : []
}

/** The language in which a friend's link was read. */
export function langOfLink(search: string): string | undefined {
  return /[?&]lang=(tw|en)\b/.exec(search)?.[1]
}
