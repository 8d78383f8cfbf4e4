/**
 * Before the browser tests: builds the page, serves it on a free port (`QW_URL`), serves it once more together with the
 * cloud service (`QW_SERVICE`), and starts the one browser that all tests share. Servers that run already are named in
 * these variables.
 */
import { rmSync } from 'node:fs'
import { chromium } from 'playwright-core'
import { build, preview } from 'vite'
import { hashCheaply } from '../service/accounts/passwords.ts'
import { openModel } from '../service/ai/model.ts'
import { standInModel } from '../service/ai/stand_in.ts'
import { startServer } from '../service/server.ts'
import { testDoor } from '../service/test_door.ts'
import { BROWSER } from './browser.ts'

export default async function serve(): Promise<() => Promise<void>> {
  const browser = await chromium.launchServer(BROWSER)
  process.env.QW_BROWSER = browser.wsEndpoint()
  if (process.env.QW_URL) return () => browser.close()
  const outDir = `.cache/page-${process.pid}`
  await build({ logLevel: 'warn', build: { outDir, emptyOutDir: true } })
  const server = await preview({ logLevel: 'warn', build: { outDir }, preview: { port: 0, host: '127.0.0.1' } })
  process.env.QW_URL = server.resolvedUrls!.local[0]!
  hashCheaply()
  const door = testDoor()
  const standIn = await standInModel()
  const told = console.error
  // it fails when a test asks it to
  console.error = (...words) => String(words[0]).startsWith('model server: ') || told(...words)
  const model = openModel(standIn)
  const service = await startServer({ page: outDir, port: 0, host: '127.0.0.1', post: door.post, model, door })
  process.env.QW_SERVICE = `${service.address}/`
  return async () => {
    await browser.close()
    await server.close()
    await service.close()
    standIn.close()
    rmSync(outDir, { recursive: true, force: true })
  }
}
