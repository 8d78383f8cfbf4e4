/**
 * The Five Elements Guide as a PDF, on a phone four times slower than this machine: until it is there, and its size. Beside it
 * the same pages as the usual way makes them, which photographs the page (html2canvas) and puts the pictures into a file (jspdf).
 */
import { openPage, started } from '../../e2e/browser.ts'
import { savedChart } from '../../e2e/charts.ts'
import type { Result } from '../bench.ts'

const CHART = savedChart('c1', '欧阳若兰', { gender: 0, y: 1988, m: 10, d: 23, mi: 15 })

interface Usual {
  html2canvas(el: Element, options: object): Promise<HTMLCanvasElement>
  jspdf: {
    jsPDF: new (options: object) => { addPage(): void; addImage(...image: unknown[]): void; output(as: string): Blob }
  }
  made?: { at: number; size: number }
  __qwPdfHook(file: Blob): void
}

export async function bench(): Promise<Result[]> {
  const page = await openPage({ path: '?app=1', slow: 4, storage: { qingwu_charts: [CHART], qw_pdf_mode: 'file' } })
  await started(page)
  await page.evaluate(() => {
    const win = window as unknown as Usual
    win.__qwPdfHook = file => (win.made = { at: performance.now(), size: file.size })
    const open = Object.assign(document.createElement('button'), { hidden: true })
    Object.assign(open.dataset, { tap: 'openRecent', id: 'c1' })
    document.body.append(open)
    open.click()
  })
  const button = page.locator('[data-tap="ppExportReport"]')
  await button.waitFor()
  const made = async () => {
    const from = await page.evaluate(() => {
      const at = performance.now()
      document.querySelector<HTMLElement>('[data-tap="ppExportReport"]')!.click()
      return at
    })
    const file = await page.waitForFunction(() => (window as unknown as Usual).made, undefined, { timeout: 60_000 })
    const { at, size } = (await file.jsonValue())!
    await page.evaluate(() => delete (window as unknown as Usual).made)
    return [at - from, size] as const
  }
  // the first time its code is loaded, too
  await made()
  const [time, size] = await made()

  await page.addScriptTag({ path: 'node_modules/html2canvas/dist/html2canvas.min.js' })
  await page.addScriptTag({ path: 'node_modules/jspdf/dist/jspdf.umd.min.js' })
  await page.evaluate(() => {
    // the guide as it is printed
    localStorage.setItem('qw_pdf_mode', 'print')
    window.print = () => {}
    document.querySelector<HTMLElement>('[data-tap="ppExportReport"]')!.click()
  })
  await page.locator('#report-print .qwd-colo').waitFor({ state: 'attached' })
  const [usualTime, usualSize] = await page.evaluate(async () => {
    const { html2canvas, jspdf } = window as unknown as Usual
    const guide = document.createElement('div')
    guide.style.cssText = 'position:absolute; top:0; left:0; width:680px; background:#fff'
    guide.innerHTML = document.querySelector('#report-print')!.innerHTML
    document.body.append(guide)
    const from = performance.now()
    const whole = await html2canvas(guide, { scale: 2 })
    const pdf = new jspdf.jsPDF({ unit: 'px', format: [680, 1002], hotfixes: ['px_scaling'] })
    for (let y = 0; y < whole.height; y += 2004) {
      if (y) pdf.addPage()
      const part = Object.assign(document.createElement('canvas'), { width: whole.width, height: 2004 })
      const ctx = part.getContext('2d')!
      ctx.fillStyle = '#fff'
      ctx.fillRect(0, 0, part.width, part.height)
      ctx.drawImage(whole, 0, -y)
      pdf.addImage(part.toDataURL('image/jpeg', 0.9), 'JPEG', 0, 0, 680, 1002)
    }
    const file = pdf.output('blob')
    return [performance.now() - from, file.size] as const
  })
  await page.close()
  return [
    ['guide_pdf', time, 'ms'],
    ['guide_pdf_size', size / 1024, 'KB'],
    ['guide_pdf_usual', usualTime, 'ms'],
    ['guide_pdf_usual_size', usualSize / 1024, 'KB'],
  ]
}
