import { defineConfig } from 'vite'
import { legalPages, OFFERED_BY } from './tools/legal_pages.ts'
import { pagePlugin } from './tools/page_plugin.ts'
import { partsPlugin } from './tools/parts_plugin.ts'

/** The oldest engines that the app runs in: web views of Android 5 and later that were updated since 2019, iOS 12.2. */
const OLDEST = ['chrome73', 'safari12.1']

export default defineConfig({
  base: './',
  plugins: [legalPages(), pagePlugin(OLDEST), partsPlugin()],
  define: { OFFERED_BY: JSON.stringify(OFFERED_BY) },
  build: {
    target: OLDEST,
    cssTarget: OLDEST,
    chunkSizeWarningLimit: 1000,
    rollupOptions: { input: ['index.html', 'privacy.html', 'terms.html'] },
  },
  server: { port: 5173 },
  preview: { port: 4173, host: true },
})
