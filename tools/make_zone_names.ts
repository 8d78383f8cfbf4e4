/**
 * Writes `src/almanac/terms/zones.data.ts`: the time zones of the world and what their cities are called in Chinese.
 * `node tools/run.mjs tools/make_zone_names.ts FOLDER`, where FOLDER holds the installed npm package cldr-dates-full.
 * The zones are those that Node 20 lists.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** Where the package has another form than the app. */
const OWN: Record<string, string> = {
  'Pacific/Enderbury': '恩德伯里岛',
  'Antarctica/Troll': '特罗尔站',
}

interface Names {
  exemplarCity?: string
  [part: string]: Names | string | undefined
}

const file = join(process.argv[2] ?? '', 'node_modules/cldr-dates-full/main/zh/timeZoneNames.json')
const { zone } = JSON.parse(readFileSync(file, 'utf8')).main.zh.dates.timeZoneNames as { zone: Names }

function city(id: string): string {
  const names = id.split('/').reduce<Names>((part, name) => (part[name] as Names | undefined) ?? {}, zone)
  const name = OWN[id] ?? names.exemplarCity
  if (!name) throw new Error(`no name for ${id}`)
  return name
}

const rows = Intl.supportedValuesOf('timeZone')
  .filter(id => id.includes('/'))
  .sort()
  .map(id => `${id} ${city(id)}`)
writeFileSync(
  'src/almanac/terms/zones.data.ts',
  `// made by tools/make_zone_names.ts
/*! Names of cities: Unicode CLDR, (c) 2004-2026 Unicode, Inc., Unicode License v3 */
export const ZONES_TEXT = \`${rows.join('\n')}\`
`,
)
console.log(`${rows.length} zones`)
