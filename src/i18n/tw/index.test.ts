/*
 * Checks the conversion to traditional script from its public functions down to the real word
 * tables. `TEXTS` holds pairs of a simplified sentence and the expected traditional one, and every
 * pair becomes a test of its own. The other tests check rules over many texts at once: they filter
 * out the texts that break a rule and compare the rest with an empty list, so a failure shows the
 * offending texts themselves.
 */
import { expect, test } from 'vitest'
import { ENGLISH } from '../en/index.ts'
import { S2T_MAP, simplifiedOf, toTraditional, toTraditionalPage } from './index.ts'
import { S2T_PHRASES } from './phrases.ts'
import { WORD_LISTS } from './words.data.ts'

/** Each character with several forms, in words that once went wrong or that pull in two directions. */
const TEXTS = `
午后下雨，三天后放晴|午後下雨，三天後放晴
先后去了后里和天后宫，皇后在后宫|先後去了后里和天后宮，皇后在後宮
干|干
饼干了，衣服干了，树干很粗，我在干活|餅乾了，衣服乾了，樹幹很粗，我在幹活
今天干一件大事，若干年后再说|今天幹一件大事，若干年後再說
只能干支同看，天干一气，日干透于月干|只能干支同看，天干一氣，日干透於月干
天干与藏干一起看，阴干是阳干的正财|天干與藏干一起看，陰干是陽干的正財
五行生克，木克土，丁克辛，她克服了困难|五行生剋，木剋土，丁剋辛，她克服了困難
生 克|生 剋
支克干（水克火），是为「截脚」|支剋干（水剋火），是為「截腳」
《十三经注疏》的注解|《十三經注疏》的註解
子丑寅卯，丑未相冲，他长得很丑，又容易冲动|子丑寅卯，丑未相沖，他長得很醜，又容易衝動
咸池在子，菜太咸，润下作咸|咸池在子，菜太鹹，潤下作鹹
今日一签，这签名不是我写的，签证下来了|今日一籤，這簽名不是我寫的，簽證下來了
古人云：人云亦云|古人云：人云亦云
天上有云|天上有雲
征求意见，征服高山，象征希望|徵求意見，征服高山，象徵希望
头发现在很长，码头发生了事，试卷发下来了|頭髮現在很長，碼頭發生了事，試卷發下來了
范先生姓范，范围很大|范先生姓范，範圍很大
于先生终于来了，生于1990年，松了一口气|于先生終於來了，生於1990年，鬆了一口氣
钟先生听见钟声，一见钟情|鍾先生聽見鐘聲，一見鍾情
农历新年，经历很多，公历日期|農曆新年，經歷很多，公曆日期
恢复数据，复杂的问题反复想，复制文件|恢復數據，複雜的問題反覆想，複製文件
吃一碗牛肉面，面对困难，风吹过水面|吃一碗牛肉麵，面對困難，風吹過水面
只有一只猫，这只狗，只影响自己|只有一隻貓，這隻狗，只影響自己
太阳系有八大行星，关系很好，系好安全带|太陽系有八大行星，關係很好，繫好安全帶
二进制程序，自制的蛋糕，控制情绪|二進制程序，自製的蛋糕，控制情緒
台风来了，台州的舞台|颱風來了，台州的舞臺
不准抽烟，你不准备走，算不准|不准抽菸，你不準備走，算不準
山谷里，五谷不分，谷雨|山谷裡，五穀不分，穀雨
说干就干，一起干件新鲜事，拍照发圈|說幹就幹，一起幹件新鮮事，拍照發圈
问你丑不丑，夸得准不准，全力冲|問你醜不醜，誇得準不準，全力衝
窗明几净，几个人|窗明几淨，幾個人
拮据与据点，斯里兰卡|拮据與據點，斯里蘭卡
大里区、满洲里市、湖里区、道里区|大里區、滿洲里市、湖里區、道里區
历下区、范县、钟祥市、钟楼区、云城区|歷下區、范縣、鍾祥市、鐘樓區、雲城區
长按主屏幕空白处|長按主畫面空白處
点「小组件」或「窗口小工具」|點「小工具」或「視窗小工具」
周四，第52周，走了一周天|週四，第52週，走了一周天
麦夸里岛、波德戈里察，根基里|麥夸里島、波德戈里察，根基裡
肚子里长着，地里长出来，北斗斗柄|肚子裡長著，地裡長出來，北斗斗柄
干父之蛊，君子征凶；云上于天，龙战于野|幹父之蠱，君子征凶；雲上於天，龍戰于野
黄河往海里流，离岸三海里，200海里|黃河往海裡流，離岸三海里，200海里
地支里正对面，对比盘里加人，另外一半里|地支裡正對面，對比盤裡加人，另外一半裡
什鲁斯伯里、里米尼、里奇福德、拉脱维亚·里加|什魯斯伯里、里米尼、里奇福德、拉脫維亞·里加
冰岛·雷克雅未克、瓦多维采、余华、新余、大余县|冰島·雷克雅未克、瓦多維采、余華、新餘、大餘縣
自己又划回来，计划划掉一项|自己又划回來，計劃劃掉一項
干说得通的事，干近情事|幹說得通的事，幹近情事
几点困，几点睡，有点困难，被困住了|幾點睏，幾點睡，有點困難，被困住了
每日开签，签合同，这支签字笔|每日開籤，簽合同，這支簽字筆
常刮哪边的风，大风刮不了，刮胡子|常颳哪邊的風，大風颳不了，刮鬍子
一小把面，哪家的面好吃，里面好吃|一小把麵，哪家的麵好吃，裡面好吃
掐着表，做表的人，填表|掐著錶，做表的人，填表
有人托你一件事，土托着|有人託你一件事，土托著
酸、苦、甘、辛、咸，各配一行|酸、苦、甘、辛、鹹，各配一行
「克」说的是管住，不是民间说的「克人」，日主克月令|「剋」說的是管住，不是民間說的「剋人」，日主剋月令
折那只鸟，对折，打折只要|摺那隻鳥，對摺，打折只要
记账，账单，旧账，账号|記帳，帳單，舊帳，帳號
既见君子，云胡不喜|既見君子，云胡不喜
养心莫善于寡欲，不舍昼夜|養心莫善於寡欲，不舍晝夜
再游玄都观，游小园不值，少年游，游泳|再遊玄都觀，遊小園不值，少年遊，游泳
2024 QingWu|2024 QingWu`

