/** The text of a file, whatever characters its program writes. */

/** Words that tables of charts are headed with, in both scripts. */
const HEADERS = /姓名|名字|性[别別]|生日|出生|日期|[农農][历曆]|公[历曆]|八字|四柱/

/**
 * UTF-8 where the bytes are that, also without a mark. Chinese sheet programs save CSV files as GB18030, or as Big5
 * where traditional characters are written; these two are told apart by whether the text speaks of people.
 */
export function decodeText(file: Uint8Array | ArrayBuffer): string {
  const bytes = file instanceof Uint8Array ? file : new Uint8Array(file)
  const as = (encoding: string, fatal = false) => new TextDecoder(encoding, { fatal }).decode(bytes)
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return as('utf-16le')
  if (bytes[0] === 0xfe && bytes[1] === 0xff) return as('utf-16be')
  try {
    return as('utf-8', true)
  } catch {
    const simple = as('gb18030')
    if (HEADERS.test(simple)) return simple
    const traditional = as('big5')
    return HEADERS.test(traditional) ? traditional : simple
  }
}
