/**
 * Style sheets that come with a part of the app stay on the page when another part is opened. So each of their rules names
 * a class or an id that stands in the markup of its own part alone.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'

const texts = new Map(
  (readdirSync('src', { recursive: true }) as string[])
    .filter(name => /\.(ts|html|css)$/.test(name) && !/\.(test|data)\.ts$/.test(name))
    .map(name => [join('src', name), readFileSync(join('src', name), 'utf8')]),
)
const files = Array.from(texts.keys())

/** A file with all that it imports at once. */
function brought(file: string, found = new Set<string>()): Set<string> {
  if (found.has(file) || !texts.has(file)) return found
  found.add(file)
  for (const [, other] of texts.get(file)!.matchAll(/(?:\bfrom|\bimport) '(\.[^']+)'/g))
    brought(join(dirname(file), other!), found)
  return found
}

const linked = Array.from(
  readFileSync('index.html', 'utf8').matchAll(/href="\/(src\/[^"]+\.css)"/g),
  ([, sheet]) => sheet!,
)
const atStart = new Set([...linked, ...brought('src/main.ts'), ...brought('src/main_late.ts')])
const parts = files.flatMap(file =>
  Array.from(texts.get(file)!.matchAll(/\bimport\('(\.[^']+)'\)/g), ([, part]) => brought(join(dirname(file), part!))),
)

/** Whether the markup of a file is never seen without the sheet, or belongs to the same page of the same house. */
function goesWith(sheet: string, file: string): boolean {
  if (file.startsWith(`${dirname(sheet)}/`)) return true
  if (file.endsWith('.html')) return file.split('/')[1] === sheet.split('/')[1]
  return !atStart.has(file) && parts.every(part => part.has(sheet) || !part.has(file))
}

const selectors = (css: string) =>
  Array.from(css.replace(/\/\*[\s\S]*?\*\//g, '').matchAll(/([^{};]+)\{[^{}]*\}/g), ([, list]) => list!.trim())
    .flatMap(list => list.split(/,\s*(?![^(]*\))/))
    .filter(selector => !/^(from|to|[\d.]+%|@.*)$/.test(selector))

/** The classes (`.name`) and ids (`#name`) that an element must have, or one around or before it. */
const named = (selector: string) => selector.replace(/:not\([^)]*\)|\[[^\]]*\]/g, '').match(/[.#][a-z][\w-]*/gi) ?? []

const classesIn = (selector: string) => named(selector).filter(name => name.startsWith('.'))

const quoted = (code: string) => (code.replace(/===? '[^']*'/g, '').match(/'[^']*'/g) ?? []).join(' ')

/** Those that a file writes into markup, and those that the sheets of the start know. */
function written(file: string): string[] {
  const text = texts.get(file)!
  if (file.endsWith('.css')) return atStart.has(file) ? selectors(text).flatMap(classesIn) : []
  const markup = /\b(class|id)="((?:\$\{[^}]*\}|[^"])*)"|\b(?:classList\.\w+\(|className \+?= |class: )([^)\n]*)/g
  return Array.from(text.matchAll(markup)).flatMap(([, kind, value, code]) => {
    const words = value?.replace(/\$\{([^}]*)\}/g, (_, inner: string) => quoted(inner)) ?? quoted(code!)
    return (words.match(/[a-z][\w-]*/gi) ?? []).map(word => (kind === 'id' ? '#' : '.') + word)
  })
}

const late = files.filter(file => file.endsWith('.css') && !atStart.has(file) && parts.some(part => part.has(file)))
const places = new Map<string, Set<string>>()
const stands = (name: string, file: string) => places.set(name, (places.get(name) ?? new Set()).add(file))
for (const file of files) for (const name of written(file)) stands(name, file)
// a name that is put together stands in no markup, but the sheets of its part know it
const inMarkup = new Set(places.keys())
for (const sheet of late)
  for (const name of selectors(texts.get(sheet)!).flatMap(classesIn)) if (!inMarkup.has(name)) stands(name, sheet)

test('late style sheets reach only their own part', () => {
  const astray = late.flatMap(sheet => {
    const own = (name: string) => Array.from(places.get(name) ?? []).every(file => goesWith(sheet, file))
    return selectors(texts.get(sheet)!)
      .filter(selector => !named(selector).some(own))
      .map(selector => `${sheet}: ${selector}`)
  })
  expect(late.length).toBeGreaterThan(40)
  expect(astray).toEqual([])
})
