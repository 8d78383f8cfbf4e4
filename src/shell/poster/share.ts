/**
 * Saving and sharing the picture. The native shell writes it to a file of its own and opens the phone's share sheet,
 * which also saves; a browser has its share sheet or a download.
 */
import { guard } from '../../base/guard.ts'
import { ppDateStamp } from '../../calendar/date_text.ts'
import { qwBN } from '../../i18n/brand.ts'
import { qnT, qwL3 } from '../../i18n/lang.ts'
import { downloadFile } from '../download.ts'
import { fileToShare, type Shared, shareNatively } from '../native_share.ts'
import { qwTrack } from '../ports.ts'
import { shareService } from '../sharing/share_links.ts'
import { appToast } from '../toast.ts'
import {
  pictureCanvas,
  pictureFile,
  pictureName,
  pictureOf,
  pictureText,
  pictureTitle,
  pngFile,
  whenArmed,
} from './armed.ts'

/** Keeps the picture on the device. */
export async function dailyPosterSave(): Promise<void> {
  await whenArmed
  const canvas = pictureCanvas
  if (!canvas) return
  const how = await savePicture(canvas, `${pictureName}-${ppDateStamp()}.png`, pictureTitle)
  if (how === 'failed') appToast(qnT('请长按图片保存到相册', 'Long-press the image to save it to Photos'))
  if (how === 'downloading') {
    appToast(
      qnT('已开始保存；若未生效，长按图片保存即可', 'Saving started; if nothing happens, long-press the image to save'),
    )
  }
  if (how === 'done' || how === 'downloading') count('save', 'daily_poster_save', pictureOf)
}

/** Saves any picture under a name: by the phone's share sheet in the native app, else as a download. */
export async function savePicture(
  canvas: HTMLCanvasElement,
  name: string,
  title: string,
): Promise<'done' | 'closed' | 'downloading' | 'failed'> {
  const words = qwPosterShareOpts({ title, dialogTitle: qwL3('保存 / 分享', 'Save / Share') })
  const answer = await shareSheet(canvas, name, words)
  if (answer !== 'failed') return answer
  try {
    downloadFile((canvas === pictureCanvas && pictureFile) || (await pngFile(canvas, name)), name)
    return 'downloading'
  } catch {
    return 'failed'
  }
}

/** Hands the picture to the browser's share sheet; what cannot be shared is offered as text, or saved. */
export async function dailyPosterShare(): Promise<void> {
  await whenArmed
  const canvas = pictureCanvas
  if (!canvas) return
  const shared = () => count('share', 'daily_poster_share', pictureOf)
  try {
    const file = pictureFile ?? (await pngFile(canvas, `${pictureName}.png`))
    if (accepts(file)) {
      navigator.share(qwPosterShareOpts({ files: [file], title: pictureTitle })).catch(error => {
        if (!isAbort(error)) appToast(SHEET_FAILED())
      })
    } else if ('share' in navigator) {
      const text = pictureText || qwBN(qwL3('来「青梧道」，识本心', 'Come to QingWu Dao and know your own heart'))
      navigator.share({ title: pictureTitle, text }).catch(() => {})
    } else {
      await dailyPosterSave()
    }
    shared()
  } catch {
    await dailyPosterSave()
  }
}

const SHEET_FAILED = () =>
  qnT(
    '未能调起分享，可点「保存图片」或长按图片',
    "Couldn't open the share sheet; tap Save Image or long-press the image",
  )

export interface ShareOptions {
  kind?: string
  target?: string
  /** Takes over where nothing can be shared. */
  fallback?: () => unknown
}

/** Shares a picture, in the native app by the phone's own sheet. */
export async function qwPosterShareCanvas(canvas: HTMLCanvasElement, options: ShareOptions = {}): Promise<void> {
  const { kind = '', target = '', fallback } = options
  const title = pictureTitle || qwBN('青梧道 · 邀请海报')
  const name = `${pictureName || qwBN('青梧道-邀请海报')}.png`
  const shared = () => count('share', `poster_share_${kind || 'x'}`, { kind, target })
  const answer = await shareSheet(canvas, name, { title, dialogTitle: qwL3('分享海报', 'Share poster') })
  if (answer === 'done') shared()
  if (answer !== 'failed') return
  try {
    const file = (canvas === pictureCanvas && pictureFile) || (await pngFile(canvas, name))
    if (accepts(file)) {
      await navigator.share({ files: [file], title })
      return shared()
    }
  } catch (error) {
    if (isAbort(error)) return
  }
  if (fallback) guard('share', fallback)
  else {
    const words = qnT(
      '当前环境调不起分享，请长按图片保存后发给朋友',
      "Sharing isn't available here — long-press the image to save it, then send it",
    )
    appToast(words, 3200)
  }
}

/** The same for the picture in the preview. */
export async function qwPosterShareNow(): Promise<void> {
  await whenArmed
  if (pictureCanvas) await qwPosterShareCanvas(pictureCanvas, pictureOf)
}

/** A request for a share sheet, with the picture's own words where it has any. */
function qwPosterShareOpts<T extends object>(options: T): T & { text?: string } {
  return pictureText ? { ...options, text: pictureText } : options
}

/** By the phone's share sheet. */
function shareSheet(canvas: HTMLCanvasElement, name: string, words: object): Promise<Shared> {
  return shareNatively(words, () => fileToShare(name, canvas.toDataURL('image/png').split(',')[1]!))
}

const accepts = (file: File) => 'share' in navigator && !!navigator.canShare?.({ files: [file] })
const isAbort = (error: unknown) => (error as Error | null)?.name === 'AbortError'

function count(event: 'save' | 'share', feature: string, { kind, target }: { kind: string; target: string }): void {
  if (kind) guard('share log', () => shareService.shareLog(event, kind, target))
  guard('usage', () => qwTrack.feature(feature))
}
