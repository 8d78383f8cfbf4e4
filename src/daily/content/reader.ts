/** The reading screen: one line or term in full, the ones beside it, and what was saved of them. */
import { ppStoreWarn } from '../../archive/store_warning.ts'
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { setHtml } from '../../base/html.ts'
import { loadOnce } from '../../base/load_once.ts'
import { QC } from '../../cloud/qc.ts'
import type { ContentKind } from '../../cloud/wire.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { drawOldLine } from '../../learn/library/old_lines.ts'
import { noteHere } from '../../shell/back_stack.ts'
import { qwCopyText } from '../../shell/copy.ts'
import { offToast } from '../../shell/off_toast.ts'
import { asMeant, notLoaded, partSoon } from '../../shell/part.ts'
import { modules } from '../../shell/ports.ts'
import { activeScreen, show } from '../../shell/screens.ts'
import { appToast } from '../../shell/toast.ts'
import { renderCrumbs } from '../../shell/top_bar.ts'
import { detailHtml } from './detail.ts'
import { type Favourite, favs, isFav, setFav } from './favourites.ts'
import type { ContentEntry } from './items.ts'
import { startReading, used } from './reading_time.ts'
import { caption, linkSoon } from './share_text.ts'
import { cur, SCREEN, setCur } from './state.ts'
import { askAt, askItem, loadSeeds, refresh, seedAt, seedIndex, today } from './today.ts'

const loadPoster = loadOnce(() => import('./poster.ts'))

/** What is saved of the kinds that are on, as far as its words are there. */
const shownFavs = (): Favourite[] => favs().filter(({ k, s }) => s && !modules.qwModOff(k))

let favOpen = false

/** Draws the item on the screen. A button that was just used keeps the focus. */
export function render(): void {
  const body = byId('ct-body')
  if (!body || !cur?.item) return
  const { tap, step } = (document.activeElement as HTMLElement | null)?.dataset ?? {}
  const saved = isFav(cur.k, cur.item.id)
  body.style.paddingBottom = ''
  setHtml(body, detailHtml(cur, { saved, favourites: shownFavs(), open: favOpen }))
  const line = byId('ct-line')
  if (line) drawOldLine(line, cur.item.text!, 2.3)
  const again = tap && body.querySelector<HTMLElement>(`[data-tap="${tap}"]${step ? `[data-step="${step}"]` : ''}`)
  if (again) again.focus({ preventScroll: true })
}

/** Opens an item. Going from one to the next is no step of the way back. */
function openEntry(entry: ContentEntry | null, src: string): void {
  if (!entry?.item) return
  if (offToast(entry.k)) return
  setCur(entry)
  if (activeScreen() === SCREEN) {
    renderCrumbs(SCREEN)
    render()
    noteHere(SCREEN)
    window.scrollTo(0, 0)
  } else {
    // the screen is drawn as it is shown
    show(SCREEN)
  }
  used('content_open', entry, src)
  startReading(entry)
  void linkSoon(entry.item)
  partSoon(loadPoster)
  partSoon(loadSeeds)
}

/** Opens today's item. A newer one from the service takes its place, unless the user has gone on meanwhile. */
export async function open(k: ContentKind, src = 'home'): Promise<void> {
  if (!today(k).item) await loadSeeds().catch(notLoaded)
  const entry = today(k)
  openEntry(entry, src)
  if (!entry.item || entry.from === 'net' || !QC.base) return
  await refresh(k, true)
  const newer = today(k)
  const still = activeScreen() === SCREEN && cur?.k === k && cur.from !== 'net' && cur.item?.id === entry.item.id
  if (newer.from === 'net' && still) openEntry(newer, src)
}

const seedOf = (k: ContentKind, id: string) => {
  const place = id.includes('-seed-') ? seedIndex(k, id) : -1
  return place < 0 ? null : seedAt(k, place)
}

/** Opens the item of a shared link; one that nobody knows any more gives way to today's. */
export async function openById(k: ContentKind, given: string, src?: string): Promise<void> {
  const id = given
    .toLowerCase()
    .replace(/[^a-z0-9-]/g, '')
    .slice(0, 40)
  if (id.includes('-seed-')) await loadSeeds().catch(() => {})
  const seed = seedOf(k, id)
  const found = seed || !id ? null : await askItem(k, id)
  if (seed) openEntry(seed, src ?? 'share')
  else if (found) openEntry({ k, pos: found.pos, n: found.n, item: found.item, from: 'net' }, src ?? 'share')
  else await open(k, src)
}

let stepping = false

