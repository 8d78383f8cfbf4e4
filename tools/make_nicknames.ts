/**
 * Writes the default nicknames, `src/cloud/nickpool.data.ts`, from the word lists in `tools/nicknames.txt`:
 * `node tools/run.mjs tools/make_nicknames.ts`. People without a nickname are given one by its place in the list, so
 * every change gives many of them another name.
 */
import { readFileSync, writeFileSync } from 'node:fs'

/** How many names of two, three and four characters there are. */
const WANTED = [3264, 1369, 911]

interface Theme {
  title: string
  names: string[]
  not: string[]
}

const themes: Theme[] = []
for (const line of readFileSync('tools/nicknames.txt', 'utf8').split('\n')) {
  const theme = themes[themes.length - 1]
  if (line.startsWith('# ')) themes.push({ title: line.slice(2), names: [], not: [] })
  else if (!theme || !line) continue
  else if (line.startsWith('- ')) theme.not.push(...line.slice(2).split(' '))
  else {
    const [heads = [], tails = []] = line.split(' × ').map(words => words.split(' '))
    theme.names.push(...heads.flatMap(head => tails.map(tail => head + tail)))
  }
}

const pool = new Set<string>()
const wordLists = themes.map(({ title, names, not }, at) => {
  const fresh = names.filter(name => !pool.has(name) && !not.includes(name))
  const row = WANTED.flatMap((wanted, i) => {
    // an even share for each theme; the first ones take what is left over
    const share = Math.floor(wanted / themes.length) + (at < wanted % themes.length ? 1 : 0)
    const taken = [...new Set(fresh)].filter(name => name.length === i + 2).slice(0, share)
    if (taken.length < share) throw new Error(`${title}: ${taken.length} of ${share} names with ${i + 2} characters`)
    return taken
  })
  for (const name of row) pool.add(name)
  return row.join(' ')
})

writeFileSync(
  'src/cloud/nickpool.data.ts',
  `/** Default nicknames, a theme a line. The order counts. Made by tools/make_nicknames.ts. */
export const NICKPOOL: readonly string[] = \`
${wordLists.join('\n')}
\`
  .trim()
  .split(/\\s/)
`,
)
console.log(`${pool.size} nicknames`)
process.exit(0)
