/** The picture before it is sent: over the page, with what can be done with it. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html, type Markup, setHtml } from '../../base/html.ts'
import { qnT } from '../../i18n/lang.ts'
import { isNativeApp } from '../bridge.ts'
import { overlay } from '../overlays.ts'
import { shareService } from '../sharing/share_links.ts'
import { _dailyCv, qwPosterArm, setPosterContext } from './armed.ts'
import { dailyPosterSave, dailyPosterShare, qwPosterShareNow } from './share.ts'
import './preview.css'

export interface PosterOptions {
  kind?: string
  target?: string
  /** The file's name and the share sheet's title, for a picture that is not armed yet. */
  name?: string
  shareTitle?: string
  /** A row of other versions to choose from: buttons in a `dp-tpl`, the present one `on`. */
  chips?: Markup
  /** Shares by the phone's own sheet where there is one. */
  share?: boolean
}

/** What had the focus before. */
let before: Element | null = null

/** Shows a finished picture. */
export function qwOpenPosterModal(canvas: HTMLCanvasElement, options: PosterOptions = {}): void {
  const { kind = '', target = '', name, shareTitle, chips, share } = options
  if (canvas !== _dailyCv) qwPosterArm(canvas, name, shareTitle)
  setPosterContext(kind, target)
  if (kind) guard('share log', () => shareService.shareLog('create', kind, target))
  const cover = byId('dp-ov') ?? makeCover()
  setHtml(
    cover,
    html`<div class="dp-wrap" role="dialog" aria-modal="true" aria-label="${qnT('海报预览', 'Poster preview')}" tabindex="-1">
<img class="dp-img" src="${canvas.toDataURL('image/png')}" alt="${qnT('海报预览', 'Poster preview')}">
${chips}
<p class="dp-hint">${hint()}</p>
<div class="dp-btns"><button class="primary" data-tap="dailyPosterSave">${qnT('保存图片', 'Save Image')}</button>
${(share || 'share' in navigator) && html`<button data-tap="${share ? 'qwPosterShareNow' : 'dailyPosterShare'}">${qnT('分享给朋友', 'Share')}</button>`}
<button class="close" data-tap="dailyPosterClose">${qnT('关闭', 'Close')}</button></div></div>`,
  )
  let opens = !cover.classList.contains('show')
  if (opens) before = document.activeElement
  const show = () => {
    if (!opens) return
    opens = false
    cover.classList.add('show')
    cover.querySelector<HTMLElement>('.dp-wrap')?.focus({ preventScroll: true })
  }
  // a frame later, so that it fades in; a page in the background has no frames
  requestAnimationFrame(show)
  setTimeout(show, 150)
}

/** Hides the preview. The picture can still be saved and shared. */
export function dailyPosterClose(): void {
  const cover = byId('dp-ov')
  if (!cover?.classList.contains('show')) return
  cover.classList.remove('show')
  if (before instanceof HTMLElement && before.isConnected) before.focus({ preventScroll: true })
  before = null
}

function makeCover(): HTMLElement {
  const cover = document.createElement('div')
  cover.id = cover.className = 'dp-ov'
  cover.addEventListener('click', event => event.target === cover && dailyPosterClose())
  document.body.append(cover)
  return cover
}

function hint(): string {
  return isNativeApp()
    ? qnT('点「保存图片」后，在分享面板选「存储图像」', 'Tap "Save Image", then choose "Save Image" in the share sheet')
    : qnT('长按图片可直接保存到相册', 'Long-press the image to save it')
}

overlay({ id: 'dp-ov', close: dailyPosterClose })
actions('tap', { dailyPosterSave, dailyPosterShare, qwPosterShareNow, dailyPosterClose })
