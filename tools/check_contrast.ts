/**
 * Checks the colours of every set in src/shell/tokens.css: text has at least 4.5:1 to the grounds that it stands on, also
 * where a term's drawing lies behind it, and light and dark are the same whether the user has chosen them or the system.
 * What stands where is measured on the page itself (e2e/season.test.ts).
 */
import { readFileSync } from 'node:fs'

const ENOUGH = 4.5

/** Text colours and the grounds that they stand on. */
const TEXT: Record<string, string[]> = {
  '--ink': ['--paper', '--card', '--paper-deep'],
  '--ink-soft': ['--paper', '--card', '--paper-deep'],
  '--seal-text': ['--paper', '--card'],
  '--on-seal': ['--seal', '--wood', '--fire', '--earth', '--metal', '--water'],
  '--danger': ['--paper', '--card'],
  '--ok': ['--paper', '--card'],
  '--yi': ['--paper', '--card'],
  '--ji': ['--paper', '--card'],
  // answers, chips and toasts in ink
  '--card': ['--ink'],
  ...Object.fromEntries(
    ['--wood', '--fire', '--earth', '--metal', '--water', '--slate', '--violet'].map(name => [
      name,
      ['--paper', '--card'],
    ]),
  ),
}

/** The light colours of the solar terms are given: words in wells are in ink there. */
const SEASONAL: Record<string, number> = { '--ink-soft on --paper-deep': 4.1 }
/** What stands over a term's drawing: words in ink, and the large pillars, which need less. */
const DRAWN: Record<string, number> = {
  '--ink': ENOUGH,
  '--wood': 3,
  '--fire': 3,
  '--earth': 3,
  '--metal': 3,
  '--water': 3,
}

interface Rule {
  dark: boolean
  selectors: string[]
  values: [name: string, value: string][]
}

type Root = Record<string, string>

function readRules(css: string): Rule[] {
  const rules: Rule[] = []
  const read = (text: string, dark: boolean) => {
    for (const [, selectors, body] of text.matchAll(/([^{}]+)\{([^{}]*)\}/g)) {
      const values = Array.from(
        body!.matchAll(/(--[\w-]+)\s*:\s*([^;]+)/g),
        m => [m[1]!, m[2]!.trim()] as [string, string],
      )
      rules.push({ dark, selectors: selectors!.split(',').map(one => one.trim()), values })
    }
  }
  const plain = css.replace(/\/\*[\s\S]*?\*\//g, '')
  const media = /@media ([^{]+)\{((?:[^{}]*\{[^{}]*\})*)\s*\}/g
  read(plain.replace(media, ''), false)
  for (const [, query, body] of plain.matchAll(media))
    if (query!.includes('prefers-color-scheme:dark')) read(body!, true)
  return rules
}

/** How strongly a selector holds for the root element; undefined when it does not. */
function weight(selector: string, root: Root): number | undefined {
  const conditions = selector.match(/^:root((?:\[[^\]]+\]|:not\(\[[^\]]+\]\))*)$/)?.[1]
  if (conditions === undefined) return undefined
  const parts = conditions.match(/:not\([^)]+\)|\[[^\]]+\]/g) ?? []
  const holds = parts.every(part => {
    const [, name, value] = /\[([\w-]+)(?:="([^"]*)")?\]/.exec(part)!
    const has = value === undefined ? name! in root : root[name!] === value
    return part.startsWith(':not') ? !has : has
  })
  return holds ? parts.length : undefined
}

/** The colours that a root element with these attributes has. */
function colours(rules: readonly Rule[], root: Root, dark: boolean): Map<string, string> {
  const found = new Map<string, { value: string; weight: number }>()
  for (const rule of rules) {
    if (rule.dark && !dark) continue
    const held = rule.selectors.flatMap(selector => weight(selector, root) ?? [])
    if (!held.length) continue
    const strongest = Math.max(...held)
    for (const [name, value] of rule.values) {
      if (strongest >= (found.get(name)?.weight ?? 0)) found.set(name, { value, weight: strongest })
    }
  }
  const resolve = (value: string): string =>
    value.replace(/var\((--[\w-]+)\)/g, (_, name: string) => resolve(found.get(name)?.value ?? ''))
  return new Map([...found].map(([name, { value }]) => [name, resolve(value)]))
}

