/** The picture before it is sent: over the page, with what can be done with it. */
import { actions } from '../../base/actions.ts'
import { all, markPressed } from '../../base/dom.ts'
import { guard } from '../../base/guard.ts'
import { html, type Markup } from '../../base/html.ts'
import { pause } from '../../base/pause.ts'
import { qnT } from '../../i18n/lang.ts'
import { isNativeApp } from '../bridge.ts'
import { cover } from '../cover.ts'
import { shareService } from '../sharing/share_links.ts'
import { appToast } from '../toast.ts'
import { disarm, pictureCanvas, qwPosterArm, setPosterContext, setShareText, whenEncoded } from './armed.ts'
import { drawForScreen } from './drawing.ts'
import { dailyPosterSave, dailyPosterShare, qwPosterShareNow } from './share.ts'
import './preview.css'

/** The file's name, the share sheet's title, and a text that goes along. */
export interface PosterNames {
  name?: string
  shareTitle?: string
  shareText?: string
}

export interface PosterOptions extends PosterNames {
  kind?: string
  target?: string
  /** A row of other versions to choose from: buttons in a `dp-tpl`, the present one `on`. */
  chips?: Markup
  /** What to think of before the picture leaves. */
  caution?: string
  /** Shares by the phone's own sheet where there is one. */
  share?: boolean
}

const preview = cover('dp-ov')

/** A finished picture, or what draws it: then it is there sooner. */
type Picture = HTMLCanvasElement | (() => HTMLCanvasElement)

/** Says that a picture could not be made. */
export function posterFailed(): void {
  appToast(qnT('海报生成失败，请重试', 'Poster failed — please try again'))
}

/** Shows a picture. */
export function qwOpenPosterModal(picture: Picture, options: PosterOptions = {}): void {
  const { kind = '', target = '', chips, caution, share } = options
  const first = firstSight(picture)
  setPosterContext(kind, target)
  if (kind) guard('share log', () => shareService.shareLog('create', kind, target))
  preview.show(
    html`<div class="dp-wrap" data-kind="${kind}" role="dialog" aria-modal="true" aria-label="${qnT('海报预览', 'Poster preview')}" tabindex="-1">
<div class="dp-pic"></div>
${chips}
<p class="dp-hint">${caution && html`<b>${caution}</b><br>`}${hint()}</p>
<div class="dp-btns"><button class="primary" data-tap="dailyPosterSave">${qnT('保存图片', 'Save Image')}</button>
${(share || 'share' in navigator) && html`<button data-tap="${share ? 'qwPosterShareNow' : 'dailyPosterShare'}">${qnT('分享给朋友', 'Share')}</button>`}
<button class="close" data-tap="dailyPosterClose">${qnT('关闭', 'Close')}</button></div></div>`,
    '.dp-wrap',
  )
  paint(picture, first, options)
}

/** Puts another version of the picture into the open preview, and marks its chip (`data-t`). */
export function showVersion(picture: Picture, chip: string, names: PosterNames): void {
  const first = firstSight(picture)
  for (const button of all('#dp-ov [data-t]')) markPressed(button, button.dataset.t === chip)
  paint(picture, first, names)
}

/** As sharp as the screen shows it. */
const firstSight = (picture: Picture) => (typeof picture === 'function' ? drawForScreen(picture) : picture)

/** So long it takes the preview to come; more work would hold it up. */
const FADES = 320

/** Counts what was painted: what is late is not shown any more. */
let turn = 0

/** Paints what can be seen at once. What is saved and sent follows: as an image, so that a long press saves it too. */
function paint(picture: Picture, first: HTMLCanvasElement, { name, shareTitle, shareText }: PosterNames): void {
  const mine = ++turn
  const put = (shown: HTMLElement) => {
    shown.className = 'dp-img'
    const frame = document.querySelector('#dp-ov .dp-pic')
    if (frame) frame.textContent = ''
    frame?.append(shown)
  }
  const arm = () => {
    if (mine !== turn) return
    const canvas = typeof picture === 'function' ? picture() : picture
    if (canvas !== pictureCanvas) {
      qwPosterArm(canvas, name, shareTitle)
      setShareText(shareText ?? '')
    }
    void whenEncoded.then(async file => {
      const image = file && (await imageOf(file))
      if (image && mine === turn) put(image)
    })
  }
  first.setAttribute('role', 'img')
  first.setAttribute('aria-label', qnT('海报预览', 'Poster preview'))
  put(first)
  if (first === picture) arm()
  else disarm(pause(FADES).then(arm))
}

async function imageOf(file: File): Promise<HTMLImageElement | null> {
  const image = new Image()
  image.alt = qnT('海报预览', 'Poster preview')
  image.src = await new Promise<string>(done => {
    const reader = new FileReader()
    reader.onload = () => done(String(reader.result))
    reader.readAsDataURL(file)
  })
  return image.decode().then(
    () => image,
    () => null,
  )
}

/** Hides the preview. The picture can still be saved and shared. */
const dailyPosterClose = preview.close

function hint(): string {
  return isNativeApp()
    ? qnT('点「保存图片」后，在分享面板选「存储图像」', 'Tap "Save Image", then choose "Save Image" in the share sheet')
    : qnT('长按图片可直接保存到相册', 'Long-press the image to save it')
}

actions('tap', { dailyPosterSave, dailyPosterShare, qwPosterShareNow, dailyPosterClose })
// its code, and often its words, name whoever was signed in
window.addEventListener('qw:auth', dailyPosterClose)