/** The next item (1) or the one before (-1): of the service's where the present one is from there, else of the app's own. */
async function go(step: 1 | -1): Promise<void> {
  const entry = cur
  if (!entry?.item || stepping) return
  stepping = true
  const next = (entry.from === 'net' && (await netBeside(entry, step))) || (await seedBeside(entry, step))
  stepping = false
  if (cur !== entry || activeScreen() !== SCREEN) return
  holdButtons(() => openEntry(next, step < 0 ? 'prev' : 'next'))
}

const buttons = () => document.querySelector<HTMLElement>('#ct-body .ct-acts')
const buttonsAt = () => buttons()?.getBoundingClientRect().top ?? 0

/**
 * Draws the page anew under the thumb of somebody who goes on tapping there: below a shorter text the buttons keep their
 * place, and for one that is a little longer the page moves up. A long one is read from its beginning.
 */
function holdButtons(draw: () => void): void {
  const at = buttonsAt()
  draw()
  const row = buttons()
  const lower = buttonsAt() - at
  if (!row || lower > window.innerHeight / 5) return
  if (lower < 0) {
    row.style.marginTop = `${Number.parseFloat(getComputedStyle(row).marginTop) - lower}px`
    return
  }
  // the browser would cut off what is less than a pixel
  const up = Math.round(lower)
  const { style } = row.parentElement!
  // a page that ends above the window's edge does not tell by how much
  style.paddingBottom = `${window.innerHeight}px`
  const below = document.documentElement.scrollHeight - window.innerHeight - window.scrollY - up
  style.paddingBottom = `${Math.max(0, window.innerHeight - below)}px`
  window.scrollBy(0, up)
}

async function netBeside({ k, pos, item }: ContentEntry, step: number): Promise<ContentEntry | null> {
  const at = pos >= 0 ? pos : (await askItem(k, item!.id))?.pos
  const found = at === undefined ? null : await askAt(k, at + step)
  return found && { k, pos: found.pos, n: found.n, item: found.item, from: 'net' }
}

async function seedBeside({ k, pos, item, from }: ContentEntry, step: number): Promise<ContentEntry | null> {
  await loadSeeds().catch(notLoaded)
  const place = from === 'seed' ? pos : seedIndex(k, item!.id)
  const base = place < 0 ? (seedAt(k)?.pos ?? 0) : place
  return seedAt(k, base + step)
}

/** Does what the button says, whatever another tab has saved since. */
function fav(button: HTMLElement): void {
  if (!cur?.item) return
  const saves = button.getAttribute('aria-pressed') !== 'true'
  if (!setFav(cur.k, cur.item, saves)) ppStoreWarn()
  else {
    used('content_fav', cur, 'detail', { bkt: saves ? 'on' : 'un' })
    appToast(saves ? qnT('已收藏', 'Saved') : qnT('已取消收藏', 'Removed from saved'))
  }
  holdButtons(render)
}

async function openFav(place: number): Promise<void> {
  const entry = shownFavs()[place]
  if (!entry?.s) return
  if (!QC.base) await loadSeeds().catch(() => {})
  const seed = QC.base ? null : seedOf(entry.k, entry.id)
  openEntry(seed ?? { k: entry.k, pos: -1, n: 0, item: entry.s, from: 'net' }, 'fav')
}

/** Shares the item as a picture; where the part for that cannot be had, its text is copied. */
async function share(): Promise<void> {
  const entry = cur
  if (!entry?.item) return
  const isMeant = asMeant()
  const poster = await loadPoster().catch(() => null)
  if (!isMeant()) return
  if (!poster) copyText(entry)
  else if (await poster.qwContentPoster(entry.k, entry.item)) used('content_share', entry, 'detail')
}

function copyText(entry: ContentEntry | null): void {
  if (!entry?.item) return
  used('content_share', entry, 'text')
  qwCopyText(caption(entry.k, entry.item))
}

actions('tap', {
  ctGo: ({ dataset }) => go(dataset.step === '-1' ? -1 : 1),
  ctFav: fav,
  ctShare: share,
  ctCopy: () => copyText(cur),
  ctFavList() {
    favOpen = !favOpen
    holdButtons(render)
  },
  ctOpenFav: ({ dataset }) => openFav(Number(dataset.i)),
})

/** On pages that are not English, lines stand upright where the window has room for them. */
let width = window.innerWidth
window.addEventListener('resize', () => {
  if (window.innerWidth === width) return
  width = window.innerWidth
  if (activeScreen() === SCREEN && !qnEn()) render()
})
