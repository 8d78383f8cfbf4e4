/** The picture before it is sent: over the page, with what can be done with it. */
import { actions } from '../../base/actions.ts'
import { all, markPressed } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html, type Markup } from '../../base/html.ts'
import { qnT } from '../../i18n/lang.ts'
import { isNativeApp } from '../bridge.ts'
import { cover } from '../cover.ts'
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

const preview = cover('dp-ov')

/** Shows a finished picture. */
export function qwOpenPosterModal(canvas: HTMLCanvasElement, options: PosterOptions = {}): void {
  const { kind = '', target = '', name, shareTitle, chips, share } = options
  if (canvas !== _dailyCv) qwPosterArm(canvas, name, shareTitle)
  setPosterContext(kind, target)
  if (kind) guard('share log', () => shareService.shareLog('create', kind, target))
  preview.show(
    html`<div class="dp-wrap" role="dialog" aria-modal="true" aria-label="${qnT('海报预览', 'Poster preview')}" tabindex="-1">
<img class="dp-img" src="${canvas.toDataURL('image/png')}" alt="${qnT('海报预览', 'Poster preview')}">
${chips}
<p class="dp-hint">${hint()}</p>
<div class="dp-btns"><button class="primary" data-tap="dailyPosterSave">${qnT('保存图片', 'Save Image')}</button>
${(share || 'share' in navigator) && html`<button data-tap="${share ? 'qwPosterShareNow' : 'dailyPosterShare'}">${qnT('分享给朋友', 'Share')}</button>`}
<button class="close" data-tap="dailyPosterClose">${qnT('关闭', 'Close')}</button></div></div>`,
    '.dp-wrap',
  )
}

/** Puts another version of the picture into the open preview, and marks its chip (`data-t`). */
export function showVersion(canvas: HTMLCanvasElement, chip: string, name: string, title: string): void {
  qwPosterArm(canvas, name, title)
  const picture = document.querySelector<HTMLImageElement>('#dp-ov .dp-img')
  if (picture) picture.src = canvas.toDataURL('image/png')
  for (const button of all('#dp-ov [data-t]')) markPressed(button, button.dataset.t === chip)
}

/** Hides the preview. The picture can still be saved and shared. */
export const dailyPosterClose = preview.close

function hint(): string {
  return isNativeApp()
    ? qnT('点「保存图片」后，在分享面板选「存储图像」', 'Tap "Save Image", then choose "Save Image" in the share sheet')
    : qnT('长按图片可直接保存到相册', 'Long-press the image to save it')
}

actions('tap', { dailyPosterSave, dailyPosterShare, qwPosterShareNow, dailyPosterClose })
