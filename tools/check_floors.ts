/** Fails when an import runs up the floors, reaches the page from pure code, or closes a circle. */
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, normalize, relative } from 'node:path'
import { FLOORS, SERVICE_FLOORS, SHARED } from './floors.ts'

const files = [...listFiles('src'), ...listFiles('service')]
const imports = new Map<string, string[]>()
const faults: string[] = []

for (const file of files) {
  const text = readFileSync(file, 'utf8')
  const found: string[] = []
  // Only relative paths in single quotes are found, after from, a bare import or import(); type
  // imports count too.
  for (const m of text.matchAll(/(?:\bfrom\s+|\bimport\s+|\bimport\()\s*'(\.[^']+)'/g)) {
    const target = normalize(join(dirname(file), m[1]!.replace(/\?.*$/, '')))
    if (!target.endsWith('.ts')) continue
    found.push(target)
    // Service may enter src only below the SHARED paths, and src may not enter service. Floors are
    // not compared across houses, as each has its own list.
    if (house(file) !== house(target)) {
      if (house(target) !== 'src' || !SHARED.some(shared => target.startsWith(shared)))
        faults.push(`${file} reaches into the other house: ${target}`)
      continue
    }
    const [from, to] = [floor(file), floor(target)]
    // A file on an unlisted floor has -1, which floor() has already reported; without the first
    // test its imports of listed floors would be faults too.
    if (from >= 0 && to > from) faults.push(`${file} reaches up to ${target}`)
  }
  imports.set(file, found)
}

const state = new Map<string, 'open' | 'done'>()
/**
 * Goes depth first. An open file is still on the trail, so meeting it again closes a circle: with
 * a, b, c and then b again, the trail is cut at b and told as b -> c -> b.
 */
function visit(file: string, trail: string[]): void {
  if (state.get(file) === 'done') return
  if (state.get(file) === 'open') {
    faults.push(`circle: ${[...trail.slice(trail.indexOf(file)), file].join(' -> ')}`)
    return
  }
  state.set(file, 'open')
  for (const next of imports.get(file) ?? []) visit(next, [...trail, file])
  state.set(file, 'done')
}
for (const file of files) visit(file, [])

for (const fault of faults) console.error(fault)
if (faults.length) process.exit(1)
console.log(`floors: ${files.length} files, all imports point down`)

function house(file: string): string {
  return relative('.', file).split('/')[0]!
}

function floor(file: string): number {
  const [, name = ''] = relative('.', file).split('/')
  const floors = house(file) === 'service' ? SERVICE_FLOORS : FLOORS
  // A file right under its house, such as src/x.ts, stands above all floors: it may import from
  // any, and nothing on a floor may import it.
  if (name.endsWith('.ts')) return floors.length
  const at = floors.indexOf(name)
  if (at < 0) faults.push(`${file}: the floor "${name}" is not in tools/floors.ts`)
  return at
}

function listFiles(root: string): string[] {
  const names = readdirSync(root, { recursive: true, encoding: 'utf8' })
  return names
    .filter(f => f.endsWith('.ts') && !/\.(test|d)\.ts$/.test(f))
    .map(f => join(root, f))
    .sort()
}
