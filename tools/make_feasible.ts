/** Writes the table of feasible pillars from the solar terms: `node tools/run.mjs tools/make_feasible.ts`. */
import { writeFileSync } from 'node:fs'
import { qwHash } from '../src/base/hash.ts'
import { feasibleCells } from './feasible_cells.ts'

const [first, last] = [1801, 2099]
const cells = feasibleCells(first, last)
const sum = qwHash(cells).toString(16).padStart(8, '0')
writeFileSync(
  'src/engine/feasible.data.ts',
  `// made by tools/make_feasible.ts\nexport const FIRST = ${first}\nexport const LAST = ${last}\nexport const SUM = '${sum}'\nexport const CELLS =\n  '${cells}'\n`,
)
console.log(`${cells.length / 4} months, ${sum}`)
