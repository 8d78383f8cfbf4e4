/**
 * The remote site configuration, cleaned as it enters: what is malformed is left out, and whoever reads a block
 * applies defaults of their own. Cleaning a clean configuration changes nothing. Texts still need escaping.
 */
import { asRecord, isRecord } from '../base/storage.ts'
import { cut, oneLine, two } from '../base/text.ts'
import { type ReleaseConfig, releaseConfig } from './release_config.ts'

export interface SiteConfig {
  auth?: AuthBlock
  brand?: Record<string, string | number>
  fab?: { ver: number; style: 'panel' | 'stack'; items: { k: string; on: boolean }[] }
  holidays?: { on: string[]; extra: Record<string, Record<string, HolidayYear>> }
  langs?: { list: string[]; def: string }
  /** `hosts`: where links in notices may lead, beside the app's own places; exactly these, without a port. */
  notify?: { ver: number; on: boolean; hosts?: string[] }
  palette?: PaletteBlock
  picker?: Record<'year' | 'month' | 'day' | 'hour', 'time' | 'stem'>
  poster?: PosterBlock
  release?: ReleaseConfig
  share?: { host: string }
  shell?: { rotate: boolean }
  shensha?: { ver: string; variants?: Record<string, string>; ext?: Record<string, boolean>; order?: string[] }
  /** What the widgets on the phone's home screen fetch, and for how long it holds, in s. */
  widget_feed?: { ver: string; ttl: number }
}

/** How people sign in, and what they may do before. */
export interface AuthConfig {
  /** A sign-in splash that was skipped comes back with another version. */
  ver: number
  /** Whether guests are shown the splash. */
  splash: boolean
  /** The ways of signing in. */
  email: boolean
  phone: boolean
  wechat: boolean
  huawei: boolean
  fusion: boolean
  /** How phone numbers are verified: not at all, or by SMS. */
  phoneVerify: 'none' | 'aliyun'
  /** Whether the app, and the web page, can be used without signing in. */
  guestApp: boolean
  guestWeb: boolean
  /** The brand's launch screen: its look, how long it stays in ms, how often it comes. */
  brand: boolean
  brandStyle: string
  brandMs: number
  brandFreq: 'every' | 'daily' | 'first'
  brandSkip: boolean
  brandVer: number
  /** Whether every user must have a phone number, once those are verified. */
  requirePhone: boolean
  /** How accounts without one are asked for it. */
  phoneLegacy: 'off' | 'soft' | 'hard'
  captcha: { on: boolean; provider?: string; mode?: string; region?: string; prefix?: string; sceneId?: string }
  /** Whether registering needs a phone number. */
  regPhone: 'required' | 'optional'
}

/** What the service says about it; the rest is as in `AUTH_DEF`. */
export type AuthBlock = Partial<AuthConfig>

/** First day, last day (both MM-DD), Chinese and English name. */
export type HolidaySpan = [from: string, to: string, zh: string, en: string]
export interface HolidayYear {
  off: HolidaySpan[]
  /** Days worked in exchange. */
  work: HolidaySpan[]
}

export interface PosterBlock {
  ver: number
  formats: { id: string; on: boolean; order: number }[]
  themes: { id: string; on: boolean }[]
  def: { format: string; theme: string }
  footerLine: { zh: string; tw: string; en: string }
  showMemberId: boolean
  showQr: boolean
}

export interface PaletteBlock {
  list?: string[]
  seen?: string[]
  def?: string
  mix?: { list?: string[]; def?: string }
  accent?: Record<string, { light?: string; dark?: string }>
}

type Source = Record<string, unknown>

/** The blocks of a configuration by key, each present only when it was given and usable. */
export function siteConfig(source: unknown): SiteConfig {
  const blocks = asRecord(source)
  const site: SiteConfig = {}
  const take = <K extends keyof SiteConfig>(key: K, clean: (block: Source) => SiteConfig[K]) => {
    const block = blocks[key]
    const value = isRecord(block) ? clean(block) : undefined
    if (value !== undefined) site[key] = value
  }
  take('auth', auth)
  take('brand', brand)
  take('fab', fab)
  take('holidays', holidays)
  take('langs', langs)
  take('notify', block => {
    const hosts = (Array.isArray(block.hosts) ? block.hosts : []).filter(host =>
      /^[a-z\d][a-z\d.-]{1,200}$/.test(String(host)),
    )
    return { ver: version(block.ver) || 1, on: block.on === true, ...(hosts.length && { hosts }) }
  })
  take('palette', palette)
  take('picker', picker)
  take('poster', poster)
  take('release', releaseConfig)
  take('shell', block => ({ rotate: block.rotate === true }))
  take('share', share)
  take('shensha', shensha)
  take('widget_feed', block => ({ ver: shortText(block.ver, 20), ttl: Math.min(whole(block.ttl), 604_800) }))
  return site
}

