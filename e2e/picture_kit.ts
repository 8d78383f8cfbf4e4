/** What draws and shows pictures, for tests of pictures that take many taps to reach. */
import { listen } from '../src/base/actions.ts'
import { listenForKeys } from '../src/shell/overlays.ts'

export { jqPosterCanvas } from '../src/almanac/terms/poster.ts'
export { jqYearTerms } from '../src/calendar/terms.ts'
export { bdayPosterCanvas } from '../src/daily/birthdays/poster.ts'
export { chartDataOf } from '../src/daily/chart/chart_data.ts'
export { ppPosterCanvas } from '../src/daily/chart/poster.ts'
export { blocksOf, fitBody } from '../src/daily/content/poster_text.ts'
export { templateOf } from '../src/daily/referral/templates.ts'
export { CELEB } from '../src/daily/texts/birthday_texts.ts'
export { loadTexts } from '../src/i18n/text.ts'
export * from '../src/shell/poster/drawing.ts'
export { qwOpenPosterModal } from '../src/shell/poster/preview.ts'
export { qwDrawQR } from '../src/shell/poster/qr.ts'

listen()
listenForKeys()
