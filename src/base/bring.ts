/**
 * Brings the files of a part before the part is imported. Of a script that an import could not get, browsers remember that
 * it is not there: no later import would find it, though the network is back.
 */

/** A file did not come; another try may bring it. */
export class NotCome extends Error {}

/** What browsers say when an import has not got its script; any other error is one of the part itself. */
const NO_SCRIPT = /imported module|module script/i

const brought = new Map<string, Promise<void>>()

/** `files` are told as seen from the script `from`, which asks for the part; built pages call this for each import. */
export async function bring<T>(part: () => Promise<T>, files: readonly string[] = [], from = ''): Promise<T> {
  await Promise.all(files.map(file => once(new URL(file, from).href)))
  return part().catch(error => {
    // what was fetched may not have been kept
    throw error instanceof Error && NO_SCRIPT.test(error.message) ? new NotCome(error.message) : error
  })
}

function once(url: string): Promise<void> {
  let coming = brought.get(url)
  if (!coming) {
    const get = url.endsWith('.css') ? style : script
    coming = isThere(url)
      ? Promise.resolve()
      : get(url).catch(() => {
          brought.delete(url)
          throw new NotCome(`failed to load ${url}`)
        })
    brought.set(url, coming)
  }
  return coming
}

/** Whether the page itself names the file. */
const isThere = (url: string) =>
  Array.from(document.querySelectorAll<HTMLLinkElement | HTMLScriptElement>('link, script')).some(
    element => ('href' in element ? element.href : element.src) === url,
  )

/** The import then finds it among what the browser keeps. */
async function script(url: string): Promise<void> {
  const answer = await fetch(url, { credentials: 'same-origin' })
  if (!answer.ok) throw answer
  await answer.text()
}

function style(url: string): Promise<void> {
  const link = document.createElement('link')
  link.rel = 'stylesheet'
  link.crossOrigin = ''
  link.href = url
  return new Promise((done, failed) => {
    link.onload = () => done()
    link.onerror = () => {
      link.remove()
      failed()
    }
    document.head.append(link)
  })
}
