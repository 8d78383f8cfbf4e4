/** The device's key-value storage. Reads bear anything, writes say whether they worked. */

type Area = 'localStorage' | 'sessionStorage'

let failure: unknown

/** What the last failure threw; it tells a full storage from one that refuses. */
export function writeError(): unknown {
  return failure
}

/** The value of a JSON text; undefined when it is none. */
export function parseJson(text: string | null): unknown {
  try {
    return text === null ? undefined : JSON.parse(text)
  } catch {
    return undefined
  }
}

function box(area: Area) {
  return {
    /** The stored text, or null when there is none or storage refuses. */
    read(key: string): string | null {
      try {
        return window[area].getItem(key)
      } catch {
        return null
      }
    },
    /** The same for who writes what follows from it: undefined when storage refuses, which is not an empty one. */
    find(key: string): string | null | undefined {
      try {
        return window[area].getItem(key)
      } catch (error) {
        failure = error
        return undefined
      }
    },
    /** Stores a text; false when storage is full or refuses, and then the old value still stands. */
    write(key: string, text: string): boolean {
      try {
        window[area].setItem(key, text)
        return true
      } catch (error) {
        failure = error
        return false
      }
    },
    /** The stored JSON value, parsed afresh at each call; undefined when missing or damaged. Check it before use. */
    readJson(key: string): unknown {
      return parseJson(this.read(key))
    },
    writeJson(key: string, value: unknown): boolean {
      try {
        window[area].setItem(key, JSON.stringify(value))
        return true
      } catch (error) {
        failure = error
        return false
      }
    },
    /** The keys of everything stored. */
    keys(): string[] {
      try {
        const box = window[area]
        return Array.from({ length: box.length }, (_, i) => box.key(i)!)
      } catch {
        return []
      }
    },
    remove(key: string): void {
      try {
        window[area].removeItem(key)
      } catch {
        // storage that refuses holds nothing to remove
      }
    },
  }
}

/** Kept on the device. */
export const local = box('localStorage')
/** Kept until the page's tab is closed. */
export const session = box('sessionStorage')

/** The value when it is a text, else an empty one. */
export function asText(value: unknown): string {
  return typeof value === 'string' ? value : ''
}

/** Whether it is a plain record, and neither a list nor null. */
export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

/** The value when it is a plain record, else an empty one: for JSON from storage and the network. */
export function asRecord(value: unknown): Record<string, unknown> {
  return isRecord(value) ? value : {}
}
