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

/** Ready to be switched on; a price is up to whoever does the work. */
const EXPERT = {
  title: { zh: '专家一对一解读', en: 'Expert 1-on-1 Reading' },
  desc: {
    zh: '请老师细看这张时间局，只谈你最想问的一两件事',
    en: 'Somebody experienced looks at your chart and talks with you about the one or two things you want to ask',
  },
  duration: { zh: '3 个工作日', en: '3 business days' },
}
const NAMING = {
  title: { zh: '起名服务', en: 'Naming Service' },
  desc: {
    zh: '说说名字给谁用、喜欢什么字，老师照着这张时间局来想',
    en: 'Say who the name is for and what you like; it is chosen with your chart at hand',
  },
  duration: { zh: '3 个工作日', en: '3 business days' },
}

export const CONFIG_SEEDS: Record<string, ConfigSeed> = {
  features: { pub: { live: { items: [] } } },
  home: {},
  tags: {},
  daily: { more: { showBless: true, showQuote: true, showWeather: true, showWelcome: true } },
  // services that people answer, and statistics that somebody reads, begin when there is somebody
  expert: { enabled: false, pub: EXPERT },
  naming: { enabled: false, pub: NAMING },
  support: { enabled: false },
  telemetry: { enabled: false },

  // off as long as there is no model behind it; `testOnly` leaves it to the users with `ai_tester`
  ai: {
    pub: {
      persona: { name: '小澄', nameTw: '小澄', nameEn: 'Xiao Cheng', avatar: 'xiaocheng' },
      chat: { on: true },
      fab: { on: true },
      chartAsk: { on: true },
    },
  },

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
  notify: { pub: { ver: 1, on: true } },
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
