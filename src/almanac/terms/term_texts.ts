/**
 * What is told of each solar term, Chinese and English side by side. Both hemispheres read these texts, each in its own
 * season, so they name neither months nor a hemisphere. The quotations come from 《月令七十二候集解》; where that book
 * only refers back (大暑, 秋分, 大寒), they are what stands there.
 */
import type { TermId } from '../../calendar/terms.ts'

/**
 * `infoOf` in shown_term.ts picks by position: 0 for Chinese, 1 when `qnEn()` is true. The names
 * zh and en are labels that the compiler does not check against the text, so a pair written the
 * other way round still compiles and shows each reader the wrong language. What the tuple does
 * enforce is the count: leaving out one language, or adding a third string, is a type error.
 */
type Both = readonly [zh: string, en: string]

/**
 * The strings are pieces, not finished lines. `infoOf` puts the longitude and a comma before the
 * intro, so the English goes on in lower case: “The Sun reaches 315°, and spring begins.” A
 * capital letter or a second mention of the Sun would read wrongly there. The Chinese pentads are
 * not kept here: `pentadsOf` takes them from `PENTADS` by the term's index and reads `pentads` in
 * English alone. Whoever changes a pentad therefore has two places to keep in step, in the same
 * order, as the dialog shows the three in sequence.
 */
interface TermText {
  /** What the term marks in the year; it follows after the Sun's longitude. */
  intro: Both
  /**
   * The Chinese is shown as it stands, and the dialog sets the source on a line of its own. The
   * English is wrapped by `infoOf` in the book's title and single curly quotes, so the text here
   * carries neither, and a quotation inside it takes double ones, as “the sleepers startled” does
   * in `jingzhe`. The test holds the Chinese to 6 to 40 characters; 小寒, with 9, lies near the
   * lower end. The English length is not tested.
   */
  classic: Both
  /**
   * Shown without any prefix, so each string has to be a whole sentence. The dialog adds straight
   * after it, in the same paragraph, that this is traditional custom and not medical advice; the
   * texts need not say so themselves. The Chinese must have 20 to 31 characters, punctuation
   * included, or the length test fails: that of 立春 has 26. This is the narrowest of the three
   * ranges, so even a small rewording is worth counting.
   */
  life: Both
  /** The pentads in English. */
  pentads: readonly [string, string, string]
}

/**
 * Keyed by id, and reached through `QW_JQ_IDS[index]`, so the order of the entries serves the
 * reader of the code and moving one changes nothing on the page. The Record type demands an entry
 * for every `TermId` and refuses unknown keys, so a forgotten or misspelt term fails to compile.
 * The index is the one the hemisphere reads, not the one of the moment: when the Sun reaches 315°,
 * the north gets `lichun` and the south gets `liqiu`, both after the same 315°. A longitude
 * written into a text would thus be wrong for half of the readers.
 */
