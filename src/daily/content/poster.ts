/** Shows what there is to read as a picture, in a format and look to choose from. The choice is kept on the device. */
import { actions } from '../../base/actions.ts'
import { all, markPressed } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { local } from '../../base/storage.ts'
import type { ContentItem, ContentKind } from '../../cloud/wire.ts'
import { qwBN } from '../../i18n/brand.ts'
import { inScript, qnT, qwL3 } from '../../i18n/lang.ts'
import { qwTrack } from '../../shell/ports.ts'
import { posterFonts } from '../../shell/poster/drawing.ts'
import { type PosterNames, posterFailed, qwOpenPosterModal, showVersion } from '../../shell/poster/preview.ts'
import { QW_INVITE_TPLS, qwRefTplMeta } from '../referral/templates.ts'
import { type Format, posterCfg, QW_CT_FMTS, qwCtPosterCanvas } from './poster_canvas.ts'
import { caption, linkSoon, qwCtShareUrl } from './share_text.ts'

/** Gets what a picture waits for. */
export const ready = posterFonts

/**
 * Follows the order of the keys in `QW_CT_FMTS`, which is the order shown when there is no
 * configuration.
 */
const FORMATS = Object.keys(QW_CT_FMTS) as Format[]
const FORMAT_NAMES = (): Record<Format, string> => ({
  square: qnT('方卡', 'Square'),
  tall: qnT('竖卡', 'Portrait'),
  long: qnT('长图', 'Full screen'),
  wide: qnT('横条', 'Banner'),
})
type Theme = (typeof QW_INVITE_TPLS)[number]['id']

/** The formats and looks that are offered, in their order. */
function offered(): { formats: Format[]; themes: Theme[] } {
  const config = posterCfg()
  // Sorts a copy, since `sort` works in place and would reorder the configuration itself.
  const byOrder = [...(config?.formats ?? [])].sort((a, b) => a.order - b.order)
  // Keeps the order of `list`, drops what is off or unknown here, and falls back on `otherwise`.
  // With wide on, tall off and an unknown id on, only wide is left; with all of them off, formats
  // give long.
  const on = <T extends string>(known: readonly T[], list: readonly { id: string; on: boolean }[], otherwise: T) => {
    const ids = list.flatMap(({ id, on }) => (on ? known.filter(name => name === id) : []))
    return ids.length ? ids : [otherwise]
  }
  const themes = QW_INVITE_TPLS.map(({ id }) => id)
  return config
    ? { formats: on(FORMATS, byOrder, 'long'), themes: on(themes, config.themes, 'paper') }
    : { formats: FORMATS, themes }
}

const KEYS = { format: 'qw_ct_fmt', theme: 'qw_ct_tpl' }

/** What was chosen last, else what the configuration prefers. */
function chosen<T extends string>(list: readonly T[], key: string, preferred: string): T {
  // What was stored counts only while it is still offered. The last resort relies on a list that
  // is not empty, which `offered` sees to.
  const stored = local.read(key)
  return list.find(id => id === stored) ?? list.find(id => id === preferred) ?? list[0]!
}

/**
 * These three are what the open picture shows. `draw` and `names` read them when called, so a
 * change takes effect with the next `redraw`; `shown` must be set before either runs.
 */
let format: Format = 'square'
let theme: Theme = 'paper'
let shown: { k: ContentKind; item: ContentItem } | null = null

const draw = () => qwCtPosterCanvas(theme, shown!.k, shown!.item, format)

function names(): PosterNames {
  const { k, item } = shown!
  const title = k === 'word' ? qwL3('今日一词', 'Today’s Term') : qwL3('今日一读', 'Today’s Reading')
  const brand = qwBN(qwL3('青梧道', 'QingWu Dao'))
  return {
    name: `${brand}${qnT('-', ' - ')}${title}`,
    shareTitle: `${brand} · ${title}`,
    shareText: caption(k, item),
  }
}

/** Shows the picture of an item; false when there is none. */
export async function qwContentPoster(k: ContentKind, item: ContentItem): Promise<boolean> {
  const { formats, themes } = offered()
  format = chosen(formats, KEYS.format, posterCfg()?.def.format ?? 'square')
  theme = chosen(themes, KEYS.theme, posterCfg()?.def.theme ?? 'paper')
  // A new object for each call, so that comparing it later tells whether this picture is still the
  // current one, even for the same item.
  const mine = { k, item }
  shown = mine
  // Taken before `linkSoon` is asked, to see afterwards whether the address has changed.
  const address = qwCtShareUrl(item)
  try {
    // A canvas keeps the letters as they were painted and does not change when a font arrives
    // later, so the fonts come first.
    await posterFonts()
    qwOpenPosterModal(draw, { kind: 'content', target: k, chips: chips(formats, themes), ...names() })
    qwTrack.feature(`share_content_${k}`)
  } catch {
    posterFailed()
    return false
  }
  // Not waited for: the picture opens with the address at hand. It is drawn again only if the link
  // differs, no other item has been shown since, and the content preview is still open.
  void linkSoon(item).then(link => {
    if (link && link !== address && shown === mine && document.querySelector('#dp-ov.show [data-kind="content"]'))
      redraw()
  })
  return true
}

const redraw = () => showVersion(draw, theme, names())

/**
 * Marks the chosen chips from `format` and `theme`, so both must be set before. A single format
 * gets no row, while the looks and the copy button are there in any case.
 */
function chips(formats: readonly Format[], themes: readonly Theme[]): Markup {
  const chip = (action: string, mark: Markup, on: boolean, name: string) =>
    html`<button data-tap="${action}" ${mark} aria-pressed="${String(on)}"${on && html` class="on"`}>${name}</button>`
  const first = formats.map(id => chip('ctSetFmt', html`data-fmt="${id}"`, id === format, FORMAT_NAMES()[id]))
  const second = themes.map(id => chip('ctSetTpl', html`data-t="${id}"`, id === theme, inScript(qwRefTplMeta(id).name)))
  return html`${formats.length > 1 && html`<div class="dp-tpl dp-fmt">${first}</div>`}<div class="dp-tpl">${second}<button data-tap="ctCopy">${qnT('复制文字', 'Copy text')}</button></div>`
}

actions('tap', {
  ctSetFmt({ dataset }) {
    // An unknown format leaves the present one, whereas an unknown look below becomes paper.
    format = FORMATS.find(id => id === dataset.fmt) ?? format
    local.write(KEYS.format, format)
    redraw()
    for (const button of all('#dp-ov [data-fmt]')) markPressed(button, button.dataset.fmt === format)
    qwTrack.feature(`share_content_fmt_${format}`)
  },
  ctSetTpl({ dataset }) {
    theme = QW_INVITE_TPLS.find(({ id }) => id === dataset.t)?.id ?? 'paper'
    local.write(KEYS.theme, theme)
    redraw()
    qwTrack.feature(`share_content_tpl_${theme}`)
  },
})