function luminance(colour: string): number {
  const hex = /^#([0-9a-f]{6})$/i.exec(colour)?.[1]
  if (!hex) throw new Error(`not a colour: ${colour}`)
  const [r, g, b] = [0, 2, 4].map(at => {
    const share = Number.parseInt(hex.slice(at, at + 2), 16) / 255
    return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * r! + 0.7152 * g! + 0.0722 * b!
}

/** A colour with a given opacity on a ground. */
function over(colour: string, ground: string, opacity: number): string {
  const mixed = [1, 3, 5].map(at => {
    const [top, below] = [colour, ground].map(hex => Number.parseInt(hex.slice(at, at + 2), 16))
    return Math.round(top! * opacity + below! * (1 - opacity))
  })
  return `#${mixed.map(part => part.toString(16).padStart(2, '0')).join('')}`
}

function contrast(a: string, b: string): number {
  const [dark, light] = [luminance(a), luminance(b)].sort((x, y) => x - y)
  return (light! + 0.05) / (dark! + 0.05)
}

/** All sets by name, with the attributes that choose them. */
function sets(): [string, Root][] {
  const palette = (id: string, more: Root = {}) => ({ 'data-palette': id, ...more })
  return [
    ...['wood', 'fire', 'earth', 'metal', 'water'].map((id): [string, Root] => [id, palette(id)]),
    ...['hehe', 'jinxiu'].map((mix): [string, Root] => [`mix ${mix}`, palette('mix', { 'data-mix': mix })]),
    ...['mu', 'huo', 'tu', 'jin', 'shui'].map((el): [string, Root] => [
      `mix suiri ${el}`,
      palette('mix', { 'data-mix': 'suiri', 'data-mix-el': el }),
    ]),
    ...Array.from({ length: 24 }, (_, term): [string, Root] => [
      `term ${term}`,
      palette('jieqi', { 'data-jq': String(term) }),
    ]),
  ]
}

const rules = readRules(readFileSync('src/shell/tokens.css', 'utf8'))
const faults: string[] = []
let pairs = 0

function check(name: string, set: Map<string, string>, exceptions: Record<string, number>): void {
  for (const text of Object.keys(TEXT)) {
    for (const ground of TEXT[text]!) {
      pairs++
      const pair = `${text} on ${ground}`
      const ratio = contrast(set.get(text) ?? '', set.get(ground) ?? '')
      if (ratio < (exceptions[pair] ?? ENOUGH)) faults.push(`${name}: ${pair} has ${ratio.toFixed(2)}`)
    }
  }
}

function checkDrawn(name: string, set: Map<string, string>): void {
  const get = (token: string) => set.get(token) ?? ''
  const ground = over(get('--jq-mc'), get('--paper'), Number(get('--jq-mop')))
  for (const text of Object.keys(DRAWN)) {
    pairs++
    const ratio = contrast(get(text), ground)
    if (ratio < DRAWN[text]!) faults.push(`${name}: ${text} over the drawing has ${ratio.toFixed(2)}`)
  }
}

function same(name: string, chosen: Map<string, string>, bySystem: Map<string, string>): void {
  for (const [token, value] of chosen) {
    const other = bySystem.get(token)
    if (other !== value) faults.push(`${name}: ${token} is ${value} when chosen, ${other} by the system`)
  }
}

for (const [name, root] of sets()) {
  const light = colours(rules, { ...root, 'data-theme': 'paper' }, true)
  const dark = colours(rules, { ...root, 'data-theme': 'dark' }, false)
  check(`${name}, light`, light, root['data-jq'] ? SEASONAL : {})
  check(`${name}, dark`, dark, {})
  if (root['data-jq']) for (const [theme, set] of Object.entries({ light, dark })) checkDrawn(`${name}, ${theme}`, set)
  same(`${name}, light`, light, colours(rules, root, false))
  same(`${name}, dark`, dark, colours(rules, root, true))
}

for (const fault of faults) console.error(fault)
console.log(faults.length ? `${faults.length} faults in the colours` : `${pairs} pairs of colours can be read`)
process.exit(faults.length ? 1 : 0)
