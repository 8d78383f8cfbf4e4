/** The picture that is saved and shared: one at a time, with its names and, soon after, its file. */
import { qwBN } from '../../i18n/brand.ts'

export let pictureCanvas: HTMLCanvasElement | null = null
/** Without extension. */
export let pictureName = ''
export let pictureTitle = ''
/** Ready-made, because a share sheet opens only as long as the tap is fresh; null while it is being encoded. */
export let pictureFile: File | null = null
/** The same as it will be; null when the picture cannot be encoded. */
export let whenEncoded: Promise<File | null> = Promise.resolve(null)
/** Goes with the picture when it is shared. */
export let pictureText = ''

/** Whose picture it is: "daily", "jieqi" and the like, and which of them. */
export let pictureOf = { kind: '', target: '' }

/** Counts the pictures: only the last one's file is kept. */
let arming = 0

/** Makes a finished picture the one that is saved and shared. */
export function qwPosterArm(canvas: HTMLCanvasElement, name?: string, title?: string): void {
  pictureCanvas = canvas
  pictureName = qwBN(name || pictureName || '青梧道-今日一签')
  pictureTitle = qwBN(title || pictureTitle || '青梧道 · 今日一签')
  pictureFile = null
  pictureText = ''
  const turn = ++arming
  whenEncoded = pngFile(canvas, `${pictureName}.png`).catch(() => null)
  void whenEncoded.then(file => {
    if (turn === arming) pictureFile = file
  })
}

/** Settles when the picture that is shown can be saved and sent. */
export let whenArmed: Promise<unknown> = Promise.resolve()

/** Another picture is on its way. */
export function disarm(until: Promise<unknown>): void {
  pictureCanvas = pictureFile = null
  whenArmed = until.catch(() => {})
}

export function setShareText(text: string): void {
  pictureText = text
}

export function setPosterContext(kind = '', target = ''): void {
  pictureOf = { kind, target }
}

/** The picture as a PNG file. */
export async function pngFile(canvas: HTMLCanvasElement, name: string): Promise<File> {
  const blob = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/png'))
  if (!blob) throw new Error('the picture could not be encoded')
  return new File([blob], name, { type: 'image/png' })
}
