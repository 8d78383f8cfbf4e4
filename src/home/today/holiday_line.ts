/** Today's holiday in home's card. The script that runs before the first paint uses it too, so nothing else belongs here. */
import { byId } from '../../base/dom.ts'
import { raw, setHtml } from '../../base/html.ts'
import { asRecord, asText, local } from '../../base/storage.ts'
import { APP_LANG } from '../../i18n/lang.ts'
import { dayText } from './day_text.ts'

/** Finished lines for the days that have one, by the day as the card names it, and so by language too. */
export const HOLIDAY_LINES = 'qw_holiday_lines'

/** Draws what the device has kept for today; without a holiday the line takes no room. */
export function drawHoliday(): void {
  const lines = asRecord(local.readJson(HOLIDAY_LINES))
  setHtml(byId('home-holiday'), raw(asText(lines[dayText(new Date(), APP_LANG)])))
}
