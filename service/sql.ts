/** `npm run sql "select …"`: one statement for whoever runs the service, on the database that `npm start` uses. */
import { stat } from 'node:fs/promises'
import { holdFolder, InUse } from './store/one_process.ts'
import { openStore } from './store/open_store.ts'
import { Sql } from './store/sql.ts'

const { DATA_DIR = 'data', DATABASE_URL } = process.env
const folder = `${DATA_DIR}/database`
if (!DATABASE_URL) {
  const made = await stat(`${folder}/PG_VERSION`).catch((error: NodeJS.ErrnoException) => {
    console.error(
      error.code === 'ENOENT'
        ? `There is no database in ${folder}. Set DATA_DIR or DATABASE_URL as they are set for the service.`
        : error.message,
    )
    process.exit(1)
  })
  // the service could not open what another user leaves in the folder
  if (process.getuid && made.uid !== process.getuid()) {
    console.error(`${folder} belongs to the user of the service. Run this as that user: sudo -u '#${made.uid}' …`)
    process.exit(1)
  }
}
const hold = DATABASE_URL
  ? undefined
  : await holdFolder(folder).catch(error => {
      if (!(error instanceof InUse)) throw error
      console.error('The service is running. Stop it first: the embedded database bears one process only.')
      process.exit(1)
    })
const store = await openStore(DATABASE_URL ? { server: DATABASE_URL } : { folder })
try {
  console.table(await store.all(new Sql([process.argv.slice(2).join(' ')], [])))
} catch (error) {
  console.error((error as Error).message)
  process.exitCode = 1
}
await store.close()
await hold?.release()
