/** The accounts at other providers that belong to the user: linking them, and taking them off. */
import { actions } from '../../base/actions.ts'
import { html, type Markup } from '../../base/html.ts'
import { QC } from '../../cloud/qc.ts'
import { asApiError } from '../../cloud/request.ts'
import type { Provider } from '../../cloud/wire.ts'
import { appDialog } from '../../shell/dialog.ts'
import { QW_APP } from '../../shell/mode.ts'
import { appToast } from '../../shell/toast.ts'
import { type Fact, fact } from '../facts.ts'
import { once } from '../fields.ts'
import { ownMailbox } from '../mailbox.ts'
import { accountScreen } from '../ports.ts'
import { providerErr, qwLoginErr } from '../sms/login_errors.ts'
import { CANCELLED, hasPlugin, PROVIDERS, qwSocialCode, qwSocialReady } from './plugin.ts'

const NAMES: Readonly<Record<Provider, string>> = { wechat: '微信', huawei: '华为账号' }

/** What the service has said last, and of whom. */
let qwLinksC: { uid: string; linked: readonly Provider[] } | null = null

/**
 * Draws from what `qwLinksLoad` has stored and asks nothing itself. The stored links outlive a
 * change of user, so they count only while their `uid` is that of the present one.
 */
export function qwAcctLoginSec(): Markup | null {
  if (!QW_APP || !qwLinksC || qwLinksC.uid !== QC.user()?.id) return null
  const { linked } = qwLinksC
  // A linked provider stays listed even without the plugin or when switched off in the
  // configuration, so that it can still be unlinked. One that isn't linked needs both.
  const rows = PROVIDERS.filter(
    provider => linked.includes(provider) || (hasPlugin() && QC.authCfg()[provider] === true),
  )
  if (!rows.length) return null
  return html`<div class="card" id="ga-lsec">${rows.map(provider => {
    const on = linked.includes(provider)
    const buttons: Fact['buttons'] = [
      on ? ['解绑', 'qwUnlink', provider] : qwSocialReady(provider) && ['绑定', 'qwLink', provider],
    ]
    return fact({
      id: `ga-ln-${provider}`,
      name: NAMES[provider],
      picture: 'link',
      value: on && '已绑定 ✓',
      none: '未绑定',
      buttons,
    })
  })}</div>`
}

/** Asks the service, and draws the account anew when something has changed. */
export async function qwLinksLoad(): Promise<void> {
  // Kept from before the request, to tell below whether the same user is still signed in when the
  // answer comes.
  const uid = QC.user()?.id
  if (!QW_APP || !uid) return
  // A failed request becomes null, and the links known so far stay as they are.
  const linked = await QC.authLinks().catch(() => null)
  if (!linked || uid !== QC.user()?.id) return
  // Compared as text, user included, so an unchanged answer causes no redraw. The first answer
  // always differs from the initial null.
  const before = JSON.stringify(qwLinksC)
  qwLinksC = { uid, linked }
  if (JSON.stringify(qwLinksC) !== before) accountScreen.changed()
}

function qwLink(provider: Provider): Promise<void> {
  return once(`ga-ln-${provider}`, async () => {
    if (!(await ownMailbox())) return
    try {
      const { code } = await qwSocialCode(provider)
      await QC.linkProvider(provider, code)
    } catch (failure) {
      const { code, refusal } = asApiError(failure)
      const huawei = provider === 'huawei'
      // Turning back in the provider's app ends this without a word.
      if (code === CANCELLED) return
      // The shared table words `provider_taken` for a phone number that is bound elsewhere; here
      // it is the provider's account that is taken, so it needs its own text.
      if (refusal === 'provider_taken') appToast(huawei ? '这个华为账号已绑定其他账号' : '这个微信已绑定其他账号')
      else providerErr(failure)
      return
    }
    appToast('已绑定')
    await qwLinksLoad()
  })
}

async function qwUnlink(provider: Provider): Promise<void> {
  const huawei = provider === 'huawei'
  const sure = await appDialog({
    type: 'warn',
    title: '解除绑定',
    message: huawei ? '解绑后不能再用华为账号登录这个账号。' : '解绑后不能再用微信登录这个账号。',
    buttons: [
      { label: '取消', value: false },
      { label: '解绑', value: true, primary: true },
    ],
  })
  // Only the confirming button gives true; any other answer leaves the link alone.
  if (sure !== true) return
  try {
    await QC.unlinkProvider(provider)
  } catch (error) {
    // A refusal such as `last_method`, for the only way left to sign in, gets its words from the
    // shared table.
    qwLoginErr(error)
    return
  }
  appToast('已解绑')
  await qwLinksLoad()
}

const of = (run: (provider: Provider) => unknown) => (el: HTMLElement) => run(el.dataset.of as Provider)
actions('tap', { qwLink: of(qwLink), qwUnlink: of(qwUnlink) })
