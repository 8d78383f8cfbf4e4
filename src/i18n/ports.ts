/** What the languages and the brand ask of the floors above them. */
import { port } from '../base/port.ts'
import type { Lang } from './lang.ts'

export interface SiteTexts {
  /** Name, slogan, maker and terms as the operator sets them, by field; with `Tw` and `En` for the other languages. */
  readonly brand?: Readonly<Record<string, string | number>>
  /** The languages on offer, in their order, and the one for pages whose language is not among them. */
  readonly langs?: { readonly list: readonly string[]; readonly def: string }
}

export const site = port({
  /** The remote configuration as last received. */
  siteCfg: (): SiteTexts | null => null,
  /** Tells a signed-in user's account which language they chose. */
  tellLang: (_code: Lang): unknown => undefined,
})

/** What a reload for another language comes back to. */
export const comeBack = port({
  /** Whether the sign-in splash covers the page. */
  splashOn: (): boolean => false,
  /** Whether the page is the app, which alone comes back to Me. */
  appMode: (): boolean => false,
  /** Shows Me as a change of tab, without a step back to home. */
  openMe: (): unknown => undefined,
})

/** What the remote configuration changes on the page beyond texts, in the order in which it is applied. */
export const siteSteps = port({
  qwFabSync: (): unknown => undefined,
  qwPalApply: (): unknown => undefined,
  /** Only after the palette has changed. */
  qwWidgetThemeSync: (): unknown => undefined,
  qwSplashCfgApply: (): unknown => undefined,
  account: (): unknown => undefined,
  ppSsCfgApply: (): unknown => undefined,
  qwUpdWebCheck: (): unknown => undefined,
  hlHolApply: (): unknown => undefined,
  /** Follows the switch of the notices. */
  notices: (): unknown => undefined,
})

/** What shows product terms. */
export const termPlaces = port({
  /** Whether the chart form holds a saved chart, which its title names. */
  editing: (): boolean => false,
  renderCrumbs: (_screen: string): unknown => undefined,
})
