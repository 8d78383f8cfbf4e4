/** Names of people on pictures and in the names of their files. */

/** The first twelve characters; a rare character or an emoji counts as one and is never cut in half. */
export function shortName(name: string): string {
  return Array.from(name).slice(0, 12).join('')
}

/** Without the characters that file systems refuse. */
export function fileName(name: string): string {
  return name.replace(/[\\/:*?"<>|]/g, '')
}