export const TERM_TEXTS: Readonly<Record<TermId, TermText>> = {
  lichun: {
    intro: [
      '春天由此开始。冻土渐渐松动，白昼一天长过一天，草木还静着，根已经醒了。',
      'and spring begins. The frozen ground loosens and the days lengthen; plants still look asleep, but their roots are awake.',
    ],
    classic: [
      '立，建始也。五行之气往者过来者续于此，而春木之气始至，故谓之立也。',
      'To stand means to found. Here the breath of one element passes and the next follows: the wood of spring first arrives, hence the name.',
    ],
    life: [
      '窗子打开透透气，吃一盘春饼，把久坐的筋骨慢慢舒展开。',
      'Open the windows, eat spring pancakes, and slowly stretch what has sat still too long.',
    ],
    pentads: ['East wind melts the ice', 'Sleeping insects stir', 'Fish rise to the ice'],
  },
  yushui: {
    intro: [
      '雪少了，雨多了。土里有了潮气，柳梢泛青，播种前要的第一场润泽来了。',
      'and snow gives way to rain. The soil turns moist, willow tips go green, and the first soaking before sowing has come.',
    ],
    classic: ['东风既解冻，则散而为雨水矣。', 'Once the east wind has melted the ice, it scatters and becomes rain.'],
    life: [
      '湿气重，鞋袜勤换，煮一锅小米粥，天晴时晒晒被褥。',
      'It is damp: change your socks often, cook millet porridge, and air the bedding when the sun is out.',
    ],
    pentads: ['Otters lay out fish', 'Wild geese head north', 'Plants put out buds'],
  },
  jingzhe: {
    intro: [
      '天气回暖，雷声初动，冬藏的虫豸醒来。田里的土松了，桃花将开，一年的活计从这里动身。',
      'and the air grows warm. The first thunder rolls and wakes what slept through winter; peach trees are about to bloom, and the year’s work sets out.',
    ],
    classic: [
      '万物出乎震，震为雷，故曰惊蛰。',
      'All things come forth in the trigram Zhen; Zhen is thunder, hence “the sleepers startled”.',
    ],
    life: [
      '早起散散步，厚衣裳别急着减，多吃些清淡的青菜。',
      'Take a walk early, do not rush to put warm clothes away, and eat plenty of light greens.',
    ],
    pentads: ['Peach trees bloom', 'Orioles sing', 'Hawks turn into doves'],
  },
  chunfen: {
    intro: [
      '昼夜一样长，春天过了一半。燕子回来，花一树接一树地开，冷暖在这里打了个平手。',
      'and day and night are equal: spring is half over. Swallows return, tree after tree blossoms, and cold and warmth come to a draw.',
    ],
    classic: [
      '分者，半也。此当九十日之半，故谓之分。',
      'To part is to halve: this is the half of ninety days, hence the name.',
    ],
    life: [
      '白天出门走一走，试着把鸡蛋竖起来，起床的时间定下来。',
      'Go out while it is light, try to stand an egg on its end, and settle on an hour to get up.',
    ],
    pentads: ['Swallows arrive', 'Thunder is heard', 'Lightning is seen'],
  },
  qingming: {
    intro: [
      '天清气明，草木都换上新叶。人们扫墓祭祖，也出门踏青，把思念和春光放在同一天。',
      'and the air is clear and bright, every plant in new leaf. People tend the graves and walk in the green: remembrance and spring share one day.',
    ],
    classic: [
      '万物齐乎巽，物至此时皆以洁齐而清明矣。',
      'All things are made even in the trigram Xun; by now they are clean and even, clear and bright.',
    ],
    life: [
      '带一壶水去踏青，吃一个青团，想念的人就好好想一想。',
      'Take some water and walk in the green, eat a green rice ball, and give time to those you miss.',
    ],
    pentads: ['Paulownias bloom', 'Moles turn into quails', 'Rainbows appear'],
  },
  guyu: {
    intro: [
      '春天的最后一个节气。雨水足了，谷物喝得饱，浮萍初生，牡丹正开。',
      'the last term of spring. Rain is plentiful and the grain drinks its fill; duckweed appears, and peonies are in bloom.',
    ],
    classic: [
      '自雨水后，土膏脉动，今又雨其谷于水也。',
      'Since Rain Water the rich soil has been astir; now rain brings water to its grain.',
    ],
    life: [
      '喝一杯新茶，看一看花，雨天出门带好伞，别湿了脚。',
      'Drink the new tea, look at the flowers, carry an umbrella, and keep your feet dry.',
    ],
    pentads: ['Duckweed sprouts', 'Doves preen their wings', 'Hoopoes come to the mulberries'],
  },
  lixia: {
    intro: [
      '夏天由此开始。春天种下的都已长大，树荫浓了，蛙声起了，日子热闹起来。',
      'and summer begins. What spring has sown stands tall; the shade is deep, the frogs are loud, and the days grow lively.',
    ],
    classic: ['夏，假也。物至此时皆假大也。', 'Summer means greatness: by now all things have grown great.'],
    life: [
      '午饭后歇一会儿，多吃时令的豆子和青菜，出了汗及时擦干。',
      'Rest a while after lunch, eat the beans and greens of the season, and dry off when you sweat.',
    ],
    pentads: ['Mole crickets chirp', 'Earthworms come out', 'Snake gourds grow'],
  },
  xiaoman: {
    intro: [
      '麦粒灌浆，将满未满，江河的水也涨了起来。一切都差一点到头，差的这点正好。',
      'and the wheat fills out, nearly full but not yet; rivers rise too. Everything lacks a little, and that little is just right.',
    ],
    classic: ['小满者，物至于此小得盈满。', 'Lesser fullness: having come this far, things are full in a small way.'],
    life: [
      '天热别贪凉，少吃些油腻，把凉席和扇子找出来。',
      'Do not chill yourself in the heat, eat less that is greasy, and bring out the mats and fans.',
    ],
    pentads: ['Bitter greens flourish', 'Tender grasses wither', 'Wheat ripens'],
  },
  mangzhong: {
    intro: [
      '有芒的麦子要收，有芒的稻子要种。一收一种挤在几天里，是田里最忙的时候。',
      'and bearded wheat must be reaped while bearded rice is planted. Both crowd into a few days, the busiest in the fields.',
    ],
    classic: ['谓有芒之种谷可稼种矣。', 'It says that grain with a beard can now be sown.'],
    life: [
      '忙的时候也要按时吃饭，多喝水，梅子熟了就煮一壶梅汤。',
      'Eat on time even when busy, drink plenty, and make plum juice when the plums are ripe.',
    ],
    pentads: ['Mantises hatch', 'Shrikes call', 'Mockingbirds fall silent'],
  },
  xiazhi: {
    intro: [
      '一年里白昼最长、日影最短。阳气到了顶点，此后白昼渐短，暑热却才刚刚开始。',
      'the longest day with the shortest shadow. Yang has reached its peak; the days will shorten, yet the heat has only begun.',
    ],
    classic: [
      '夏，假也；至，极也；万物于此皆假大而至极也。',
      'Summer is greatness, solstice the utmost: here all things are great to the utmost.',
    ],
    life: [
      '午后小睡片刻，多喝温水，正午少在日头下久留。',
      'Nap a little after noon, drink warm water, and stay out of the midday sun.',
    ],
    pentads: ['Deer shed their antlers', 'Cicadas sing', 'Pinellia sprouts'],
  },
  xiaoshu: {
    intro: [
      '天热起来，还不到最热。风是温的，蟋蟀躲到墙根，雷雨说来就来。',
      'and it turns hot, though not yet hottest. The wind is warm, crickets hide by the walls, and storms come without warning.',
    ],
    classic: [
      '就热之中，分为大小，月初为小，月中为大，今则热气犹小也。',
      'Heat is parted into great and small: small as the month begins, great at its middle. Now it is still small.',
    ],
    life: [
      '正午少在外面走，吃些瓜果，睡前把心里的事放一放。',
      'Keep indoors at noon, eat melons and fruit, and put your worries down before you sleep.',
    ],
    pentads: ['Warm winds arrive', 'Crickets shelter in walls', 'Hawks learn to strike'],
  },
  dashu: {
    intro: [
      '一年里最热的日子。湿气蒸着暑气，大雨时常落下，庄稼正靠这股热劲往上长。',
      'the hottest days of the year. Damp and heat steam together and heavy rain falls often; the crops shoot up on just this heat.',
    ],
    classic: [
      '暑，热也。就热之中，分为大小，月初为小，月中为大。',
      'Shu is heat, parted into great and small: small as the month begins, great at its middle.',
    ],
    life: [
      '避开日头最毒的几个钟头，勤喝水，熬一锅绿豆汤分着喝。',
      'Avoid the fiercest hours of sun, drink often, and share a pot of mung bean soup.',
    ],
    pentads: ['Rotting grass turns to fireflies', 'The ground steams', 'Heavy rains fall'],
  },
  liqiu: {
    intro: [
      '秋天由此开始。暑气还没退，早晚的风已经不同，谷物开始把力气收进籽粒。',
      'and autumn begins. The heat still lingers, but the wind of morning and evening has changed, and grain draws its strength into the ear.',
    ],
    classic: ['秋，揫也。物于此而揫敛也。', 'Autumn means gathering: here things draw together.'],
    life: [
      '早晚凉了就加一件薄衫，少吃冰的，挑个好天气晒晒书。',
      'Add a light shirt when it cools, eat less ice, and air your books on a fine day.',
    ],
    pentads: ['Cool winds arrive', 'White dew falls', 'Autumn cicadas sing'],
  },
  chushu: {
    intro: [
      '暑热到这里止住。天高了些，云淡了些，稻谷转黄，热了一季的人松一口气。',
      'and the heat stops here. The sky is higher, the clouds are thinner, rice turns yellow, and people breathe again after a hot season.',
    ],
    classic: ['处，止也。暑气至此而止矣。', 'Chu means to stop: having come this far, the heat stops.'],
    life: [
      '夜里盖好肚子，吃些梨和百合润一润，午觉可以短一些。',
      'Cover your belly at night, eat pears and lily bulbs, and shorten the midday nap.',
    ],
    pentads: ['Hawks lay out birds', 'Heaven and earth turn stern', 'Grain ripens'],
  },
  bailu: {
    intro: [
      '夜里凉了，草叶上结起白白的露水。白天还暖，早晚要添衣，候鸟开始动身。',
      'and the nights are cool: white dew gathers on the grass. Days are still warm, mornings and evenings call for a coat, and birds of passage set out.',
    ],
    classic: [
      '秋属金，金色白，阴气渐重，露凝而白也。',
      'Autumn belongs to metal, whose colour is white; yin grows heavy, and the dew sets white.',
    ],
    life: [
      '光脚的日子过去了，早晚穿上袜子，泡一壶温热的茶。',
      'The barefoot days are over: wear socks early and late, and make a pot of warm tea.',
    ],
    pentads: ['Wild geese come', 'Swallows leave', 'Birds store food'],
  },
  qiufen: {
    intro: [
      '昼夜又一样长，秋天过了一半。雷声收住，瓜果进仓，往后夜一天长过一天。',
      'and day and night are equal again: autumn is half over. Thunder falls silent, the harvest is stored, and from now on the nights grow longer.',
    ],
    classic: [
      '分者，半也。此当九十日之半，故谓之分。秋同义。',
      'To part is to halve: this is the half of ninety days, hence the name. In autumn it means the same.',
    ],
    life: [
      '趁天气好去登高望远，拖着没做的事收一收，晚饭少吃一口。',
      'Climb a hill while the weather holds, finish what you have put off, and eat a little less at night.',
    ],
    pentads: ['Thunder falls silent', 'Insects seal their burrows', 'Waters begin to dry'],
  },
  hanlu: {
    intro: [
      '露水更冷，快要凝成霜。菊花开了，树叶变色，出门能觉出风里的寒意。',
      'and the dew is colder, close to frost. Chrysanthemums open, leaves change colour, and there is a chill in the wind.',
    ],
    classic: ['露气寒冷，将凝结也。', 'The dew is cold and about to freeze.'],
    life: [
      '脚要暖，热水泡一泡，赏菊喝茶，出汗后别站在风口。',
      'Keep your feet warm, enjoy the chrysanthemums with tea, and stay out of the wind when you sweat.',
    ],
    pentads: ['Geese arrive as guests', 'Sparrows turn into clams', 'Chrysanthemums bloom yellow'],
  },
  shuangjiang: {
    intro: [
      '秋天的最后一个节气。夜里冷到结霜，草木变黄，柿子转红，万物把力气收回根里。',
      'the last term of autumn. Nights are cold enough for frost; leaves turn yellow, persimmons red, and all things draw their strength back to the root.',
    ],
    classic: ['气肃而凝露结为霜矣。', 'The air is stern, and the dew sets and becomes frost.'],
    life: [
      '添一件夹衣，睡前泡泡脚，天晴时出门看一看红叶。',
      'Add a lined jacket, bathe your feet before bed, and go to see the red leaves on a clear day.',
    ],
    pentads: ['Dholes lay out their prey', 'Leaves turn yellow and fall', 'Insects bow and withdraw'],
  },
  lidong: {
    intro: [
      '冬天由此开始。水面结起薄冰，田里的活收了尾，人和草木都开始藏起力气。',
      'and winter begins. Thin ice forms, the work in the fields is done, and people and plants alike begin to store their strength.',
    ],
    classic: ['冬，终也，万物收藏也。', 'Winter is the end: all things are gathered in and stored.'],
    life: [
      '吃一盘热饺子，早睡一点，把冬天的被子晒得松松软软。',
      'Eat a plate of hot dumplings, go to bed a little earlier, and air the winter quilts until they are soft.',
    ],
    pentads: ['Water begins to freeze', 'The ground begins to freeze', 'Pheasants turn into clams'],
  },
  xiaoxue: {
    intro: [
      '天冷到能下雪，只是还不大。虹看不见了，天地渐渐闭合，炉火边的日子近了。',
      'and it is cold enough for snow, if only a little. Rainbows are gone, heaven and earth close up, and the days by the fire draw near.',
    ],
    classic: [
      '雨下而为寒气所薄，故凝而为雪。小者，未盛之辞。',
      'Falling rain is pressed by the cold and sets as snow. “Minor” says that it is not yet in full force.',
    ],
    life: [
      '屋里勤开窗，多吃萝卜白菜，太阳出来就去晒一会儿背。',
      'Air the rooms often, eat radish and cabbage, and warm your back whenever the sun comes out.',
    ],
    pentads: ['Rainbows hide', 'The breath of heaven rises', 'All closes and winter sets in'],
  },
  daxue: {
    intro: [
      '雪下得大了，落地不化。夜很长，山野很静，麦苗盖着雪，像盖了一床被。',
      'and snow falls heavily and stays. The nights are long, the hills are still, and young wheat lies under snow as under a quilt.',
    ],
    classic: ['大者，盛也。至此而雪盛矣。', 'Major means in full force: by now the snow is in full force.'],
    life: [
      '出门戴好帽子围巾，路滑慢慢走，晚上炖一锅热汤。',
      'Wear a hat and scarf, walk slowly where it is slippery, and simmer a pot of soup at night.',
    ],
    pentads: ['Night birds fall silent', 'Tigers begin to mate', 'Iris shoots appear'],
  },
  dongzhi: {
    intro: [
      '一年里白昼最短、黑夜最长。过了这一刻，白昼一天长过一天：最深的夜，也是回头的第一步。',
      'the shortest day and the longest night. From this moment the days grow: the deepest night is also the first step back.',
    ],
    classic: ['终藏之气至此而极也。', 'The breath of ending and storing reaches its utmost here.'],
    life: [
      '早些睡，迟些起，吃一碗热的，给家里打个电话。',
      'Go to bed early, rise late, eat something hot, and call home.',
    ],
    pentads: ['Earthworms curl up', 'Elk shed their antlers', 'Springs begin to stir'],
  },
  xiaohan: {
    intro: [
      '寒气一天重过一天，还没到最冷。大雁动了归心，喜鹊衔枝搭窝，冷里已有春意。',
      'and each day is colder, though not yet the coldest. Geese long for home and magpies build their nests: in the cold there is already a hint of spring.',
    ],
    classic: ['月初寒尚小，故云。', 'As the month begins the cold is still small, hence the name.'],
    life: [
      '护好头颈和手脚，煮一锅热粥，天冷也别忘了动一动。',
      'Keep head, neck, hands and feet warm, cook hot porridge, and keep moving even in the cold.',
    ],
    pentads: ['Geese turn to the north', 'Magpies build nests', 'Pheasants begin to call'],
  },
  dahan: {
    intro: [
      '四季的最后一个节气，常是最冷的一段。水泽冻得最实，过了它，春天就要重来。',
      'the last term of the four seasons and often the coldest. Lakes are frozen through; once it is over, spring comes round again.',
    ],
    classic: [
      '月初寒尚小，故云。月半则大矣。',
      'As the month begins the cold is still small, hence the name; by its middle it is great.',
    ],
    life: [
      '把屋子收拾干净，炖些暖身的菜，冷天里多和家人坐一坐。',
      'Put the house in order, stew something warming, and sit with your family in the cold.',
    ],
    pentads: ['Hens begin to brood', 'Birds of prey fly fierce and fast', 'Lakes freeze to the heart'],
  },
}
