/** Names of people on pictures and in the names of their files. */

/** A character with its accents, an emoji with its colour and whoever is joined to it, a flag: never cut in half. */
const SIGN = /(?:[\u{1F1E6}-\u{1F1FF}]{2}|[\s\S])(?:[\u0300-\u036F\uFE0F\u{1F3FB}-\u{1F3FF}]|\u200D[\s\S])*/gu

/** As much of a name as takes the room of `most` Chinese characters: two Latin letters take that of one, in whole words. */
export function shortName(name: string, most = 12): string {
  let room = most
  const signs = (name.match(SIGN) ?? []).filter(sign => {
    room -= sign < '\u2E80' ? 0.5 : 1
    return room >= 0
  })
  const short = signs.join('')
  return (short === name ? name : short.replace(/\s+[\w’'-]*$/, '')).trim()
}

/** Without the characters that file systems refuse. */
export function fileName(name: string): string {
  return name.replace(/[\\/:*?"<>|]/g, '')
}
