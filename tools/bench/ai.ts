/** An answer as it is written, on a phone of a quarter of this machine's speed: its first words, and how it holds up the page. */
import { openPage, started } from '../../e2e/browser.ts'
import { people } from '../../e2e/people.ts'
import { tap } from '../../e2e/user.ts'
import type { Result } from '../bench.ts'

interface Seen {
  arrived: number
  drawn: number
  /** Between two frames, in ms. */
  gaps: number[]
}

export async function bench(): Promise<Result[]> {
  const [person] = await people(1)
  const storage = { qc_auth: person, qw_ai_ack: '2', qc_sync: '0', qc_sync_optout: '1' }
  const page = await openPage({ service: true, path: '?app=1', slow: 4, storage })
  await started(page)
  await tap(page, 'qwAiGo')
  await page.waitForSelector('#ai-bar:not([hidden])')
  await page.waitForTimeout(1500)
  // The probe has to be in the page before the question is sent. It notes the times there, since
  // passing each one to this process would add delays of its own.
  await page.evaluate(() => {
    const seen: Seen = { arrived: 0, drawn: 0, gaps: [] }
    Object.assign(window, { seen })
    const { read } = ReadableStreamDefaultReader.prototype
    // Patched on the prototype, so it also catches readers made later; a plain function, because
    // `this` is the reader that was called.
    ReadableStreamDefaultReader.prototype.read = async function (this: ReadableStreamDefaultReader) {
      const piece = await read.call(this)
      // `||=` keeps the moment of the first piece with a delta; later ones leave it alone.
      if (piece.value && new TextDecoder().decode(piece.value).includes('event: delta'))
        seen.arrived ||= performance.now()
      return piece
    }
    let last = performance.now()
    const frame = () => {
      const now = performance.now()
      // Gaps count from the first words on, so waiting for the service is left out.
      if (seen.arrived) seen.gaps.push(now - last)
      if (document.querySelector('#ai-list .typing .ai-md > *')) seen.drawn ||= now
      last = now
      requestAnimationFrame(frame)
    }
    frame()
  })
  await page.fill('#ai-input', '说长一点')
  await page.click('#ai-send')
  await page.waitForSelector('#ai-list .ai-a:not(.typing) .ai-act')
  // The numbers live in the page's window and must be fetched before its context closes.
  const { arrived, drawn, gaps } = await page.evaluate(() => (window as unknown as { seen: Seen }).seen)
  await page.context().close()
  return [
    ['ai_first_words', drawn - arrived, 'ms'],
    ['ai_longest_frame', Math.max(...gaps), 'ms'],
  ]
}
