/**
 * A log of the last failures, kept on the device for the diagnostics page and sent nowhere. The page's head installs it
 * before all other scripts, so this file needs next to nothing.
 */
import { faults } from '../base/guard.ts'
import { asRecord, local } from '../base/storage.ts'

export interface ErrorLogEntry {
  /** Milliseconds since 1970. */
  t: number
  /** The message without addresses and long numbers. */
  m: string
  /** Path of the script. */
  f: string
  /** Line and column in it. */
  l: number
  c: number
}

export const ERROR_LOG = 'qw_err_log'
const KEPT = 20

/** The message with personal data taken out: e-mail addresses and runs of six digits or more. */
export function scrub(message: unknown): string {
  return String(message ?? '')
    .replace(/[^\s'"@]+@[^\s'"@]+/g, '[email]')
    .replace(/\d{6,}/g, '[n]')
    .replace(/\s+/g, ' ')
    .slice(0, 200)
}

/** Adds a failure to the log. Never fails itself. */
export function qwErrPut(message: unknown, file?: unknown, line?: unknown, column?: unknown): void {
  try {
    const list = local.readJson(ERROR_LOG)
    const entry: ErrorLogEntry = {
      t: Date.now(),
      m: scrub(message),
      f: path(file),
      l: Number(line) || 0,
      c: Number(column) || 0,
    }
    while (JSON.stringify(entry).length > 300 && entry.m.length > 10) entry.m = entry.m.slice(0, -20)
    local.writeJson(ERROR_LOG, [...(Array.isArray(list) ? list : []), entry].slice(-KEPT))
  } catch {
    // a message that cannot even be read as text is lost
  }
}

function path(file: unknown): string {
  return String(file ?? '')
    .replace(/^[a-z-]+:\/\/[^/]*\/?/i, '')
    .replace(/\?.*$/, '')
    .slice(-60)
}

/** Sends what `guard` catches to the log. Each bundle of scripts has its own guard and calls this for itself. */
export function logFaults(): void {
  faults.provide({ note: (where, error) => qwErrPut(`${where}: ${reason(error)}`) })
}

function reason(error: unknown): string {
  const { message } = (error ?? {}) as { message?: unknown }
  return String(message ?? error)
}

/** Starts the log: uncaught errors, unhandled rejections, and whatever calls `window.qwErrPut`. */
export function installErrorLog(): void {
  Object.assign(window, { qwErrPut })
  logFaults()
  window.addEventListener(
    'error',
    event => {
      if (event.target instanceof Element) return
      qwErrPut(event.message || reason(event.error) || 'Error', event.filename, event.lineno, event.colno)
    },
    true,
  )
  window.addEventListener('unhandledrejection', event => {
    qwErrPut(`Unhandled rejection: ${reason(event.reason)}`, asRecord(event.reason).fileName)
  })
}
