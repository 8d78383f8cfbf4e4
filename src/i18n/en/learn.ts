/** The learning pages. What they teach by name stays Chinese (`CHINESE` in `learn/words.ts`); longer texts bring their English along. */
export const contents = {
  '相生相克 · 五行属性一览': 'Feeding & controlling cycles · attributes at a glance',
  '源头 · 河图为体 / 洛书为用 · 后天八卦之本': 'Source · He Tu / Luo Shu · Bagua',
  '群经之首 · 卦辞爻辞 / 速查表 / 方圆图': 'Head of classics · texts · lookup',
  '进阶 · 天干五合 / 地支六合三合三会…': 'Advanced · stem & branch relations…',
  '八字根基 · 旺衰·长生·十神': 'BaZi Foundations · Ten Gods',
  '进阶 · 五行旺衰 / 十二长生 / 十神生克': 'Advanced · strength · stages · ten gods',
  '五行智慧 · 必读书目': 'Wu Xing · Essential Reading',
  '精髓 · 道德经/黄帝内经/易经系辞…': 'Essence · Daodejing / Neijing / Xici…',
}

/**
 * Each line is one key as a whole; its parts between the dots are not looked up one by one in the
 * table. Reordering the parts or changing a separator, such as a slash for a dot, therefore makes
 * a new key. The lines resemble those of `contents` but are not the same: there the topics are
 * parted by slashes and start with a level such as 进阶. The English may say less than the Chinese,
 * as in the first line, or fold two words into one: 会 and 合 are both combinations here.
 */
export const summaries = {
  '五行与易之源头 · 河图为体 · 洛书为用': 'The source of Wu Xing & the I Ching',
  '伏羲先天八卦 · 六十四卦速查 · 卦辞爻辞': 'Fuxi’s Early Heaven trigrams · 64-hexagram lookup · hexagram & line texts',
  '天干五合 · 地支会合刑冲害破': 'Stem combinations · Branch combinations, punishments, clashes, harms & breaks',
  '五行旺衰 · 通根透干 · 十二长生 · 十神生克':
    'Element strength · Rooting & revealing · Twelve life stages · Ten Gods interactions',
}

/**
 * The labels that start with 五 name the rows of the correspondences, and their English drops the
 * number, since the five elements are the columns. The English of the note below the heading says
 * so outright and names the columns, which the Chinese does not; if the table were turned, only
 * the English would become wrong. Two labels may share an English word, as 五方 here and 方位 further
 * down are both Direction. The three pentads of a term follow from the numbers: 72 pentads over 24
 * terms give 3 each.
 */
