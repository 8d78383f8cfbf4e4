/** The learning pages. What they teach by name stays Chinese (`CHINESE` in `learn/words.ts`). */
export const contents = {
  '相生相克 · 五行属性一览': 'Generating & overcoming cycles · attributes at a glance',
  '源头 · 河图为体 / 洛书为用 · 后天八卦之本': 'Source · He Tu / Luo Shu · Bagua',
  '群经之首 · 卦辞爻辞 / 速查表 / 方圆图': 'Head of classics · texts · lookup',
  '进阶 · 天干五合 / 地支六合三合三会…': 'Advanced · stem & branch relations…',
  '八字根基 · 旺衰·长生·十神': 'BaZi Foundations · Ten Gods',
  '进阶 · 五行旺衰 / 十二长生 / 十神生克': 'Advanced · strength · stages · ten gods',
  '五行智慧 · 必读书目': 'Wu Xing · Essential Reading',
  '精髓 · 道德经/黄帝内经/易经系辞…': 'Essence · Daodejing / Neijing / Xici…',
}

export const summaries = {
  '五行与易之源头 · 河图为体 · 洛书为用': 'The source of Wu Xing & the I Ching',
  '伏羲先天八卦 · 六十四卦速查 · 卦辞爻辞': 'Fuxi’s Early Heaven trigrams · 64-hexagram lookup · hexagram & line texts',
  '天干五合 · 地支会合刑冲害破': 'Stem combinations · Branch combinations, punishments, clashes, harms & breaks',
  '五行旺衰 · 通根透干 · 十二长生 · 十神生克':
    'Element strength · Rooting & revealing · Twelve life stages · Ten Gods interactions',
}

export const elements = {
  '五 行 生 克': 'Generating & Overcoming',
  五行生克图: 'The five elements, generating and overcoming',
  '绿环相生，依次滋养；红虚线相克，彼此制约；两者兼备方平衡。':
    'Green ring = generating (nourishing); red dashed = overcoming (restraining). Balance comes from both.',
  '五 行 万 物 类 象': 'Five Elements Correspondences',
  '五行所配主要依《黄帝内经·素问》，五数依河图。':
    'Wood/Fire/Earth/Metal/Water as columns, matched to nature and the body (per Huangdi Neijing · Suwen; numbers per Hetu). For reference.',
  五时: 'Hours',
  五方: 'Direction',
  五季: 'Season',
  五数: 'Numbers',
  五化: 'Phase',
  五脏: 'Zang organ',
  五腑: 'Fu organ',
  五体: 'Tissue',
  五官: 'Sense organ',
  五志: 'Emotion',
  五声: 'Sound',
  五液: 'Fluid',
  五味: 'Flavor',
  五臭: 'Odor',
  五气: 'Climate',
  五色: 'Color',
  五音: 'Note',
  五星: 'Planet',
  五谷: 'Grain',
  五畜: 'Livestock',
  五常: 'Virtue',
  '六 十 甲 子': 'Sixty Jiazi',
  '十干与十二支依次相配，六十而一周，用来纪年月日时。':
    'Ten stems and twelve branches are paired in turn; sixty pairs make one round, which counts years, months, days and hours.',
  '二 十 四 节 气': '24 Solar Terms',
  '每月两个节气，配一个月支与五行之气；名字的颜色是当季的五行。物候取七十二候之首，见《逸周书·时训解》与《月令七十二候集解》。':
    'Two terms to a month, each with its branch and the qi of an element; a name has the colour of its season. What nature shows is the first of the term’s three pentads, after the Yi Zhou Shu and the Yueling Qishier Hou Jijie.',
  约期: 'Approx. date',
  月令: 'Month branch',
  物候: 'Phenology',
  五行气: 'Element qi',
  顺时: 'Seasonal tip',
  '五行学说为中华传统文化，内容供学习参考。':
    'Five Elements theory is Chinese traditional culture; content is for study reference only.',
}
