/** Invites web visitors who came by an older share link into the app. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html } from '../../base/html.ts'
import { session } from '../../base/storage.ts'
import { qwBrand } from '../../i18n/brand.ts'
import { qwL3 } from '../../i18n/lang.ts'
import { isNativeApp } from '../../shell/bridge.ts'
import { icon } from '../../shell/icons.ts'
import { QW_APP } from '../../shell/mode.ts'
import { qwTrack } from '../../shell/ports.ts'
import { refOf } from '../../shell/sharing/share_codes.ts'
import { userLink } from '../../shell/sharing/share_links.ts'
import './old_link_banner.css'

const CLOSED = 'qw_olb_x'

/** Shows the banner where it belongs, once on a page and until it is closed. */
export function qwOldLinkBanner(): void {
  const { search } = window.location
  // The parameter must be f itself and start with a letter of either case: ?f=ab and &f=Q1 pass,
  // while ?ref=ab and ?f=1a stop here. The check for the element keeps a second call from adding a
  // second banner.
  if (QW_APP || isNativeApp() || !/[?&]f=[a-z]/i.test(search) || session.read(CLOSED) || byId('old-link')) return
  const link = userLink(refOf(search).toUpperCase())
  // Without a link the banner would lead nowhere, so none is shown or counted.
  if (!link) return
  const { name } = qwBrand()
  const words = qwL3(`在${name} APP 中打开 / 下载`, `Open in the ${name} app / Download`)
  const banner = html`<div id="old-link"><a href="${link}" data-tap="oldLinkGo">${icon('phone')}<span>${words}</span>${icon('go', 'go')}</a><button class="tap" data-tap="oldLinkClose" aria-label="${qwL3('关闭', 'Close')}">${icon('x')}</button></div>`
  document.body.insertAdjacentHTML('afterbegin', banner.toString())
  qwTrack.feature('oldlink_banner')
}

actions('tap', {
  oldLinkGo: () => qwTrack.feature('oldlink_banner_go'),
  // Removing the element is not enough: without the mark in session, the next call of
  // qwOldLinkBanner would put the banner back.
  oldLinkClose: () => {
    byId('old-link')?.remove()
    session.write(CLOSED, '1')
  },
})