export const elements = {
  '五 行 生 克': 'Feeding & Controlling',
  五行生克图: 'The five elements, feeding and controlling',
  '绿环相生，依次滋养；红虚线相克，彼此制约；两者兼备方平衡。':
    'Green ring = feeding (nourishing); red dashed = controlling (restraining). Balance comes from both.',
  '五 行 万 物 类 象': 'Five Elements Correspondences',
  '五行所配主要依《黄帝内经·素问》，五数依河图。':
    'Wood, Fire, Earth, Metal and Water as columns, matched to nature and the body (per Huangdi Neijing · Suwen; numbers per Hetu). For reference.',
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
  五味: 'Flavour',
  五臭: 'Odor',
  五气: 'Climate',
  五色: 'Colour',
  五音: 'Note',
  五星: 'Planet',
  五谷: 'Grain',
  五畜: 'Livestock',
  五常: 'Virtue',
  '六 十 甲 子': 'Sixty Jiazi',
  '十干与十二支依次相配，六十为一轮，用来纪年月日时。':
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

/**
 * The spaced headings carry an explanation in brackets, while the closed-up names, which are keys
 * of their own, stay short. Two of the English sentences end in a blank on purpose: Chinese needs
 * none between sentences and the keys have no outer blanks, so without it a sentence that follows
 * directly would stick to the full stop. The numbers can be checked. In the Hetu each pair differs
 * by five, from 1 and 6 to 5 and 10. The Luoshu has the rows 4 9 2, 3 5 7 and 8 1 6, and its
 * diagonal 4, 5, 6 adds up to 15 like the rest.
 */
export const heluo = {
  '河 图': 'Hetu (River Map)',
  '洛 书': 'Luoshu (Luo Writing)',
  河图: 'Hetu',
  洛书: 'Luoshu',
  '一六水居北，二七火居南，三八木居东，四九金居西，五十土居中。奇数属天，偶数属地。':
    'Water, one and six, lies in the north; fire, two and seven, in the south; wood, three and eight, in the east; metal, four and nine, in the west; earth, five and ten, in the middle. Odd numbers belong to heaven, even ones to earth.',
  '空心为阳、为天数，实心为阴、为地数；一到五是生数，在内，六到十是成数，在外。':
    'Open dots are yang and the numbers of heaven, full dots yin and those of earth. One to five, the numbers that beget, lie inside; six to ten, which complete them, outside. ',
  '五行的数与方位，都从这张图来。': 'The numbers and directions of the elements all come from this map.',
  '戴九履一，左三右七，二四为肩，六八为足，五居中宫。':
    'Nine on the head and one underfoot, three at the left and seven at the right, two and four for shoulders, six and eight for feet, five in the middle. ',
  '横、竖、斜每行三数相加，都是十五。': 'Every row, column and diagonal adds up to fifteen.',
  '洛书就是九宫，是后天八卦与飞星的底子。河图为体，洛书为用，同是五行与易的源头。':
    'The Luoshu is the Nine Palaces, on which the Later-Heaven trigrams and the flying stars rest. The Hetu shows the pattern, the Luoshu how it works; the elements and the Yijing both spring from them.',
  '「河出图，洛出书，圣人则之。」——《易·系辞上》':
    '“The River gave forth the map, the Luo gave forth the writing, and the sages took them as their pattern.” — Xici I',
  '河洛为传统数理图式，内容供文化学习参考。':
    'Hetu and Luoshu are traditional number diagrams, shown for cultural study only.',
}

/**
 * In the texts on the ten gods, the English says the first and the second where the Chinese gives
 * only names, so it depends on the order in which the page shows each pair. For a Day Master 甲,
 * yang wood, 丙 has the same polarity and is Eating God, the first of its pair; 戊 also has the same
 * polarity but is Indirect Wealth, the second. The order of strength, for wood in spring: wood,
 * fire, water, metal, earth. Texts that name a row of the chart, such as Stage or Hidden Stems,
 * have to follow the label of that row.
 */
export const foundations = {
  '五行的强弱看月令，就是出生的那个月。当令的一行最旺；它所生的次之，再次是生它的、克它的，被它克的最弱。日主（代表自己的天干）是强是弱、用神（命局最需要的一行）取哪个，都从这里看起。':
    'The month of birth decides how strong each element is. The one in season is strongest, then what it feeds, what feeds it and what controls it; what it controls is weakest. How strong the Day Master is, the stem that stands for oneself, and which element a chart needs most is judged from here.',
  '天干是苗，地支是根。天干在地支的藏干里找到同类，叫「通根」；找不到，便是浮在面上。':
    'Stems are shoots and branches are roots. A stem that finds its own element among the stems hidden in a branch is rooted; one that does not only floats on the surface.',
  '天干走过十二地支，好比一个人走过一生，叫「长生十二宫」。排盘里每一柱的「星运」就出自这里。':
    'A stem passes through the twelve branches as a person passes through life: these are the twelve life stages. The row Stage of a chart comes from here.',
  '它讲一行之气的生、旺、衰、藏与再生。阳干顺行，阴干逆行。长生、临官、帝旺最有力，死、墓、绝最弱。点宫名看逐宫释义 ↓':
    'They tell how the qi of an element is born, peaks, declines, is stored and begins anew. Yang stems go forward, yin stems backward. Birth, Office and Peak are strongest, Death, Tomb and Severance weakest. Tap a stage to read about it ↓',
  '引文出自《三命提要》，见《三命通会》卷二。十二宫只说气的强弱，本身不分吉凶，须与全局合看。':
    'The quotations are from the Sanming Tiyao as given in the Sanming Tonghui, book 2. The stages only tell how strong the qi is, not good or bad luck, and are read with the whole chart.',
  '日主就是日干，图中写作「日元」。其余干支与它只有五种关系，各按阴阳同异分出两位，合为十神。':
    'The Day Master is the stem of the day, in the middle of the drawing. Everything else in a chart relates to it in one of five ways; same or other polarity makes two of each, and these are the ten gods.',
  '五 行 旺 衰': 'Seasonal Strength',
  '月令（当令）': 'Month (in season)',
  春·寅卯月: 'Spring · Yin–Mao months',
  夏·巳午月: 'Summer · Si–Wu months',
  秋·申酉月: 'Autumn · Shen–You months',
  冬·亥子月: 'Winter · Hai–Zi months',
  四季·辰戌丑未: 'Late seasons · Chen Xu Chou Wei',
  '相如辅佐，休如退养，囚如受困，死如受制。五个字只量力气大小，不断吉凶。':
    'After the element in season come one that assists, one that rests, one held back and one controlled. The five grades measure strength only and foretell nothing good or bad.',
  '通 根 · 透 干': 'Rooting · Revealing',
  根分深浅: 'Depth of roots',
  透干: 'Revealed stem',
  '地支所藏之干又出现在天干上，叫「透」。月令所藏的透出来，最有力。':
    'A stem hidden in a branch that also stands among the heavenly stems is revealed. It is strongest when it comes from the month branch.',
  体用相依: 'Body and use',
  '根在下，苗在上。有根而不透，力藏而未发；透而无根，声势虽大却不长久。':
    'The root is below, the shoot above. Rooted but not revealed, strength stays hidden; revealed without a root, it is loud and does not last.',
  '各支藏干可对照「六十甲子」与排盘的「藏干」栏查看。':
    'For the stems hidden in each branch see the Sixty Jiazi, and the row Hidden Stems of a chart.',
  '十 二 长 生': 'Twelve Life Stages',
  '展开十二宫全表 ▾': 'Show all twelve stages ▾',
  '收起 ▴（只看四要位）': 'Collapse ▴ (key four only)',
  '先列最常用的四宫；全表列出十二宫，金底为四要位，阳顺阴逆，首尾相接。':
    'The four stages used most come first; the full table has all twelve, with the key four on gold. Yang stems go forward, yin stems backward, round and round.',
  人生比喻: 'Life metaphor',
  力量: 'Strength',
  象意: 'Meaning',
  '十 神 生 克': 'Ten Gods Relations',
  十神生克关系图: 'How the ten gods feed and control each other',
  外圈·相生: 'Outer ring · feeding',
  内星·相克: 'Inner star · controlling',
  '中心虚线 = 日元与各神关系': "Centre dashes = Day Master's relation to each",
  '与日主同类。同性为比肩，异性为劫财。主自我、同辈、竞争与分担。':
    'Same element as the Day Master: the first, Friend, has its polarity, the second, Rob Wealth, the other one. For self, peers, competition and sharing.',
  '日主所生。同性为食神，异性为伤官。主才华、表达、享受与晚辈。':
    'Fed by the Day Master: the first, Eating God, has its polarity, the second, Hurting Officer, the other one. For talent, expression, enjoyment and the young.',
  '日主所克。异性为正财，同性为偏财。主钱财、务实、经营与情缘。':
    'Controlled by the Day Master: the second, Indirect Wealth, has its polarity, the first, Direct Wealth, the other one. For money, good sense, business and affection.',
  '克制日主。异性为正官，同性为七杀。主规矩、责任、名位与压力。':
    'Controls the Day Master: the second, Seven Killings, has its polarity, the first, Direct Officer, the other one. For rules, duty, standing and pressure.',
  '生扶日主。异性为正印，同性为偏印。主学问、庇护、名誉与长辈。':
    'Feeds the Day Master: the second, Indirect Resource, has its polarity, the first, Direct Resource, the other one. For learning, shelter, good name and elders.',
  '时间局各柱的十神，见排盘时间局页标注。': 'The ten gods of each pillar are marked on the page of a chart.',
  '十神由日主与其他干支的生克而来。每条依次是：关系、大意、长处与过旺、六亲。':
    'The ten gods come from how the Day Master and the other stems and branches feed and curb each other. Each entry gives relation, gist, strengths and excess, and kin.',
  '八字旺衰、通根、长生、十神为命理基础知识，内容供文化学习参考；命局须通盘合参，非单条断吉凶。':
    'Strength, rooting, life stages and Ten Gods are Bazi fundamentals, for cultural study only; a chart must be read as a whole, never judged by one line.',
}

/**
 * The hint above the stem wheel quotes its tabs, so its English must use the words of 五合 and 四冲
 * exactly; rename a tab and the hint has to follow. The number in a name does not count the same
 * thing everywhere. Six Harmonies are six pairs, which use up the twelve branches, while the three
 * in 三合 is the size of one group, and there are four such groups. Ten stems make five combining
 * pairs, but the four clashes take only eight of them: 戊 and 己, both earth, are left over, which
 * is what the text on earth at the centre says.
 */
export const relations = {
  '天 干 关 系': 'Heavenly Stem Relations',
  '点页签切换「五合 / 四冲」，圆盘即时连线；点圆盘上天干看其详情':
    'Tap a tab to switch Five Combinations / Four Clashes; the wheel links instantly. Tap a stem on the wheel for details.',
  天干五合: 'Five Stem Combinations',
  天干四冲: 'Four Stem Clashes',
  '二干相合，化成新的五行': 'Two stems combine and transform into a new element',
  '地 支 关 系': 'Earthly Branch Relations',
  '点页签切换关系，圆盘即时连线（实心为涉事地支）；点圆盘上地支看其详情':
    'Tap a tab to switch relations; the wheel links instantly (filled = branches involved). Tap a branch on the wheel for details.',
  六合: 'Six Harmonies',
  三合: 'Trines',
  三会: 'Directional Frames',
  六冲: 'Six Clashes',
  六害: 'Six Harms',
  三刑: 'Three Punishments',
  六破: 'Six Breaks',
  暗合: 'Hidden Combination',
  五合: 'Five Combinations',
  四冲: 'Four Clashes',
  相刑: 'Punishments',
  '土居中央 · 无冲': 'Earth sits at the centre · no clash',
  日柱暗合: 'Day-pillar hidden combination',
  '古典溯源 · 合禄 / 合马 / 合贵': 'Classical roots · Lu / Horse / Noble combinations',
  '刑冲合害为八字进阶，内容供文化学习参考；命局吉凶须合化神得气、通盘而断。':
    'Punishments, clashes, combinations and harms are advanced BaZi topics, offered for cultural study; real judgement depends on the whole chart.',
}

/**
 * Keys with a middle dot but no blanks, such as 春·生发, need no quotes, because the dot may stand
 * inside an identifier; with blanks around it, as in 本气 · 主, they do. The drawing and the table of
 * hidden stems have headings that differ in the last character alone, so each has its own entry.
 * An example for the three grades of qi: 寅 hides 甲 as main, 丙 as middle and 戊 as residual qi, so a
 * stem 甲 or 乙 in the chart finds its root there. One text points to a table further down and is
 * true only while that table stands below it.
 */
export const stemsAndBranches = {
  '内圈是地支，北在下。紧挨着的是本气，越往外依次是中气、余气；字色即五行。':
    'Branches are on the inner ring, north at the bottom. Next to each is its main qi, then middle and residual qi; the colour of a character is its element.',
  '本气最强，中气次之，余气最弱。天干在这里找到同类，便是通根。字色即所藏之干的五行。':
    'Main qi is strongest, residual qi weakest. A stem that finds its own element here is rooted. The colour is the element of the hidden stem.',
  '十 天 干 · 一 览': 'Ten Stems · Overview',
  '十干各配阴阳、五行与方位，字色即五行。':
    'Each stem has its polarity, element and direction; the colour of a character is its element.',
  方位: 'Direction',
  气性: 'Nature',
  时辰: 'Hour',
  春·生发: 'Spring · sprouting',
  夏·炎上: 'Summer · blazing up',
  四季·中和: 'All seasons · balancing',
  秋·收敛: 'Autumn · gathering in',
  冬·闭藏: 'Winter · storing',
  '十 二 地 支 · 一 览': 'The 12 Earthly Branches · Overview',
  '五行、阴阳、生肖、方位与时辰；所藏天干见下方藏干表。':
    'Element, polarity, zodiac animal, direction and hours; the hidden stems are in the table further down.',
  '十 二 地 支 · 藏 干 图': 'Twelve Branches · Hidden Stems Chart',
  十二地支藏干图: 'Hidden stems of the twelve branches',
  '十 二 地 支 · 藏 干': 'Twelve Branches · Hidden Stems',
  '本气 · 主': 'Main qi',
  中气: 'Middle qi',
  余气: 'Residual qi',
}

/**
 * The sentence on Taiji is cut in two at the bracket, because the page has something of its own
 * between the halves. Each half is looked up alone, so both have to be edited together: the first
 * English half ends with an opening bracket, the second starts with the closing one, and a blank
 * stands before the bracket where the full-width Chinese sign needs none. The doubling runs 2, 4,
 * 8 with one, two and three lines; two trigrams on top of each other give 8 × 8 = 64 hexagrams.
 * The arrows in 上卦› and 下卦﹀ belong to the keys and tell which way to read the table.
 */
export const yijing = {
  '太 极 生 八 卦': 'Taiji Begets the Eight Trigrams',
  太极生八卦: 'Taiji begets the eight trigrams',
  '太极生两仪（': 'Taiji begets the Two Forms (',
  '），两仪生四象（老阳·少阴·少阳·老阴），四象生八卦。':
    '), the Two Forms the Four Images (Old Yang, Young Yin, Young Yang, Old Yin), and the Four Images the Eight Trigrams.',
  '「一阴一阳之谓道」——《易·系辞》；加一画而倍生，伏羲先天之序由此而出。':
    '“One yin, one yang: this is called the Way.” — Xici. Each line added doubles the figures, and Fuxi’s order follows from that.',
  '伏 羲 先 天 八 卦': 'Fuxi’s Primordial Eight Trigrams',
  伏羲先天八卦方位图: 'Fuxi’s Primordial Eight Trigrams',
  '太极生两仪，两仪生四象，四象生八卦——点八卦看属性。':
    'Taiji begets the Two Forms, the Two Forms the Four Images, the Four Images the Eight Trigrams — tap a trigram for its attributes.',
  '天地定位（乾坤）· 水火不相射（坎离）· 山泽通气（艮兑）· 雷风相薄（震巽）':
    'Heaven and Earth set the positions (Qian/Kun) · Water and Fire do not clash (Kan/Li) · Mountain and Lake share breath (Gen/Dui) · Thunder and Wind stir each other (Zhen/Xun)',
  '文 王 后 天 八 卦': 'King Wen’s Later-Heaven Eight Trigrams',
  文王后天八卦方位图: 'King Wen’s Later-Heaven Eight Trigrams',
  '后天八卦言运行之用，方位合洛书九宫。':
    'The Later-Heaven arrangement describes function in motion; its directions match the Luoshu Nine Palaces.',
  '离南坎北 · 震东兑西 · 巽东南坤西南 · 艮东北乾西北': 'Li S, Kan N · Zhen E, Dui W · Xun SE, Kun SW · Gen NE, Qian NW',
  '所配依《易·说卦》，五行一栏以字色区分。':
    'After the Shuogua commentary of the Yijing; the colour of a character is its element.',
  '伏 羲 六 十 四 卦 方 圆 图': 'Fuxi’s 64-Hexagram Circle and Square Chart',
  伏羲六十四卦方圆图: 'Fuxi’s 64-Hexagram Circle and Square Chart',
  '外圆内方：圆图主天、乾上坤下阳息左阴消右；方图主地、左下乾起右上坤止。点任一卦看详情':
    'Circle outside, square inside: the circle stands for Heaven (Qian top, Kun bottom, yang waxing left, yin waning right); the square for Earth (Qian bottom-left to Kun top-right). Tap any hexagram for details',
  '六 十 四 卦 速 查': '64 Hexagrams Quick Lookup',
  '横看上卦、竖看下卦，交点即重卦（卦象 · 卦名 · 卦序）；点任一卦看卦辞爻辞':
    'Upper trigram across, lower trigram down; the intersection is the hexagram (symbol · name · number). Tap any cell for its texts',
  '上卦›': 'Upper ›',
  '下卦﹀': 'Lower ﹀',
  '《周易》为群经之首，六十四卦经文据通行本，内容供文化学习参考。':
    'The Zhouyi heads the classics; the 64 hexagram texts follow the received edition and are for cultural study only.',
}

/**
 * The heading of the line texts states the order in which they are listed. Lines are counted from
 * the bottom, so a list from the top starts with the sixth and ends with the first; if the list
 * were turned round, the key and its English would both have to change. The closing note resembles
 * the one in `yijing` but is a sentence of its own, and the shared ending does not make the two
 * interchangeable. Its book marks and full-width punctuation are part of the key: with a
 * half-width comma the text would no longer match.
 */
export const hexagram = {
  卦辞: 'Judgment',
  大象: 'Image',
  '爻辞（上 → 下）': 'Line Texts (top → bottom)',
  卦象诗: 'Hexagram Verse',
  '民间通书《卦象》传统断诗 · 趣味参考': 'Traditional folk-almanac verse · for fun only',
  '经文据《周易》通行本，即《十三经注疏》与朱熹《周易本义》所传，内容供文化学习参考。':
    'The texts follow the received Zhouyi as handed down in the Thirteen Classics with commentaries and in Zhu Xi’s Zhouyi Benyi; for cultural study only.',
}
