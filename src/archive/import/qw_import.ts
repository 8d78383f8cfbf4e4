/**
 * Reads lists of charts that people keep elsewhere: tables, workbooks, labelled text, one line a person. Nothing here
 * knows the app; what it needs to know is handed in (`ImportDeps`).
 */
import { analyze, analyzing } from './analyze.ts'
import { parseDate } from './dates.ts'
import { FIELDS, SYN } from './fields.ts'
import { lineFields } from './free_line.ts'
import { fieldOf, mapHeaders, normKey, ownExport, PRESETS } from './headers.ts'
import { cnNum } from './numerals.ts'
import { parsePillars, southWriting } from './pillars.ts'
import { placeMatch, placeVal } from './places.ts'
import { buildRec, relSplit } from './record.ts'
import { pickSheet } from './sheets.ts'
import { csvRows, kvPairs, parseKV, sniff } from './text_formats.ts'
import { cleanCell, t2s } from './texts.ts'
import { parseTime } from './times.ts'
import { parseCal, parseFlag, parseGender } from './words.ts'
import { serialText } from './xlsx/cells.ts'
import { readXlsx } from './xlsx/read.ts'
import { xlsxBuild } from './xlsx/write.ts'
import { crc32, inflateRaw, zipDir } from './xlsx/zip.ts'

export const QWImport = {
  VERSION: 1,
  ...{ FIELDS, SYN, PRESETS },
  ...{ t2s, cleanCell, parseGender, parseCal, parseFlag, cnNum, parseDate, parseTime, parsePillars, southWriting },
  ...{ relSplit, buildRec, normKey, fieldOf, mapHeaders, csvRows, sniff, kvPairs, parseKV, lineFields, ownExport },
  ...{ pickSheet, analyze, analyzing, placeMatch, placeVal },
  ...{ inflateRaw, zipDir, readXlsx, xlsxBuild, crc32, serialText },
} as const