export const AUTH_DEF: AuthConfig = {
  ver: 1,
  splash: true,
  email: true,
  phone: false,
  wechat: false,
  huawei: false,
  fusion: false,
  phoneVerify: 'none',
  guestApp: false,
  guestWeb: true,
  brand: true,
  brandStyle: 'a',
  brandMs: 1200,
  brandFreq: 'every',
  brandSkip: true,
  brandVer: 1,
  requirePhone: true,
  phoneLegacy: 'soft',
  captcha: { on: false },
  regPhone: 'required',
}

/** What else than true and false the sign-in settings may hold. */
const AUTH_WORDS: Partial<Record<string, readonly unknown[]>> = {
  phoneVerify: ['none', 'aliyun'],
  brandStyle: ['a', 'b', 'c', 'd', 'e', 'f'],
  brandFreq: ['every', 'daily', 'first'],
  phoneLegacy: ['off', 'soft', 'hard'],
  regPhone: ['required', 'optional'],
}

function auth(block: Source): AuthBlock {
  const clean: Source = {}
  for (const [key, def] of Object.entries(AUTH_DEF)) {
    const values = AUTH_WORDS[key] ?? (typeof def === 'boolean' ? [true, false] : [])
    if (values.includes(block[key])) clean[key] = block[key]
  }
  for (const key of ['ver', 'brandVer']) if (version(block[key])) clean[key] = version(block[key])
  const { brandMs, captcha } = block
  if (typeof brandMs === 'number' || (typeof brandMs === 'string' && /^\s*-?\d+(\.\d+)?\s*$/.test(brandMs))) {
    clean.brandMs = Math.min(Math.max(Math.round(Number(brandMs)) || 0, 0), 3000)
  }
  if (isRecord(captcha)) {
    const name = (value: unknown) => /^[\w-]{1,64}$/.exec(shortText(value, 80).trim())?.[0] ?? ''
    clean.captcha = {
      on: captcha.on === true,
      provider: 'aliyun',
      mode: captcha.mode === 'always' || captcha.mode === 'off' ? captcha.mode : 'risk',
      region: captcha.region === 'sgp' ? 'sgp' : 'cn',
      prefix: name(captcha.prefix),
      sceneId: name(captcha.sceneId),
    }
  }
  return clean
}

/** Longest texts in simplified, traditional and English. */
const BRAND_TEXTS: Record<string, [number, number, number]> = {
  name: [20, 20, 30],
  slogan: [40, 40, 80],
  short: [8, 8, 16],
  maker: [20, 20, 40],
}
export const TERM_LIM: Record<string, [number, number, number]> = {
  tPaipan: [8, 8, 20],
  tPaipanGo: [8, 8, 20],
  tPaipanFull: [10, 10, 24],
  tPreview: [8, 8, 20],
  tInvite: [30, 30, 90],
}

function brand(block: Source): SiteConfig['brand'] {
  const clean: Record<string, string | number> = {}
  let given = false
  const read = (table: typeof BRAND_TEXTS, keepEmpty: boolean) => {
    for (const key of Object.keys(table)) {
      ;['', 'Tw', 'En'].forEach((suffix, i) => {
        const text = line(block[key + suffix], table[key]![i]!)
        if (text) given = true
        if (text || keepEmpty) clean[key + suffix] = text
      })
    }
  }
  read(BRAND_TEXTS, true)
  read(TERM_LIM, false)
  const ver = version(block.ver)
  if (ver) clean.ver = ver
  return given ? clean : undefined
}