test('丑 is the branch, whatever stands beside it, but for the words that mean ugliness', () => {
  // Thirteen beginnings (nothing, 支 and eleven branches) times fourteen endings give 182 texts;
  // the six pushed below make 188. None may turn 丑 into 醜.
  const before = ['', ...'支子寅卯辰巳午未申酉戌亥']
  const after = ['时', '相冲', '相害', '相合', '生', '于', '行', '地', '比', '化', '人', '事', '末', '类']
  const texts = before.flatMap(sign => after.map(word => `${sign}丑${word}`))
  texts.push('初九丑时', ...['冲', '合', '害', '刑', '见'].map(tie => `月、丑相${tie}`))
  expect(texts.filter(text => toTraditional(text).includes('醜'))).toEqual([])
  expect(toTraditional('丑相百出，今日丑闻，小丑很丑陋')).toBe('醜相百出，今日醜聞，小丑很醜陋')
})

// Without `trim` the line break after the opening backtick would give an empty first case. The
// simplified half fills `%s` and so names the test.
test.each(
  TEXTS.trim()
    .split('\n')
    .map(line => line.split('|') as [string, string]),
)('%s', (simplified, traditional) => {
  expect(toTraditional(simplified)).toBe(traditional)
})

test('converting converted text changes nothing', () => {
  // A form that was itself a key would be converted once more in a second pass.
  expect([...S2T_MAP.values()].filter(form => S2T_MAP.has(form))).toEqual([])
  // `Object.values` takes in the words under `_` too, so those that only guard others are tried as
  // well.
  const words = WORD_LISTS.flatMap(list => Object.values(list).flatMap(words => words.split(' ')))
  const texts = [...ENGLISH.keys(), ...S2T_PHRASES.flat(), ...words]
  expect(texts.filter(text => toTraditional(toTraditional(text)) !== toTraditional(text))).toEqual([])
})

test('pages use the words of their readers, texts of people keep their own', () => {
  expect(toTraditionalPage('登录后设置邮箱；领导出差，导出文件')).toBe('登入後設定電子信箱；領導出差，匯出檔案')
  // Single characters with a blank between them are joined, converted and parted again; otherwise
  // 信息 would not be found as a word. In the line with 「癸」水 below, several characters stand
  // together, so its blanks stay and 克 is converted where it is.
  expect(toTraditionalPage('基 本 信 息')).toBe('基 本 資 訊')
  expect(toTraditionalPage('公交车和常坐的公交，出租车，外卖，导航')).toBe('公車和常坐的公車，計程車，外送，導航')
  expect(toTraditionalPage('「癸」水 克 B 的「丙」火')).toBe('「癸」水 剋 B 的「丙」火')
  expect(toTraditional('登录后设置邮箱')).toBe('登錄後設置郵箱')
  expect(toTraditionalPage('基 本 信 息')).toBe('基 本 資 訊')
  const texts = Array.from(ENGLISH.keys(), toTraditionalPage)
  expect(texts.filter(text => toTraditionalPage(text) !== text)).toEqual([])
})

test('a traditional character names all it may stand for', () => {
  // The characters are gathered in one string, so their order counts here: 鍾 must give 锺 before 钟.
  // 钟 turns up under 鐘 too, as one simplified character can have several forms.
  expect(['鍾', '鐘', '乾', '於'].map(char => simplifiedOf().get(char))).toEqual(['锺钟', '钟', '干', '于'])
})
