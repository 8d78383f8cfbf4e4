/**
 * Puts the page together: `<!-- include src/home/home.html -->` takes in the fixed markup of a screen,
 * `<!-- first texts -->` a script that puts the markup before it into the page's language, and
 * `<!-- inline src/start/boot.ts -->` compiles a script into the page itself. All of it runs before the first paint.
 */
import { readFile } from 'node:fs/promises'
import { resolve } from 'node:path'
import { build, type Plugin, type Rollup } from 'vite'
import { firstTexts } from './first_texts.ts'

export function pagePlugin(targets: string[]): Plugin {
  let root = '.'
  return {
    name: 'page',
    configResolved(config) {
      root = config.root
    },
    configureServer(server) {
      server.watcher.on('change', file => {
        if (/\/src\/.*(\.html|boot\w*\.ts)$/.test(file)) server.ws.send({ type: 'full-reload' })
      })
    },
    transformIndexHtml: {
      order: 'pre',
      async handler(page) {
        let html = page
        for (let depth = 0; depth < 4 && /<!-- include /.test(html); depth++) {
          html = await replaceAll(html, /^[ \t]*<!-- include (\S+) -->/m, file => readFile(resolve(root, file), 'utf8'))
        }
        html = html.replace(/<!-- first texts -->/, (_, at: number) =>
          firstTexts(html.slice(html.indexOf('<body'), at)),
        )
        return replaceAll(html, /<!-- inline (\S+) -->/, async file => {
          const code = await inlineScript(resolve(root, file), targets)
          return `<script>${code.trim().replace(/<\/script/gi, '<\\/script')}</script>`
        })
      },
    },
  }
}

async function replaceAll(text: string, mark: RegExp, by: (file: string) => Promise<string>): Promise<string> {
  let result = text
  for (let m = mark.exec(result); m; m = mark.exec(result)) {
    const part = await by(m[1]!)
    result = result.slice(0, m.index) + part + result.slice(m.index + m[0].length)
  }
  return result
}

async function inlineScript(file: string, target: string[]): Promise<string> {
  const built = (await build({
    configFile: false,
    publicDir: false,
    logLevel: 'error',
    build: {
      write: false,
      target,
      minify: true,
      modulePreload: false,
      rollupOptions: {
        input: file,
        output: { format: 'iife', entryFileNames: 'boot.js' },
        // takes single functions out of large modules without the tables beside them
        treeshake: { moduleSideEffects: false },
      },
    },
  })) as Rollup.RollupOutput
  return built.output[0].code
}
