/** What belongs to which element: times and places, the body, things. */
import { html, type Markup } from '../../base/html.ts'
import { QN_WX } from '../../engine/elements.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { CHINESE, inTwo, shortWord, termWord, wxChar } from '../words.ts'

/** Rows of the table: a name and its five values, wood first. A second line of a value follows after a stroke. */
const WX_FIELDS = `
天干 甲乙 丙丁 戊己 庚辛 壬癸
地支 寅卯 巳午 辰戌丑未 申酉 亥子
五时 寅卯时|03–07时 巳午时|09–13时 辰戌丑未时 申酉时|15–19时 亥子时|21–01时
五方 东 南 中 西 北
五季 春 夏 长夏 秋 冬
五数 三·八 二·七 五·十 四·九 一·六
五化 生 长 化 收 藏
五脏 肝 心 脾 肺 肾
五腑 胆 小肠 胃 大肠 膀胱
五体 筋 脉 肉 皮毛 骨
五官 目 舌 口 鼻 耳
五志 怒 喜 思 悲 恐
五声 呼 笑 歌 哭 呻
五液 泪 汗 涎 涕 唾
五味 酸 苦 甘 辛 咸
五臭 臊 焦 香 腥 腐
五气 风 暑 湿 燥 寒
五色 青 赤 黄 白 黑
五音 角 徵 宫 商 羽
五星 岁星 荧惑 镇星 太白 辰星
五谷 麦 黍 稷 稻 豆
五畜 鸡 羊 牛 马 彘
五常 仁 礼 信 义 智`
  .trim()
  .split('\n')
  .map(row => row.split(' '))

/** The values of the rows that have English ones; a hyphen is where a word may be parted. */
const ENGLISH = new Map(
  `
五季 Spring Sum-mer Late_sum-mer Au-tumn Winter
五数 3·8 2·7 5·10 4·9 1·6
五化 Sprout Grow Ripen Gather Store
五脏 Liver Heart Spleen Lungs Kid-neys
五腑 Gall-bladder Small_gut Stom-ach Large_gut Blad-der
五体 Sinews Ves-sels Flesh Skin_&_hair Bones
五官 Eyes Tongue Mouth Nose Ears
五志 Anger Joy Musing Grief Fear
五声 Shouts Laughs Sings Weeps Groans
五液 Tears Sweat Drool Mucus Spit-tle
五味 Sour Bitter Sweet Pun-gent Salty
五臭 Rancid Burnt Fra-grant Rank Putrid
五气 Wind Heat Damp Dry-ness Cold
五色 Green Red Yellow White Black
五音 Jue Zhi Gong Shang Yu
五星 Jupi-ter Mars Saturn Venus Mer-cury
五谷 Wheat Proso_millet Millet Rice Beans
五畜 Roos-ter Goat Ox Horse Pig
五常 Kind-ness Cour-tesy Good_faith Duty Wis-dom`
    .trim()
    .split('\n')
    .map((row): [string, string[]] => {
      const [name = '', ...values] = row.split(' ')
      return [name, values.map(value => value.replace(/_/g, ' ').replace(/-/g, '\u00ad'))]
    }),
)

/** The rows that begin a new part. */
const PARTS = ['五脏', '五味']

export function wuXingCardsHtml(): Markup {
  const rows = WX_FIELDS.map(([name = '', ...values]) => {
    const english = qnEn() && ENGLISH.get(name)
    return html`<tr class="${PARTS.includes(name) && 'gap'}"><th scope="row">${termWord(name)}</th>${english ? english.map(word => html`<td>${word}</td>`) : values.map(cell)}</tr>`
  })
  return html`<h2 class="cap">五 行 万 物 类 象</h2>
<p class="note">五行所配主要依《黄帝内经·素问》，五数依河图。</p>
<table class="ruled corr"><thead><tr><th></th>${QN_WX.map(wx => html`<th scope="col">${wxChar(wx)}</th>`)}</tr></thead><tbody>${rows}</tbody></table>`
}

function cell(value: string): Markup {
  const [word = '', hours] = qnT(value, value.replace(/时/g, '')).split('|')
  return html`<td ${CHINESE}>${word.length > 3 ? inTwo(word) : shortWord(word)}${hours && html`<small class="num">${hours}</small>`}</td>`
}
