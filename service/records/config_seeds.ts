/**
 * The app's configuration as it is shipped: a guest may use everything, sign-in by e-mail is on. A record without
 * content (`pub` null) leaves the app's own default in force; it is there all the same, because the app asks for each
 * record that is missing again. What an operator changes in the table stays as it was changed.
 */
export interface ConfigSeed {
  enabled?: boolean
  pub?: Record<string, unknown> | null
  /** Fields that this record has beside `pub`. */
  more?: Record<string, unknown>
}

export const CONFIG_SEEDS: Record<string, ConfigSeed> = {
  features: { pub: { live: { items: [] } } },
  home: {},
  tags: {},
  daily: { more: { showBless: true, showQuote: true, showWeather: true, showWelcome: true } },
  // services that people answer, and statistics that somebody reads, begin when there is somebody
  expert: { enabled: false },
  naming: { enabled: false },
  support: { enabled: false },
  ai: { enabled: false },
  telemetry: { enabled: false },

  auth: {
    pub: {
      ver: 1,
      splash: true,
      email: true,
      phone: false,
      wechat: false,
      huawei: false,
      fusion: false,
      guestApp: true,
      guestWeb: true,
      phoneVerify: 'none',
      requirePhone: false,
      phoneLegacy: 'off',
      regPhone: 'optional',
      captcha: { on: false },
    },
  },
  langs: { pub: { list: ['zh', 'tw', 'en'], def: 'zh' } },
  release: {},
  notify: { pub: { ver: 1, on: false } },
  shell: { pub: { rotate: false } },
  holidays: {},
  brand: {},
  widget_feed: {},
  picker: {},
  shensha: {},
  palette: {},
  fab: {},
  poster: {},
  share: {},
}
