/** The region or country that stands beside a city abroad: Paris, Texas is not in France, and Vancouver, WA not in Canada. */

const STATES =
  'alabama,alaska,arizona,arkansas,california,colorado,connecticut,delaware,florida,georgia,hawaii,idaho,illinois,indiana,iowa,kansas,kentucky,louisiana,maine,maryland,massachusetts,michigan,minnesota,mississippi,missouri,montana,nebraska,nevada,new hampshire,new jersey,new mexico,new york,north carolina,north dakota,ohio,oklahoma,oregon,pennsylvania,rhode island,south carolina,south dakota,tennessee,texas,utah,vermont,virginia,washington,west virginia,wisconsin,wyoming'
const NAMES: Readonly<Record<string, string>> = {
  美国: `us,usa,u.s,u.s.a,united states,united states of america,america,d.c,${STATES}`,
  加拿大:
    'ontario,quebec,british columbia,alberta,manitoba,saskatchewan,nova scotia,new brunswick,newfoundland,prince edward island',
  英国: 'england,scotland,wales,northern ireland,great britain,united kingdom,uk,u.k,gb',
  澳大利亚: 'new south wales,victoria,queensland,western australia,south australia,tasmania',
  新西兰: 'nz',
}
/** Those of two or three letters are said of several countries. */
const CODES: Readonly<Record<string, string>> = {
  美国: 'AL,AK,AZ,AR,CA,CO,CT,DC,DE,FL,GA,HI,ID,IL,IN,IA,KS,KY,LA,ME,MD,MA,MI,MN,MS,MO,MT,NE,NV,NH,NJ,NM,NY,NC,ND,OH,OK,OR,PA,RI,SC,SD,TN,TX,UT,VT,VA,WA,WV,WI,WY',
  加拿大: 'CA,ON,QC,BC,AB,MB,SK,NS,NB,NL,PE',
  澳大利亚: 'NSW,VIC,QLD,WA,SA,TAS,ACT,NT',
  ...{ 德国: 'DE', 印度: 'IN', 印尼: 'ID', 以色列: 'IL', 摩洛哥: 'MA', 哥伦比亚: 'CO', 阿根廷: 'AR', 巴拿马: 'PA' },
  ...{ 老挝: 'LA', 蒙古: 'MN', 马耳他: 'MT', 突尼斯: 'TN', 阿塞拜疆: 'AZ', 格鲁吉亚: 'georgia', 南非: 'SA' },
}

/** The countries by what names them or their regions; names are written small. */
const COUNTRIES = new Map<string, string[]>()
for (const table of [NAMES, CODES]) {
  for (const country of Object.keys(table)) {
    for (const word of table[country]!.split(',')) COUNTRIES.set(word, [...(COUNTRIES.get(word) ?? []), country])
  }
}
const isCode = (word: string) => /^[A-Z]{2,3}$/.test(word)
const countriesOf = (word: string) => COUNTRIES.get(word) ?? COUNTRIES.get(word.toLowerCase().replace(/\.$/, ''))

/** Whether a word behind a city is its region: Miami FL. */
export const isRegion = (word: string) => !!countriesOf(word)

export interface Apart {
  city: string
  countries: readonly string[]
  /** Told by letters that may also stand for a province in China. */
  byCode: boolean
}

/** A place whose region is told behind it, or before it as in tables: OR Portland. */
export function regionApart(text: string): Apart | undefined {
  // a code in small letters is one only behind a comma
  const place = text.replace(/[\s,]+\d{5}(?:-\d{4})?$/, '').replace(/,\s*([a-z]{2})$/, code => code.toUpperCase())
  const words = place.split(/[\s,]+/)
  const sizes = [4, 3, 2, 1].filter(size => size < words.length)
  // New York, NY is no city called NY
  for (const [from, to] of [
    ...sizes.map(size => [words.length - size, words.length]),
    ...sizes.map(size => [0, size]),
  ]) {
    const region = words.slice(from, to).join(' ')
    const countries = countriesOf(region)
    const city = [...words.slice(0, from), ...words.slice(to)].join(' ')
    if (countries && !(isCode(city) && countriesOf(city))) return { city, countries, byCode: isCode(region) }
  }
  return undefined
}
