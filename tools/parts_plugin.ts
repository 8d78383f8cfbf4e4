/** Built pages bring the files of a part by our own code (`src/base/bring.ts`), each with the script of the part itself. */
import type { Plugin } from 'vite'

export function partsPlugin(): Plugin {
  return {
    name: 'parts',
    enforce: 'pre',
    config: () => ({
      build: {
        modulePreload: {
          polyfill: false,
          resolveDependencies: (file, others, { hostType }) =>
            hostType === 'html' || others.includes(file) ? others : [file, ...others],
        },
      },
    }),
    // as the service sends them: each name holds one content, and the import finds what was brought
    configurePreviewServer: ({ middlewares }) => {
      middlewares.use((request, answer, next) => {
        if (request.url?.includes('/assets/')) answer.setHeader('Cache-Control', 'public, max-age=31536000, immutable')
        next()
      })
    },
    load: id =>
      id === '\0vite/preload-helper.js' ? `export { bring as __vitePreload } from '/src/base/bring.ts'` : undefined,
  }
}
