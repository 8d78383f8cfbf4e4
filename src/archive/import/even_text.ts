/** A text as the exact forms can read it: months in other languages, written-out signs and numbers of deeds, place by place. */

const LETTER = 'a-z\\u00c0-\\u024f'
/** Each month as it is written from Lisbon to Jakarta, and as it is mistyped. */
const MONTHS = [
  'janvier|janeiro|januari?|jänner|janurary|enero|ene|gennaio|stycznia|ocak',
  'febrero|februari?|febbraio|fe?buary|feburary|f[eé]vrier|fevereiro|lutego|şubat',
  'mars|mart|marzo|märz|março|marco|maart|maret|marca',
  'avril|abril|abr|aprile|kwietnia|nisan',
  'mai|mayo|maio|mei|maj|maggio|maja|mayıs',
  'juin|juni|junio|junho|giugno|czerwca|haziran',
  'juillet|juli|julio|julho|luglio|lipca|temmuz',
  'août|aout|agosto|ago|agustus|augusti|augustus|agust|sierpnia|ağustos',
  'septembre|septiembre|setiembre|settembre|setembro|septmber|septemer|września|eylül',
  'okt|oktober|octubre|octobre|ottobre|outubro|października|ekim',
  'noviembre|novembre|novembro|listopada|kasım',
  'dez|dezember|dezembro|desember|d[eé]cembre|dicembre|diciembre|dic|grudnia|aralık',
]
const NAMES = ['jan', 'feb', 'mar', 'apr', 'may', 'jun', 'jul', 'aug', 'sep', 'oct', 'nov', 'dec']
const ANY = MONTHS.join('|')
const BEHIND_DAY = new RegExp(
  `((?:^|\\D)\\d{1,2})(er|\\.|º)?( )((?:de |di |o )?(${ANY})(?![${LETTER}])(?: del?(?= ))?)(?=[\\s.,]|$)`,
  'gi',
)
const FORMS = MONTHS.map(names => new RegExp(`^(?:${names})$`, 'i'))
const english = (name: string) => NAMES[FORMS.findIndex(form => form.test(name))]!
const IN_DEEDS: Readonly<Record<string, string>> = {
  ...{ 壹: '一', 贰: '二', 叁: '三', 肆: '四', 伍: '五', 陆: '六', 柒: '七', 捌: '八', 玖: '九', 拾: '十' },
}

/** As long as the text was, so that all places hold. */
export function evenText(text: string): string {
  let even = text
  if (/[a-z]{3}/i.test(text))
    even = even.replace(BEHIND_DAY, (_, day: string, sign = '', blank: string, all: string, name: string) => {
      return day + (sign === 'er' ? 'st' : sign && ' ') + blank + english(name).padEnd(all.length)
    })
  if (/[·。、_]/.test(text))
    even = even
      .replace(/(\d ?)·(?=\d)/g, '$1.')
      .replace(/(\d{4})。(\d{1,2})。(?=\d)/g, '$1.$2.')
      .replace(/([早晚午上]\d{1,2})。(?=[0-5]\d(?!\d))/g, '$1.')
      .replace(/_/g, ' ')
  if (/[壹贰叁肆伍陆柒捌玖拾]{1,4}[年月日时]/.test(text))
    even = even.replace(/[壹贰叁肆伍陆柒捌玖拾]+(?=[年月日时])/g, all => all.replace(/./g, one => IN_DEEDS[one]!))
  // 大舅 1955年\n5月17日 小舅 1961年: each line has a year of its own
  if (/年\n/.test(text)) even = even.replace(/年\n(?=[^\n]*(?:\d{4}|\d\d年))/g, '年;')
  // 妹妹晚3分钟 is said of no evening
  even = even.replace(/[早晚][了我他她]{0,2}(?:\d{1,2}|[一两二三四五六七八九十]{1,3})(?:分钟|个?小时)/g, all =>
    all.replace(/./g, ' '),
  )
  return even
    .replace(/元月/g, '正月')
    .replace(/[农阴]历新年/g, '大年初一')
    .replace(/幺(?=[一二三四五六七八九]点)/g, '十')
    .replace(/幺(?=[零〇一二三四五六七八九])/g, '一')
}
