/** Opening what lies outside the screens: the legal pages and links to other sites. */
import { actions } from '../base/actions.ts'
import { guard } from '../base/guard.ts'
import { isNativeApp } from './bridge.ts'
import { qwDocOpen } from './doc_viewer.ts'
import { QW_APP } from './mode.ts'

/** Opens a legal page, given by its relative address. */
function qwOpenDoc(address: string): void {
  if (QW_APP && guard('document viewer', () => qwDocOpen(address))) return
  if (isNativeApp() || !guard('new tab', () => window.open(address, '_blank'))) window.location.href = address
}

/** Whether a text is a link to another site that may be offered: https, with a host, and nothing that breaks out of markup. */
export function isOutsideLink(link: unknown): link is string {
  if (typeof link !== 'string' || !/^https:\/\/[^\s<>"'`\\]+$/i.test(link)) return false
  try {
    const { protocol, hostname } = new URL(link)
    return protocol === 'https:' && hostname !== ''
  } catch {
    return false
  }
}

/** Opens a link to another site; one that is not acceptable is ignored. */
export function qwOpenExt(link: unknown): void {
  if (!isOutsideLink(link)) return
  guard('outside link', () => {
    // the native shell hands such a navigation to the system
    if (isNativeApp()) window.location.href = link
    else window.open(link, '_blank', 'noopener')
  })
}

actions('tap', { openDoc: el => qwOpenDoc(el.dataset.doc ?? '') })
