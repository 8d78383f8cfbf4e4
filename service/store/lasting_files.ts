/**
 * The folder of the embedded database, whose engine asks for files to be flushed and gets the disk's word for it. Without
 * this a power cut takes what was confirmed in the last seconds, and may leave a database that cannot be opened.
 */
import { closeSync, fsyncSync, openSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { PGlite, type PGliteOptions } from '@electric-sql/pglite'
import { NodeFS } from '@electric-sql/pglite/nodefs'

type Stream = { nfd?: number; node: unknown }
/** What the engine's module has beside its types: the files of this machine, which know no flushing of their own. */
interface Files {
  NODEFS: { realPath(node: unknown): string; stream_ops: { fsync?: (stream: Stream) => number } }
  FS: { ErrnoError: new (errno: number) => Error }
}
const EIO = 29

class LastingFiles extends NodeFS {
  override async init(db: PGlite, options: Parameters<NodeFS['init']>[1]) {
    const made = await super.init(db, options)
    made.emscriptenOpts.preRun?.push(module => {
      const { NODEFS, FS } = module as unknown as Files
      NODEFS.stream_ops.fsync = ({ nfd, node }) => {
        try {
          // a folder is open for the engine, but not for the machine
          if (nfd === undefined) flush(NODEFS.realPath(node))
          else fsyncSync(nfd)
          return 0
        } catch {
          throw new FS.ErrnoError(EIO)
        }
      }
    })
    return made
  }
}

/** Options for a database in the folder that has on disk what it has confirmed. */
export function lasting(folder: string): PGliteOptions {
  return {
    fs: new LastingFiles(folder),
    startParams: [
      // "-F" stands for: do not flush
      ...PGlite.defaultStartParams.filter(param => param !== '-F'),
      ...['-c', 'wal_sync_method=fsync'],
      // old pieces of the log are not kept for reuse: what was deleted can be read in them
      ...['-c', 'wal_recycle=off'],
    ],
  }
}

/** Brings a file or a folder's list of names to the disk. */
export function flush(path: string): void {
  const file = openSync(path, 'r')
  try {
    fsyncSync(file)
  } finally {
    closeSync(file)
  }
}

/** The same with all that lies in the folder. */
export function flushAll(folder: string): void {
  for (const entry of readdirSync(folder, { withFileTypes: true })) {
    const path = join(folder, entry.name)
    if (entry.isDirectory()) flushAll(path)
    else flush(path)
  }
  flush(folder)
}
