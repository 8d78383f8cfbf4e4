import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { toTraditionalPage } from './index.ts'

/**
 * Where a word is unknown, some characters get a form that few texts mean: 里 the mile in place of 裡, 干 the stem in
 * place of 幹 and 乾. These are the words in which our texts do mean it. What else turns up is read: a word that is right
 * belongs here, one that is wrong into `OWN_WORDS`.
 */
const MEANT: Readonly<Record<string, string>> = {
  里: '公里 [十百千]里 [千萬]里 兩里地 里程 里仁 德里',
  干: '[天日月年時藏透陰陽十兩二同一支運德秀]干 干[支生剋合沖配猶] [藏旺合]之?干 流年干 相干 干擾',
  困: '[被受知]困 困[住在龍難]',
  刮: '',
  划: '划回',
  劃: '[計規籌謀]劃 劃[掉下清皮] 劃一圈 從頭劃到尾',
  咸: '咸池 咸俯',
  松: '松[柏樹果針下]',
  簽: '簽[名字約合個] 改簽',
  托: '托[著得住] 承托',
  谷: '[山廣]谷 谷[底口中] 曼谷',
  云: '故云 云爾 云胡',
  醜: '九醜',
}

/** Old books keep characters of their own, names have tests of theirs, and the launch picture knows its few by heart. */
const OTHER = /\.(data|test)\.ts$|\/(i18n|yijing|english|famous|import|launch)\//

/** The Chinese texts of the app and of its service, without comments and single words. */
function allTexts(): string[] {
  const files = ['src', 'service'].flatMap(house =>
    readdirSync(house, { recursive: true, encoding: 'utf8' }).map(file => `${house}/${file}`),
  )
  return files
    .filter(file => /\.(ts|txt|html)$/.test(file) && !OTHER.test(file))
    .flatMap(file => {
      const source = readFileSync(file, 'utf8')
      const texts = file.endsWith('.ts') ? source.replace(/\/\*.*?\*\/|^\s*\/\/.*?$/gms, '') : source
      return texts.match(/[\u4e00-\u9fff，。、；：？「」《》]{5,}/g) ?? []
    })
}

test('characters with several forms take the rare one only in words that mean it', () => {
  const texts = allTexts().map(toTraditionalPage)
  expect(texts.length).toBeGreaterThan(5_000)
  const found = Object.entries(MEANT).flatMap(([char, words]) => {
    const meant = new RegExp(words.replace(/ /g, '|') || '$', 'g')
    return texts.filter(text => text.includes(char) && text.replace(meant, '').includes(char)).map(text => [char, text])
  })
  expect(found).toEqual([])
})
