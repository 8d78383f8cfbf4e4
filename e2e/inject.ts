/** Brings parts of the app into an open page that no screen leads to yet, or not with the values that a test needs. */
import type { Page } from 'playwright-core'
import { build, type Rollup } from 'vite'

interface Bundle {
  code: string
  styles: string
}

const built = new Map<string, Promise<Bundle>>()

/** Makes what a module exports available in the page as `window[name]`; the module's state is its own. */
export async function inject(page: Page, module: string, name: string): Promise<void> {
  if (!built.has(module)) built.set(module, bundle(module, name))
  const { code, styles } = await built.get(module)!
  if (styles) await page.addStyleTag({ content: styles })
  await page.addScriptTag({ content: code })
}

async function bundle(entry: string, name: string): Promise<Bundle> {
  const [{ output }] = (await build({
    configFile: false,
    publicDir: false,
    logLevel: 'error',
    build: { write: false, minify: false, lib: { entry, name, formats: ['iife'] } },
  })) as [Rollup.RollupOutput]
  const styles = output.map(file => (file.type === 'asset' ? String(file.source) : ''))
  return { code: output[0].code, styles: styles.join('') }
}
