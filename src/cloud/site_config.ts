/**
 * The remote site configuration, cleaned as it enters: what is malformed is left out, and whoever reads a block
 * applies defaults of their own. Cleaning a clean configuration changes nothing. Texts still need escaping.
 */
import { asRecord } from '../base/storage.ts'
import { type ReleaseConfig, releaseConfig } from './release_config.ts'

export interface SiteConfig {
  auth?: AuthBlock
  brand?: Record<string, string | number>
  fab?: { ver: number; style: 'panel' | 'stack'; items: { k: string; on: boolean }[] }
  langs?: { list: string[]; def: string }
  palette?: PaletteBlock
  release?: ReleaseConfig
  picker?: Record<'year' | 'month' | 'day' | 'hour', 'time' | 'stem'>
  shell?: { rotate: boolean }
  share?: { host: string }
  shensha?: { ver: string; variants?: Record<string, string>; ext?: Record<string, boolean>; order?: string[] }
}

export interface AuthBlock {
  ver?: number
  splash?: boolean
  email?: boolean
  guestApp?: boolean
  guestWeb?: boolean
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
  take('langs', langs)
  take('palette', palette)
  take('picker', picker)
  take('release', releaseConfig)
  take('shell', block => ({ rotate: block.rotate === true }))
  take('share', share)
  take('shensha', shensha)
  return site
}

function auth(block: Source): AuthBlock {
  const clean: AuthBlock = {}
  const ver = version(block.ver)
  if (ver) clean.ver = ver
  for (const key of ['splash', 'email', 'guestApp', 'guestWeb'] as const) {
    const value = block[key]
    if (typeof value === 'boolean') clean[key] = value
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
const BRAND_TERMS: Record<string, [number, number, number]> = {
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
  read(BRAND_TERMS, false)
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

function isRecord(value: unknown): value is Source {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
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

/** One line without markup characters. */
function line(value: unknown, length: number): string {
  return (value == null ? '' : String(value))
    .replace(/[\r\n<>]/g, '')
    .trim()
    .slice(0, length)
}

/** A version number from 1 on, else 0. */
function version(value: unknown): number {
  const n = Number.parseInt(String(value), 10)
  return n >= 1 ? Math.min(n, 1_000_000_000) : 0
}
