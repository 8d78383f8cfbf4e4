/**
 * The smaller configurations, cleaned as they enter: features, relation tags, the reading services, the support contact.
 * Their texts still need escaping where they are shown.
 */
import { asRecord } from '../base/storage.ts'
import { cut } from '../base/text.ts'
import { serviceTime } from './service_time.ts'
import { plainObject } from './user.ts'

type Source = Record<string, unknown>
type Lang = 'zh' | 'tw' | 'en'
type Texts = Partial<Record<Lang, string>>

const LANGS: readonly Lang[] = ['zh', 'tw', 'en']

/** A feature as the service names it; `qwFeat…` (features.ts) say what follows. */
export interface FeatureEntry {
  id: string
  on?: boolean
  /** Announced, not there yet. */
  soon?: boolean
  /** The share of users who get it, in percent. */
  pct?: unknown
  /** Who joined before this day keeps it when it is switched off. */
  exemptBefore?: string
  label?: string
  labelEn?: string
  sub?: string
  subEn?: string
}

export interface FeatureList {
  items: FeatureEntry[]
}

/** The list as the service sends it; null when it is none. */
export function featureList(value: unknown): FeatureList | null {
  const { items } = asRecord(value)
  if (!items) return null
  return { ...asRecord(value), items: (Array.isArray(items) ? items : []).map(item => asRecord(item) as never) }
}

export interface DailySwitches {
  /** The daily card, and the sign on home. */
  enabled: boolean
  showBless: boolean
  showQuote: boolean
  showWeather: boolean
  showWelcome: boolean
}

export function dailySwitches(record: Source): DailySwitches {
  const on = (key: string) => record[key] !== false
  return {
    enabled: on('enabled'),
    showBless: on('showBless'),
    showQuote: on('showQuote'),
    showWeather: on('showWeather'),
    showWelcome: on('showWelcome'),
  }
}

export interface RelTag {
  /** The tag as records keep it. */
  v: string
  en: string
  /** Name of the icon that the service has chosen. */
  ic?: string
}

/** The usable tags of a list, 12 at most. */
export function relTags(list: unknown): RelTag[] {
  const text = (value: unknown, most: number) => (typeof value === 'string' ? cut(value.trim(), most).trim() : '')
  return (Array.isArray(list) ? list : [])
    .map(asRecord)
    .map(({ v, en, ic }) => {
      const icon = typeof ic === 'string' ? ic.trim() : ''
      return { v: text(v, 8), en: text(en, 24), ...(/^[a-z]{2,12}$/.test(icon) && { ic: icon }) }
    })
    .filter(({ v, en }) => v && !/["'\\<>]/.test(v + en))
    .slice(0, 12)
}

/** What a reading service offers: experts, or naming. */
export interface ServiceConfig {
  on: boolean
  /** How it may reach the user. */
  contact: 'wechat' | 'phone' | 'email' | 'any'
  title: Texts
  desc: Texts
  price: Texts
  duration: Texts
  /** What one gets, an entry each. */
  gets: Partial<Record<Lang, string[]>>
}

export function _normExpert(source: unknown): ServiceConfig {
  const from = plainObject(source)
  const texts = (key: string) => {
    const given = asRecord(from?.[key])
    return perLang(lang => clean(given[lang], 120))
  }
  const gets = asRecord(from?.gets)
  const list = (lang: Lang) => {
    const given: unknown[] = Array.isArray(gets[lang]) ? gets[lang] : []
    return given
      .map(entry => clean(entry, 80))
      .filter(Boolean)
      .slice(0, 8)
  }
  return {
    on: from !== null && from.on !== false,
    contact: (['wechat', 'phone', 'email'] as const).find(known => known === from?.contact) ?? 'any',
    title: texts('title'),
    desc: texts('desc'),
    price: texts('price'),
    duration: texts('duration'),
    gets: perLang(list),
  }
}

/** A text of a reading service: English has no stand-in, traditional script takes the simplified text. */
export function serviceText<T>(texts: Partial<Record<Lang, T>>, lang: string, none: T): T {
  if (lang === 'en') return texts.en ?? none
  return (lang === 'tw' && texts.tw) || texts.zh || none
}

/** How users reach the people behind the app. */
export interface SupportConfig {
  on: boolean
  wechatId: string
  name: Texts
  note: Texts
  /** Where it is offered: on Me, and for other topics. */
  show: { me: boolean; other: boolean }
  /** Also in the app on iOS. */
  ios: boolean
  qrKind: 'person' | 'wecom' | 'group'
  /** When the picture of the QR code was set. */
  qrAt: string
  /** The picture's address, and that of a smaller one. */
  img: string
  imgView: string
}

/** The whole record, since the picture is a file of it. `base` is the service's origin. */
export function _normSupport(record: unknown, base: string): SupportConfig {
  const { id, img, enabled, pub } = asRecord(record)
  const from = (enabled !== false && plainObject(pub)) || null
  const wechat = typeof from?.wechatId === 'string' ? from.wechatId.trim() : ''
  const file = /^[a-z0-9]{15}$/.test(String(id)) && typeof img === 'string' && /^[\w.-]{1,200}$/.test(img)
  const texts = (key: string, zh: number, en: number) => {
    const given = asRecord(from?.[key])
    return perLang(lang => clean(given[lang], lang === 'en' ? en : zh))
  }
  const show = asRecord(from?.show)
  const contact: SupportConfig = {
    on: from?.on === true,
    wechatId: /^(?!wxid_)[a-z][\w-]{5,19}$/i.test(wechat) ? wechat : '',
    name: texts('name', 20, 40),
    note: texts('note', 120, 240),
    show: { me: show.me !== false, other: show.other !== false },
    ios: from?.ios === true,
    qrKind: from?.qrKind === 'wecom' || from?.qrKind === 'group' ? from.qrKind : 'person',
    qrAt: clean(from?.qrAt, 40),
    img: from && file ? `${base}/api/files/app_config/${id}/${img}` : '',
    imgView: '',
  }
  if (contact.img) contact.imgView = `${contact.img}?thumb=0x600`
  return reachable(contact)
}

/** The contact as it is now: the code of a group holds for a week. */
export function supportNow(contact: SupportConfig, now = Date.now()): SupportConfig {
  const set = serviceTime(contact.qrAt)
  const fresh = contact.qrKind !== 'group' || now - set <= 604_800_000
  return reachable(fresh ? contact : { ...contact, img: '', imgView: '' })
}

function reachable(contact: SupportConfig): SupportConfig {
  return { ...contact, on: contact.on && Boolean(contact.wechatId || contact.img) }
}

/** What is open to everybody of the assistant; its own house reads `pub`. */
export interface AiPublicConfig {
  enabled: boolean
  pub: Source
}

export function aiPublic(record: unknown): AiPublicConfig {
  const { enabled, pub } = asRecord(record)
  return { enabled: enabled === true, pub: asRecord(pub) }
}

function perLang<T extends string | string[]>(text: (lang: Lang) => T): Partial<Record<Lang, T>> {
  const given: Partial<Record<Lang, T>> = {}
  for (const lang of LANGS) if (text(lang).length) given[lang] = text(lang)
  return given
}

/** A text without markup and control characters. */
function clean(value: unknown, units: number): string {
  if (typeof value !== 'string') return ''
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is taken out
  return cut(value.replace(/[<>\u0000-\u001f\u007f]/g, '').trim(), units).trim()
}