function fab(block: Source): SiteConfig['fab'] {
  const items: { k: string; on: boolean }[] = []
  for (const entry of Array.isArray(block.items) ? block.items : []) {
    const k = typeof entry === 'string' ? entry : asRecord(entry).k
    if (typeof k !== 'string' || !/^[a-z][a-z0-9_]{0,23}$/.test(k) || items.some(item => item.k === k)) continue
    if (items.length < 12) items.push({ k, on: asRecord(entry).on !== false })
  }
  return { ver: version(block.ver) || 1, style: block.style === 'panel' ? 'panel' : 'stack', items }
}

const REGION = /^[a-z]{2,3}$/

function holidays(block: Source): SiteConfig['holidays'] {
  const on = unique((Array.isArray(block.on) ? block.on : []).filter(code => REGION.test(String(code)))).slice(0, 12)
  const extra: NonNullable<SiteConfig['holidays']>['extra'] = {}
  const regions = asRecord(block.extra)
  for (const region of Object.keys(regions).slice(0, 12)) {
    const years = asRecord(regions[region])
    const kept: Record<string, HolidayYear> = {}
    for (const year of Object.keys(years).slice(0, 10)) {
      const { off, work } = asRecord(years[year])
      const table = { off: spans(off), work: spans(work) }
      if (/^\d{4}$/.test(year) && table.off.length + table.work.length) kept[year] = table
    }
    if (REGION.test(region) && Object.keys(kept).length) extra[region] = kept
  }
  return { on, extra }
}

function spans(list: unknown): HolidaySpan[] {
  return (Array.isArray(list) ? list.slice(0, 60) : []).flatMap(entry => {
    if (!Array.isArray(entry)) return []
    const [from, to, zh, en] = [monthDay(entry[0]), monthDay(entry[1]), entry[2], entry[3]]
    if (!from || !to || from > to || typeof zh !== 'string' || typeof en !== 'string') return []
    return [[from, to, cut(zh, 30), cut(en, 60)]]
  })
}

/** "2-3" as "02-03"; '' for what is no day. */
function monthDay(value: unknown): string {
  const [, month = '', day = ''] = /^\s*(\d{1,2})-(\d{1,2})\s*$/.exec(String(value)) ?? []
  const inside = Number(month) >= 1 && Number(month) <= 12 && Number(day) >= 1 && Number(day) <= 31
  return inside ? `${two(month)}-${two(day)}` : ''
}

function langs(block: Source): SiteConfig['langs'] {
  const list = known(['zh', 'tw', 'en'], block.list)
  return list.length ? { list, def: list.find(lang => lang === block.def) ?? list[0]! } : undefined
}

const PALETTES = ['wood', 'fire', 'earth', 'metal', 'water', 'mix', 'jieqi']
const MIXES = ['hehe', 'suiri', 'jinxiu']

function palette(block: Source): PaletteBlock {
  const clean: PaletteBlock = {}
  const list = known(PALETTES, block.list)
  if (Array.isArray(block.seen)) clean.seen = known(PALETTES, block.seen)
  if (list.length) {
    // lists written before these two existed do not speak of them
    if (!list.includes('mix') && !isRecord(block.mix)) list.push('mix')
    if (!list.includes('jieqi') && !clean.seen?.includes('jieqi')) list.push('jieqi')
    clean.list = list
  }
  if (isRecord(block.mix)) {
    const mixes = known(MIXES, block.mix.list)
    const def = known(MIXES, [block.mix.def])[0]
    clean.mix = mixes.length ? { list: mixes } : {}
    if (def && (!mixes.length || mixes.includes(def))) clean.mix.def = def
  }
  const def = known(PALETTES, [block.def])[0]
  if (def && def !== 'jieqi' && (!list.length || list.includes(def))) clean.def = def
  const accent: NonNullable<PaletteBlock['accent']> = {}
  for (const id of PALETTES.slice(0, 6)) {
    const { light, dark } = asRecord(asRecord(block.accent)[id])
    const colours = {
      ...(isColour(light) && { light: light.toUpperCase() }),
      ...(isColour(dark) && { dark: dark.toUpperCase() }),
    }
    if (Object.keys(colours).length) accent[id] = colours
  }
  if (Object.keys(accent).length) clean.accent = accent
  return clean
}

function picker(block: Source): SiteConfig['picker'] {
  const order = (value: unknown) => (value === 'time' ? 'time' : 'stem')
  return { year: order(block.year), month: order(block.month), day: order(block.day), hour: order(block.hour) }
}

