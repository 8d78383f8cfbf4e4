/** The legal pages, shown inside the app over everything else. */
import { actions } from '../base/actions.ts'
import { byId, focusBack } from '../base/dom.ts'
import { guard } from '../base/guard.ts'
import { qwL3 } from '../i18n/lang.ts'
import { pushEntry, stepHere } from './back_stack.ts'
import { overlay } from './overlays.ts'

/** Whether the viewer's own history entry exists. */
export let qwDocPushed = false

/** What had the focus before the viewer. */
let before: Element | null = null

/** Shows a page of ours; false when the viewer is missing. */
export function qwDocOpen(path: string): boolean {
  const [viewer, title] = [byId('qw-doc'), byId('qw-doc-title')]
  if (!viewer || !title) return false
  const frame = byId<HTMLIFrameElement>('qw-doc-frame') ?? document.createElement('iframe')
  frame.id = 'qw-doc-frame'
  if (!frame.isConnected) viewer.append(frame)
  const name = (page: string) => {
    title.textContent = frame.title = titleOf(page)
  }
  name(path)
  frame.onload = () => guard('legal page', () => follow(frame.contentWindow!, name))
  load(frame, inApp(path))
  if (!viewer.classList.contains('show')) before = document.activeElement
  viewer.classList.add('show')
  document.body.style.overflow = 'hidden'
  viewer.focus({ preventScroll: true })
  if (!qwDocPushed) {
    const screen = document.querySelector('.screen.active')?.id ?? 'screen-cover'
    pushEntry(stepHere(screen))
    qwDocPushed = true
  }
  return true
}

/** Closes the viewer: by a step back over its own history entry, or at once when `force` is set. */
function qwDocClose(force = false): void {
  if (qwDocPushed && !force) {
    history.back()
    return
  }
  qwDocPushed = false
  byId('qw-doc')?.classList.remove('show')
  document.body.style.overflow = ''
  // Chromium would move the frame, too, at later steps in its history, and lose count of them
  byId('qw-doc-frame')?.remove()
  focusBack(before)
  before = null
}

/** A link in one page may lead to the other; and keys pressed in the page do not reach ours. */
function follow(page: Window, name: (page: string) => void): void {
  name(page.location.pathname)
  page.addEventListener('keydown', event => event.key === 'Escape' && qwDocClose())
}

function titleOf(path: string): string {
  if (path.includes('privacy')) return qwL3('隐私政策', 'Privacy Policy')
  return path.includes('terms') ? qwL3('用户协议', 'Terms of Use') : ''
}

/** The address with the mark that makes the page leave out its own title; a fragment stays at the end. */
function inApp(path: string): string {
  const [address = '', fragment] = path.split('#')
  return `${address}${address.includes('?') ? '&' : '?'}inapp=1${fragment ? `#${fragment}` : ''}`
}

/** Replaces the frame's address: setting `src` would add a history entry, and with it a dead step back. */
function load(frame: HTMLIFrameElement, address: string): void {
  frame.contentWindow?.location.replace(new URL(address, location.href).href)
}

overlay({ id: 'qw-doc', close: () => qwDocClose(), leave: () => qwDocClose(true) })
actions('tap', { docClose: () => qwDocClose() })
