/**
 * Writes src/home/first_tiles.html: the day's card and the tiles of home as they are shipped, for the first paint, which
 * does not wait for a script. `node tools/run.mjs tools/make_home.ts` after a change of the layout, a tile or an icon.
 */
import { writeFileSync } from 'node:fs'
import { firstTiles } from '../src/home/first_tiles.ts'

writeFileSync('src/home/first_tiles.html', firstTiles())
process.exit(0)
