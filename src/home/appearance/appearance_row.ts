/** The buttons for palettes and mixes. Colours and marks are put on them afterwards. */
import { html, type Markup } from '../../base/html.ts'
import { qnT } from '../../i18n/lang.ts'
import { icon } from '../../shell/icons.ts'
import { QW_MIX_IDS } from '../../shell/palette.ts'
import { QW_MIX_NAMES, QW_PALETTES } from './appearance_texts.ts'

/**
 * Texts are chosen by qnT during the call, so markup built earlier keeps the wording it was built
 * with.
 */
export function paletteRow(): Markup {
  // Only the mix gets the class five; for wood the test yields false.
  const palettes = QW_PALETTES.map(
    ({ id, zh, en, title }) =>
      html`<button data-pal="${id}" data-tap="pickPalette" title="${qnT(...title)}"><i class="${id === 'mix' && 'five'}"></i>${qnT(zh, en)}</button>`,
  )
  // QW_MIX_IDS sets the order; the Record type of QW_MIX_NAMES demands a text for each MixId.
  const mixes = QW_MIX_IDS.map(id => {
    const mix = QW_MIX_NAMES[id]
    return html`<button data-mix-id="${id}" data-tap="pickMix" title="${qnT(...mix.title)}">${icon(mix.icon)}${qnT(mix.zh, mix.en)}</button>`
  })
  // The mix row and the caption start hidden, so both stay unseen until their hidden attribute is
  // removed.
  return html`<div class="sw" role="group" aria-label="主题色">${palettes}</div><div class="seg" id="home-mix-row" role="group" aria-label="五行混合" hidden>${mixes}</div><p class="note" id="th-cap-pal" hidden></p>`
}
