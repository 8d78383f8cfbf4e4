/** The picture that is saved and shared: one at a time, with its names and, soon after, its file. */
import { qwBN } from '../../i18n/brand.ts'

export let _dailyCv: HTMLCanvasElement | null = null
/** Without extension. */
export let _dailyFileName = ''
export let _dailyShareTitle = ''
/** Ready-made, because a share sheet opens only as long as the tap is fresh; null while it is being encoded. */
export let _dailyFile: File | null = null
/** The same as it will be; null when the picture cannot be encoded. */
export let whenEncoded: Promise<File | null> = Promise.resolve(null)
/** Goes with the picture when it is shared. */
export let _dailyShareText = ''

/** Whose picture it is: "daily", "jieqi" and the like, and which of them. */
export let _dpCtx = { kind: '', target: '' }

/** Counts the pictures: only the last one's file is kept. */
let arming = 0

/** Makes a finished picture the one that is saved and shared. */
export function qwPosterArm(canvas: HTMLCanvasElement, name?: string, title?: string): void {
  _dailyCv = canvas
  _dailyFileName = qwBN(name || _dailyFileName || '青梧道-今日一签')
  _dailyShareTitle = qwBN(title || _dailyShareTitle || '青梧道 · 今日一签')
  _dailyFile = null
  _dailyShareText = ''
  const turn = ++arming
  whenEncoded = pngFile(canvas, `${_dailyFileName}.png`).catch(() => null)
  void whenEncoded.then(file => {
    if (turn === arming) _dailyFile = file
  })
}

/** Settles when the picture that is shown can be saved and sent. */
export let whenArmed: Promise<unknown> = Promise.resolve()

/** Another picture is on its way. */
export function disarm(until: Promise<unknown>): void {
  _dailyCv = _dailyFile = null
  whenArmed = until.catch(() => {})
}

export function setShareText(text: string): void {
  _dailyShareText = text
}

export function setPosterContext(kind = '', target = ''): void {
  _dpCtx = { kind, target }
}

/** The picture as a PNG file. */
export async function pngFile(canvas: HTMLCanvasElement, name: string): Promise<File> {
  const blob = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/png'))
  if (!blob) throw new Error('the picture could not be encoded')
  return new File([blob], name, { type: 'image/png' })
}
