/**
 * Packs the almanac's table into `src/calendar/almanac/rows.data.ts`: for each of the twelve solar months and each of
 * the sixty day pillars the gods of the day, what it is good for and what it forbids. It is read from a folder with
 * `almanac-days.tsv` (month, pillar, good gods, bad ones, good for, forbidden) and `almanac-activities.tsv`.
 *
 *     node tools/run.mjs tools/make_almanac.ts FOLDER            writes the table
 *     node tools/run.mjs tools/make_almanac.ts --check FOLDER    compares every row with what the app says
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { ACTIVITIES, almanacRow, LETTERS } from '../src/calendar/almanac/rows.ts'
import { BRANCHES, PILLARS } from '../src/calendar/ganzhi.ts'

const FILE = 'src/calendar/almanac/rows.data.ts'

const [option = '', folder = option] = process.argv.slice(2)
if (!folder) throw new Error('Name the folder of the tables.')
const rows = linesOf('almanac-days.tsv').map(line => line.split('\t'))
rows.forEach(([month, pillar], i) => {
  if (month !== BRANCHES[(Math.floor(i / 60) + 2) % 12] || pillar !== PILLARS[i % 60]) throw new Error(`row ${i + 1}`)
})
if (option === '--check') check()
else make()

function linesOf(name: string): string[] {
  const lines = readFileSync(join(folder, name), 'utf8').split('\n')
  return lines.filter(line => line && !line.startsWith('#'))
}

function make(): void {
  const activities = linesOf('almanac-activities.tsv').map(line => line.split('\t')[0]!)
  const columns = [namesIn(2), namesIn(3), activities, activities]
  const packed = columns.map((names, column) =>
    rows
      .map(row =>
        listOf(row[column + 2])
          .map(name => LETTERS.charAt(names.indexOf(name)))
          .join(''),
      )
      .join(' '),
  )
  const text = (name: string, value: string) => `export const ${name} = '${value}'\n`
  writeFileSync(
    FILE,
    '// made by tools/make_almanac.ts\n\n' +
      '/* Worked out from the rules of 《钦定协纪辨方书》 (1741). More in docs/data-sources.md. */\n' +
      '// names, then a word for each day of the table: a letter for each name in it\n' +
      text('GOOD_GODS', columns[0]!.join(' ')) +
      text('BAD_GODS', columns[1]!.join(' ')) +
      text('ACTIVITY_NAMES', activities.join(' ')) +
      ['GOOD', 'BAD', 'DO', 'AVOID'].map((name, i) => text(name, packed[i]!)).join(''),
  )
}

function listOf(cell = ''): string[] {
  return cell.split(' ').filter(Boolean)
}

/** The names of a column, the most frequent ones first. */
function namesIn(column: number): string[] {
  const count = new Map<string, number>()
  for (const row of rows) for (const name of listOf(row[column])) count.set(name, (count.get(name) ?? 0) + 1)
  return [...count.keys()].sort((a, b) => count.get(b)! - count.get(a)!)
}

function check(): void {
  const faults = rows.filter((row, i) => {
    const { good, bad, yi, ji } = almanacRow(Math.floor(i / 60), i % 60)
    return [good, bad, yi, ji].some((names, column) => names.join(' ') !== (row[column + 2] ?? ''))
  })
  for (const [month, pillar] of faults) console.log('differs:', month, pillar)
  console.log(`${rows.length} rows, ${ACTIVITIES.length} activities, ${faults.length} differences`)
  process.exitCode = faults.length ? 1 : 0
}
