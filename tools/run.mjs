// Runs a TypeScript file of this project on Node: `node tools/run.mjs tools/bench.ts [arguments]`.
import { mkdirSync, rmSync } from 'node:fs'
import { basename, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { build } from 'vite'

const [file, ...rest] = process.argv.slice(2)
const outDir = resolve('node_modules/.cache/run', `${basename(file, '.ts')}-${process.pid}`)
mkdirSync(outDir, { recursive: true })
process.on('exit', () => rmSync(outDir, { recursive: true, force: true }))
await build({
  configFile: false,
  logLevel: 'error',
  build: {
    ssr: resolve(file),
    outDir,
    emptyOutDir: true,
    target: 'node20',
    rollupOptions: { output: { entryFileNames: 'main.mjs' } },
  },
})
// the build has set it, and what the script starts would take it for a wish
delete process.env.NODE_ENV
process.argv = [process.argv[0], resolve(file), ...rest]
await import(pathToFileURL(`${outDir}/main.mjs`).href)
