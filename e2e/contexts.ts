/**
 * The contexts in which pages are opened: none knows of a page before. Most pages are alike and come one after the other.
 * They share a context that is emptied in between, and with it a process of the browser that has read the app's scripts.
 */
import type { Browser, BrowserContext, Disposable, Page } from 'playwright-core'

/** What runs in every page of the context before the page's own scripts, and what it is given. */
// biome-ignore lint/suspicious/noExplicitAny: each takes something else
export type Script = [run: (given: any) => void, given?: unknown]

const USUAL = { hasTouch: true, timezoneId: 'Asia/Shanghai' }
const ALWAYS = { viewport: { width: 390, height: 844 }, deviceScaleFactor: 2, locale: 'zh-CN' }

/** The context of usual pages. One of them stays open, for the process would end with the last. */
interface Usual {
  context: BrowserContext
  stay: Page
  /** Its pages have a clock of a test's own, which nothing takes back. */
  clock?: true
}
let usual: Usual | undefined
let lent = false

interface Lent {
  context: BrowserContext
  /** The scripts, each of which can be taken away. */
  added: Disposable[]
  giveBack(): Promise<void>
}

/** `alone`: in a process of its own. */
export async function lendContext(
  browser: Browser,
  wishes: typeof USUAL,
  scripts: Script[],
  alone: boolean,
): Promise<Lent> {
  const add = (context: BrowserContext) => Promise.all(scripts.map(([run, given]) => context.addInitScript(run, given)))
  if (alone || lent || JSON.stringify(wishes) !== JSON.stringify(USUAL)) {
    const context = await browser.newContext({ ...ALWAYS, ...wishes })
    return { context, added: await add(context), giveBack: () => context.close() }
  }
  lent = true
  usual ??= await openUsual(browser)
  const { context, stay } = usual
  const added = await add(context)
  return {
    context,
    added,
    async giveBack() {
      if (usual?.clock) await context.close()
      else if (usual) {
        await Promise.all(added.map(script => script.dispose()))
        await empty(context, stay)
      }
      lent = false
    },
  }
}

async function openUsual(browser: Browser): Promise<Usual> {
  const context = await browser.newContext({ ...ALWAYS, ...USUAL })
  context.once('close', () => (usual = undefined))
  const stay = await context.newPage()
  await stay.goto(`${process.env.QW_URL}icon.svg`)
  const opened: Usual = { context, stay }
  const { clock } = context
  const { install } = clock
  clock.install = given => {
    opened.clock = true
    return install.call(clock, given)
  }
  return opened
}

/** Closes what was opened in the context, and takes back what a test may have left in it. The next page empties the storage. */
async function empty(context: BrowserContext, stay: Page): Promise<void> {
  context.removeAllListeners('page').removeAllListeners('request')
  await Promise.all(context.pages().map(page => page === stay || page.close()))
  await Promise.all([
    context.setOffline(false),
    context.setGeolocation(null),
    context.clearPermissions(),
    context.clearCookies(),
  ])
  const devtools = await context.newCDPSession(stay)
  await devtools.send('Network.clearBrowserCache')
  // with the order to keep nothing goes what the process itself has kept
  await devtools.send('Network.setCacheDisabled', { cacheDisabled: true })
  await devtools.detach()
}
