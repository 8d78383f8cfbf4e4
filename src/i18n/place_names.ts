/** Chinese places in Latin letters, as the English page names them. They need the pinyin table (`loadPinyin`). */
import { DEVICE_REGION, REGIONS } from '../engine/places.ts'
import { PYMAP } from './pinyin.ts'

/** What words and characters read in names of places, where the pinyin table has another reading or none. */
const PP_PY_FIX: ReadonlyMap<string, readonly string[]> = new Map(
  (
    '的黎波里di-li-bo-li 万柏林wan-bai-lin 六安lu-an 六合lu-he 东阿dong-e 中牟zhong-mu 乐亭lao-ting 乐清yue-qing 乐陵lao-ling ' +
    '单县shan-xian 召陵shao-ling 吴堡wu-bu 大城dai-cheng 大埔da-bu 尉犁yu-li 柏林bo-lin 洪洞hong-tong 牟定mou-ding ' +
    '番禺pan-yu 穆棱mu-ling 荥阳xing-yang 长子zhang-zi 闵行min-hang 茄萣jia-ding 宕昌tan-chang ' +
    '仡ge 佛fo 什shi 厦xia 埇yong 峒tong 峙shi 曾zeng 枞zong 歙she 沚zhi 泌bi 浉shi 浚xun 涡guo 瀍chan 犍qian ' +
    '猇xiao 珲hun 硚qiao 秘bi 筠jun 莞guan 蔚yu 蚌beng 藏zang 覃qin 鄠hu 都du 重chong 铅yan 长chang 陂pi 调diao 箐qing'
  )
    .split(' ')
    .map((row): [string, string[]] => [row.replace(/[a-z-]/g, ''), row.replace(/[^a-z-]/g, '').split('-')]),
)
/** The same words by their first character, longer ones first. */
const FIXED = new Map<string, string[]>()
for (const word of PP_PY_FIX.keys()) FIXED.set(word.charAt(0), [...(FIXED.get(word.charAt(0)) ?? []), word])

/** The readings of a place's characters, as people know them; a sign without a reading stays. */
export function placeSyllables(text: string): string[] {
  const syllables: string[] = []
  while (syllables.length < text.length) {
    const at = syllables.length
    const char = text.charAt(at)
    const word = FIXED.get(char)?.find(word => text.startsWith(word, at))
    if (word) syllables.push(...PP_PY_FIX.get(word)!)
    else syllables.push(PYMAP.get(char) ?? char)
  }
  return syllables
}

/** Regions and their capitals that English knows by another name than their pinyin. */
const ENGLISH = new Map([
  [DEVICE_REGION, 'Current location'],
  ['陕西', 'Shaanxi'], // so that 山西 alone is Shanxi
  ['内蒙古', 'Inner Mongolia'],
  ['香港', 'Hong Kong'],
  ['澳门', 'Macau'],
  ['呼和浩特', 'Hohhot'],
  ['哈尔滨', 'Harbin'],
  ['乌鲁木齐', 'Urumqi'],
  ['拉萨', 'Lhasa'],
  ['台北', 'Taipei'],
])

/** A place in Latin letters: 延边·延吉 gives Yanbian · Yanji. The text itself when a character has no reading. */
export function ppPyCap(text: string): string {
  const parts = text.split('·').map(part => ENGLISH.get(part.trim()) ?? spelled(part.trim()))
  return parts.some(part => /[\u3400-\u9fff]/.test(part)) ? text : parts.join(' · ')
}

/** The pinyin of a name as it is printed: Lüliang with its dots, Xi'an parted where it could be misread. */
function spelled(name: string): string {
  const latin = placeSyllables(name)
    .map((reading, i) => {
      if (reading === name.charAt(i)) return reading
      return (i > 0 && /^[aeo]/.test(reading) ? "'" : '') + reading.replace('v', 'ü')
    })
    .join('')
  return latin.charAt(0).toUpperCase() + latin.slice(1)
}

/** The English label of a place: "Tokyo, Japan", "Hunan · Changsha · Yueluqu". */
export function ppPlaceEn(region: string, city: string, district = ''): string {
  const english = REGIONS.get(region)?.find(([name]) => name === city)?.[5]
  const known = region !== '' && !region.includes('未知') && region !== city
  const parts = english ? [english] : [known && ppPyCap(region), ppPyCap(city)]
  return [...parts, ppPyCap(district)].filter(Boolean).join(' · ')
}
