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
2024 QingWu|2024 QingWu`

test('behind a branch or beside another one 丑 is a branch, whatever follows', () => {
  const before = '支子寅卯辰巳午未申酉戌亥'.split('')
  const after = ['相冲', '相害', '相合', '生', '于', '行', '地', '比', '化', '人', '事', '末', '类']
  const texts = before.flatMap(sign => after.map(word => `${sign}丑${word}`))
  texts.push(...['冲', '合', '害', '刑', '见'].map(tie => `月、丑相${tie}`))
  expect(texts.filter(text => toTraditional(text).includes('醜'))).toEqual([])
  expect(toTraditional('丑相百出，今日丑闻')).toBe('醜相百出，今日醜聞')
})

test.each(
  TEXTS.trim()
    .split('\n')
    .map(line => line.split('|') as [string, string]),
)('%s', (simplified, traditional) => {
  expect(toTraditional(simplified)).toBe(traditional)
})

test('converting converted text changes nothing', () => {
  expect([...S2T_MAP.values()].filter(form => S2T_MAP.has(form))).toEqual([])
  const words = WORD_LISTS.flatMap(list => Object.values(list).flatMap(words => words.split(' ')))
  const texts = [...ENGLISH.keys(), ...S2T_PHRASES.flat(), ...words]
  expect(texts.filter(text => toTraditional(toTraditional(text)) !== toTraditional(text))).toEqual([])
})

test('pages use the words of their readers, texts of people keep their own', () => {
  expect(toTraditionalPage('登录后设置邮箱；领导出差，导出文件')).toBe('登入後設定電子信箱；領導出差，匯出檔案')
  expect(toTraditionalPage('基 本 信 息')).toBe('基 本 資 訊')
  expect(toTraditional('登录后设置邮箱')).toBe('登錄後設置郵箱')
  expect(toTraditionalPage('基 本 信 息')).toBe('基 本 資 訊')
  const texts = Array.from(ENGLISH.keys(), toTraditionalPage)
  expect(texts.filter(text => toTraditionalPage(text) !== text)).toEqual([])
})

test('a traditional character names all it may stand for', () => {
  expect(['鍾', '鐘', '乾', '於'].map(char => simplifiedOf().get(char))).toEqual(['锺钟', '钟', '干', '于'])
})
