/** Built pages bring the files of a part by our own code (`src/base/bring.ts`), each with the script of the part itself. */
import type { Plugin } from 'vite'

export function partsPlugin(): Plugin {
  return {
    name: 'parts',
    enforce: 'pre',
    apply: 'build',
    config: () => ({
      build: {
        modulePreload: {
          polyfill: false,
          resolveDependencies: (file, others, { hostType }) =>
            hostType === 'html' || others.includes(file) ? others : [file, ...others],
        },
      },
    }),
    load: id =>
      id === '\0vite/preload-helper.js' ? `export { bring as __vitePreload } from '/src/base/bring.ts'` : undefined,
  }
}
