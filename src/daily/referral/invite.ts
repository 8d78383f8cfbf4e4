/** Inviting friends by a picture, in one of three looks and with one of many lines. */
import { actions } from '../../base/actions.ts'
import { html } from '../../base/html.ts'
import { inScript, qnT } from '../../i18n/lang.ts'
import { qwS5Ico } from '../../shell/icons.ts'
import { modules, qwTrack } from '../../shell/ports.ts'
import { qwPosterArm, setPosterContext } from '../../shell/poster/armed.ts'
import { posterFonts } from '../../shell/poster/drawing.ts'
import { posterFailed, qwOpenPosterModal, showVersion } from '../../shell/poster/preview.ts'
import { qwPosterShareCanvas } from '../../shell/poster/share.ts'
import { qwMyRefCode, qwShareFallback, qwShortUrl, qwShortUrlNow } from '../../shell/sharing/share_links.ts'
import { appToast } from '../../shell/toast.ts'
import { type InviteLine, QW_INVITE_LINES } from '../texts/invite_lines.ts'
import { qwRefPosterCanvas } from './invite_poster.ts'
import { QW_INVITE_TPLS, qwRefTplMeta, templateOf } from './templates.ts'

/** The look and the line chosen last, until the app is loaded again. */
let _refTpl = 'paper'
let _refLine: InviteLine | null = null

/** Lines that speak of a module are left out while it is taken down. */
const qwRefPool = () => QW_INVITE_LINES.filter(({ module }) => !(module && modules.qwModOff(module)))
const oneOf = (lines: readonly InviteLine[]) => lines[Math.floor(Math.random() * lines.length)]!

function qwRefLine(): InviteLine {
  const pool = qwRefPool()
  if (!_refLine || !pool.includes(_refLine)) _refLine = oneOf(pool)
  return _refLine
}

const linkParams = () => ({ ref: qwMyRefCode() })
/** Asks for the link of the invitation, so that it is known when the picture is drawn. */
export const inviteLinkSoon = () => qwShortUrl('invite', linkParams(), qwShareFallback())

const draw = () =>
  qwRefPosterCanvas(templateOf(_refTpl), qwRefLine(), qwShortUrlNow('invite', linkParams(), qwShareFallback()))
const names = () => ({
  name: inScript('青梧道-邀请海报'),
  shareTitle: inScript('青梧道 · 五行 · 邀请你一起识本心'),
})

function signedIn(): boolean {
  if (qwMyRefCode()) return true
  appToast(qnT('请先登录', 'Please sign in first'))
  return false
}

/** Shows the invitation. */
export async function qwRefPoster(): Promise<void> {
  if (!signedIn()) return
  try {
    await Promise.all([inviteLinkSoon(), posterFonts()])
    const chips = QW_INVITE_TPLS.map(
      ({ id }) =>
        html`<button data-tap="qwRefSetTpl" data-t="${id}" aria-pressed="${String(id === _refTpl)}"${id === _refTpl && html` class="on"`}>${qwRefTplMeta(id).name}</button>`,
    )
    qwOpenPosterModal(draw, {
      kind: 'invite',
      target: _refTpl,
      ...names(),
      chips: html`<div class="dp-tpl">${chips}<button data-tap="qwRefShuffle">${qwS5Ico('redo', 's5i-l')}<span>换一句</span></button></div>`,
    })
    qwTrack.feature('ref_poster_open')
  } catch {
    posterFailed()
  }
}

/** Sends the invitation without showing it first. */
export async function qwRefShare(): Promise<void> {
  if (!signedIn()) return
  qwTrack.feature('ref_share')
  try {
    await Promise.all([inviteLinkSoon(), posterFonts()])
    const canvas = draw()
    const { name, shareTitle } = names()
    qwPosterArm(canvas, name, shareTitle)
    setPosterContext('invite', _refTpl)
    await qwPosterShareCanvas(canvas, { kind: 'invite', target: _refTpl, fallback: qwRefPoster })
  } catch {
    await qwRefPoster()
  }
}

actions('tap', {
  qwRefSetTpl({ dataset }) {
    _refTpl = dataset.t!
    showVersion(draw, _refTpl, names())
    qwTrack.feature(`ref_poster_tpl_${_refTpl}`)
  },
  qwRefShuffle() {
    const others = qwRefPool().filter(line => line !== _refLine)
    if (others.length) _refLine = oneOf(others)
    showVersion(draw, _refTpl, names())
  },
})
