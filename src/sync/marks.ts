/**
 * What this device knows of the cloud's versions: which it has seen last, and which it has sent without an answer. Each is
 * a list in storage, by id of the record, and belongs to the signed-in user.
 */
import type { Put } from '../archive/list_store.ts'
import { asRecord, local, parseJson } from '../base/storage.ts'
import { qwNsKey } from '../cloud/keys.ts'
import { newer, type RowVersion, rowVersion, type Seen, same } from './versions.ts'

/** While the storage refuses to take a list, it is kept here, with the text that it should have replaced. */
const unstored = new Map<string, { text: string; over: string | null }>()

class Marks<T> {
  private read: { text: string | null; marks: ReadonlyMap<string, T> } = { text: null, marks: new Map() }
  private readonly name: string
  private readonly markOf: (stored: unknown) => T

  constructor(name: string, markOf: (stored: unknown) => T) {
    this.name = name
    this.markOf = markOf
  }

  private text(): string | null {
    const key = qwNsKey(this.name)
    const text = local.read(key)
    const kept = unstored.get(key)
    return kept && kept.over === text ? kept.text : text
  }

  all(): ReadonlyMap<string, T> {
    const text = this.text()
    if (text !== this.read.text) this.read = { text, marks: this.parse(text) }
    return this.read.marks
  }

  private parse(text: string | null): Map<string, T> {
    return new Map(Object.entries(asRecord(parseJson(text))).map(([id, mark]) => [id, this.markOf(mark)]))
  }

  /** The list as it is to be stored with a change. */
  put(change: (marks: Map<string, T>) => void): Put<string> {
    const marks = new Map(this.all())
    change(marks)
    return { key: qwNsKey(this.name), text: JSON.stringify(Object.fromEntries(marks)) }
  }

  change(change: (marks: Map<string, T>) => void): void {
    const { key, text } = this.put(change)
    if (text === (this.text() ?? '{}')) return
    if (local.write(key, text)) unstored.delete(key)
    else unstored.set(key, { text, over: local.read(key) })
  }
}

/** The last version sent, and those before it that may have arrived as well. */
interface Sent extends Seen {
  or?: Seen[]
}

function seenOf(stored: unknown): Seen {
  const { h, b, d } = asRecord(stored)
  const hashes = { ...(typeof h === 'number' && { h }), ...(typeof b === 'number' && { b }) }
  return { ...rowVersion(stored), ...hashes, ...(d === 1 && { d }) }
}

function sentOf(stored: unknown): Sent {
  const { or } = asRecord(stored)
  return { ...seenOf(stored), ...(Array.isArray(or) && { or: or.map(seenOf) }) }
}

const versionsOf = (sent: Sent | undefined): Seen[] => (sent ? [seenOf(sent), ...(sent.or ?? [])] : [])

/** Answers can come in another order than the writes, but a row never goes back to an older version. */
function raise(marks: Map<string, Seen>, versions: Iterable<readonly [id: string, version: Seen]>): void {
  for (const [id, version] of versions) {
    const known = marks.get(id)
    if (!known || !newer(known, version)) marks.set(id, version)
  }
}

/** More than this many attempts in a row without an answer are not remembered. */
const ATTEMPTS = 8

/** The marks of one collection: charts, or saved comparisons and matches. */
export class Known {
  private readonly seenMarks: Marks<Seen>
  private readonly sentMarks: Marks<Sent>

  constructor(seen: string, sent: string) {
    this.seenMarks = new Marks(seen, seenOf)
    this.sentMarks = new Marks(sent, sentOf)
  }

  /** The version that the cloud had when this device looked last. */
  seen = (id: string): Seen | null => this.seenMarks.all().get(id) ?? null

  /** The versions that this device has sent without learning what became of them. */
  sent = (id: string): Seen[] => versionsOf(this.sentMarks.all().get(id))

  /** Both as they are now, whatever is noted later. */
  snapshot() {
    const [seen, sent] = [this.seenMarks.all(), this.sentMarks.all()]
    return { seen, sent: (id: string) => versionsOf(sent.get(id)) }
  }

  /** Remembers versions that are about to be sent. */
  noteSent(versions: readonly (readonly [id: string, version: Seen])[]): void {
    this.sentMarks.change(marks => {
      for (const [id, version] of versions) {
        const before = this.sent(id).filter(other => !same(other, version))
        marks.set(id, before.length ? { ...version, or: before.slice(0, ATTEMPTS) } : version)
      }
    })
  }

  /** The seen versions as they are to be stored together with what they have led to. */
  seenPut(versions: Iterable<readonly [id: string, version: Seen]>): Put<string> {
    return this.seenMarks.put(marks => raise(marks, versions))
  }

  /** The cloud has said which version of a record it has now: what was sent before has arrived, or never will. */
  noteSeen(versions: Iterable<readonly [id: string, version: Seen]>): void {
    const answered = [...versions]
    if (!answered.length) return
    this.seenMarks.change(marks => raise(marks, answered))
    this.settle(answered)
  }

  /** The cloud has nothing of these any more. */
  forget(ids: readonly string[]): void {
    if (!ids.length) return
    this.seenMarks.change(marks => {
      for (const id of ids) marks.delete(id)
    })
  }

  /** What was sent before these versions has arrived, or never will. */
  settle(versions: readonly (readonly [id: string, version: RowVersion])[]): void {
    if (!this.sentMarks.all().size) return
    this.sentMarks.change(marks => {
      for (const [id, version] of versions) {
        const left = this.sent(id).filter(sent => newer(sent, version))
        if (left.length) marks.set(id, left.length > 1 ? { ...left[0]!, or: left.slice(1) } : left[0]!)
        else marks.delete(id)
      }
    })
  }
}
