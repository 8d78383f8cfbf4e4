/** The lines that somebody likes, kept on the device. */
import { asRecord, local } from '../../base/storage.ts'

export const FAVOURITES = 'qingwu_fav_quotes'

/** The texts of the lines by the titles of their books, in the order in which they were marked. */
export type FavQuotes = Record<string, string[]>

export function qFavs(): FavQuotes {
  const stored = asRecord(local.readJson(FAVOURITES))
  const favourites: FavQuotes = {}
  for (const title of Object.keys(stored)) {
    const texts = stored[title]
    if (Array.isArray(texts)) favourites[title] = texts.filter(text => typeof text === 'string')
  }
  return favourites
}

/** Whether they are stored. What cannot be read is not written over. */
export function qFavsSave(favourites: FavQuotes): boolean {
  return local.find(FAVOURITES) !== undefined && local.writeJson(FAVOURITES, favourites)
}