function poster(block: Source): PosterBlock {
  const def = asRecord(block.def)
  const footer = asRecord(block.footerLine)
  const text = (value: unknown) => (typeof value === 'string' ? oneLine(value, 80) : '')
  const formats = ['square', 'tall', 'long', 'wide']
  const themes = ['ink', 'paper', 'seal']
  return {
    ver: version(block.ver) || 1,
    formats: choices(block.formats, formats),
    themes: choices(block.themes, themes).map(({ id, on }) => ({ id, on })),
    def: { format: known(formats, [def.format])[0] ?? 'square', theme: known(themes, [def.theme])[0] ?? 'paper' },
    footerLine: { zh: text(footer.zh), tw: text(footer.tw), en: text(footer.en) },
    showMemberId: block.showMemberId !== false,
    showQr: block.showQr !== false,
  }
}

/** The known ids of a list as they were given, then those that it leaves out. */
function choices(list: unknown, ids: string[]): PosterBlock['formats'] {
  const given = (Array.isArray(list) ? list : []).map((entry, i) => {
    const { id, on, order } = typeof entry === 'string' ? { id: entry } : (asRecord(entry) as Source)
    const at = Number.parseInt(String(order), 10)
    return { id: String(id), on: on !== false, order: Number.isNaN(at) ? i : at }
  })
  const chosen = given.filter(({ id }, i) => ids.includes(id) && given.findIndex(other => other.id === id) === i)
  for (const id of ids) if (!chosen.some(entry => entry.id === id)) chosen.push({ id, on: true, order: chosen.length })
  return chosen
}

function share(block: Source): SiteConfig['share'] {
  const host = String(block.host ?? '')
    .trim()
    .toLowerCase()
    .replace(/^https?:\/\//, '')
    .replace(/[/?#].*$/, '')
  const label = '[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?'
  return host.length <= 80 && new RegExp(`^${label}(?:\\.${label})+$`).test(host) ? { host } : undefined
}

function shensha(block: Source): SiteConfig['shensha'] {
  const clean: NonNullable<SiteConfig['shensha']> = { ver: shortText(block.ver, 20) }
  const variants: Record<string, string> = {}
  const ext: Record<string, boolean> = {}
  const sent = asRecord(block.variants)
  for (const star of Object.keys(sent).slice(0, 40)) {
    const value = sent[star]
    const text = typeof value === 'number' || typeof value === 'string' ? String(value) : ''
    if (isStar(star) && text && text.length <= 32) variants[star] = text
  }
  const flags = asRecord(block.ext)
  for (const star of Object.keys(flags).slice(0, 120)) {
    const value = flags[star]
    if (isStar(star) && typeof value === 'boolean') ext[star] = value
  }
  const order = unique((Array.isArray(block.order) ? block.order : []).slice(0, 120).filter(isStar))
  if (Object.keys(variants).length) clean.variants = variants
  if (Object.keys(ext).length) clean.ext = ext
  if (order.length) clean.order = order
  return clean
}

function isColour(value: unknown): value is string {
  return typeof value === 'string' && /^#[0-9a-f]{6}$/i.test(value)
}

/** Names of symbolic stars; `__proto__` would write into the table instead of to it. */
function isStar(value: unknown): value is string {
  return typeof value === 'string' && value !== '__proto__' && /^[a-z_]\w{0,31}$/i.test(value)
}

function unique<T>(list: T[]): T[] {
  return list.filter((item, i) => list.indexOf(item) === i)
}

function known(ids: string[], list: unknown): string[] {
  return unique(Array.isArray(list) ? list.filter(id => ids.includes(id)) : [])
}

function shortText(value: unknown, length: number): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value).slice(0, length) : ''
}

/** One line without markup characters; cut between two words it ends with the first. */
function line(value: unknown, length: number): string {
  return cut((value == null ? '' : String(value)).replace(/[\r\n<>]/g, '').trim(), length).trim()
}

/** A version number from 1 on, else 0. */
function version(value: unknown): number {
  return Math.min(whole(value), 1_000_000_000)
}

/** A whole number from 1 on, also from a text that begins with one; else 0. */
function whole(value: unknown): number {
  return Math.max(Number.parseInt(String(value), 10) || 0, 0)
}
