/** The newest versions of the app, cleaned as they enter. Versions are dotted numbers; what is missing is ''. */
import { asRecord } from '../base/storage.ts'

export interface AppRelease {
  latest: string
  /** The oldest version that still works with the service. */
  minVer: string
  /** Where the new version is to be had. */
  url: string
  /** What is new, an item a line. */
  notes: string
  notesTw: string
  notesEn: string
}

export interface ReleaseConfig {
  ver: number
  android: AppRelease
  ios: AppRelease
  web: { latest: string }
}

export function releaseConfig(source: Record<string, unknown>): ReleaseConfig {
  const ver = Math.min(Number.parseInt(String(source.ver), 10), 1e9)
  return {
    ver: ver > 0 ? ver : 1,
    android: app(asRecord(source.android)),
    ios: app(asRecord(source.ios)),
    web: { latest: version(asRecord(source.web).latest) },
  }
}

function app(source: Record<string, unknown>): AppRelease {
  const url = text(source.url).trim()
  const notes = (value: unknown) => text(value).slice(0, 300)
  return {
    latest: version(source.latest),
    minVer: version(source.minVer),
    url: /^https:\/\/[^\s"'<>]{3,490}$/i.test(url) ? url : '',
    notes: notes(source.notes),
    notesTw: notes(source.notesTw),
    notesEn: notes(source.notesEn),
  }
}

function version(value: unknown): string {
  const number = text(value).trim().replace(/^v/i, '')
  return /^\d{1,4}(\.\d{1,4}){0,3}$/.test(number) ? number : ''
}

function text(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value) : ''
}
