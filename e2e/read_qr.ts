/** Reads the QR code of a picture as a stranger's phone would: from the whole picture as it is sent. */
import jsQR from 'jsqr'
import type { Page } from 'playwright-core'

/** What the code in a picture (a canvas or an image) of the page says; undefined when no code is found. */
export async function readQr(page: Page, selector: string): Promise<string | undefined> {
  // the preview shows it in a smaller size first
  if (selector === '.dp-img') await page.waitForSelector('img.dp-img')
  const { width, height, grey } = await page.$eval(selector, async el => {
    const source = el as HTMLCanvasElement | HTMLImageElement
    if (source instanceof HTMLImageElement) await source.decode()
    const canvas = document.createElement('canvas')
    canvas.width = source instanceof HTMLImageElement ? source.naturalWidth : source.width
    canvas.height = source instanceof HTMLImageElement ? source.naturalHeight : source.height
    const ctx = canvas.getContext('2d')!
    ctx.drawImage(source, 0, 0)
    const { data } = ctx.getImageData(0, 0, canvas.width, canvas.height)
    let text = ''
    for (let i = 0; i < data.length; i += 4) {
      text += String.fromCharCode(Math.round(0.3 * data[i]! + 0.59 * data[i + 1]! + 0.11 * data[i + 2]!))
    }
    return { width: canvas.width, height: canvas.height, grey: btoa(text) }
  })
  const pixels = new Uint8ClampedArray(width * height * 4)
  Buffer.from(grey, 'base64').forEach((value, i) => void pixels.fill(value, 4 * i, 4 * i + 3))
  return jsQR(pixels, width, height)?.data
}
