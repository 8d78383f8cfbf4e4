/** The text of the Zhouyi in the script of the page. */
import { html, type Markup } from '../../base/html.ts'
import { APP_LANG } from '../../i18n/lang.ts'
import { s2t } from '../../i18n/s2t.ts'
import { inChinese } from '../words.ts'

/** Words that the book writes otherwise than texts of today. */
const AS_PRINTED = `
無 无
閒 閑
窺 闚
㧑 撝
奔其機 奔其机
徵 征
後以 后以
後不省 后不省
干父 幹父
干母 幹母
干胏 乾胏
噬臘 噬腊
發矇 發蒙
或系 或繫
拘繫 拘係
系 係
反覆 反復
其匯 其彙
其丑 其醜
天佑 天祐
未佔 未占
齎諮 齎咨`
  .trim()
  .split('\n')
  .map(line => line.split(' '))

/** Converted text as traditional editions print it. They have 於 only where something is above or beside. */
export function asPrinted(converted: string): string {
  const text = converted.replace(/(^|[^上附])於/g, '$1于')
  return AS_PRINTED.reduce((done, [ours = '', printed = '']) => done.split(ours).join(printed), text)
}

export function classical(text: string): Markup {
  return APP_LANG === 'tw' ? html`<span class="qw-raw">${asPrinted(s2t(text))}</span>` : inChinese(text)
}
