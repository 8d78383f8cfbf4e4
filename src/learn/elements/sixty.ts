/** The sixty pillars, and what each one is made of. */
import { actions } from '../../base/actions.ts'
import { html, type Markup } from '../../base/html.ts'
import { loadOnce } from '../../base/load_once.ts'
import { two } from '../../base/text.ts'
import { HIDDEN_STEMS, isBranch, nayin, PILLARS, pillarIndex } from '../../calendar/ganzhi.ts'
import { xunKong } from '../../engine/cycle.ts'
import { diShi, QN_WX_EN, WX_KE, WX_SHENG, wxOf } from '../../engine/elements.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { asMeant } from '../../shell/part.ts'
import { showKBRaw } from '../../terms/term_card.ts'
import { inChinese, inkOf, readingOf } from '../words.ts'

/**
 * The glossary is imported when a pillar is first explained, so the table can be drawn without it.
 */
const glossary = loadOnce(() => import('../../terms/glossary.ts'))

export function liuShiJiaZiHtml(): Markup {
  // Numbers count from 1 while the index counts from 0, so 甲子 shows 01. The pillar travels in
  // `data-pillar`, from where the tap action reads it.
  const cells = PILLARS.map(
    ([stem = '', branch], i) =>
      html`<button data-tap="showJiaZi" data-pillar="${stem}${branch}"><small class="num">${two(i + 1)}</small><b style="color:${inkOf(stem)}">${stem}</b><b>${branch}</b></button>`,
  )
  return html`<h2 class="cap">六 十 甲 子</h2>
<div class="jz" data-walk="10">${cells}</div>
<p class="note">十干与十二支依次相配，六十为一轮，用来纪年月日时。</p>`
}

/** Explains a pillar. The nayin's own explanation is left out when the glossary cannot be had. */
async function showJiaZi(pillar: string): Promise<void> {
  // Taken before the wait, so that it belongs to this tap. If it says no once the glossary has
  // arrived, no card is shown.
  const isMeant = asMeant()
  // A failed import becomes null and `terms` undefined. The card still appears then, and English
  // pages show the Chinese terms in place of their English names.
  const terms = (await glossary().catch(() => null))?.KB
  if (!isMeant()) return
  const name = terms?.get(nayin(pillar))
  // A function, so that the English text is put together on English pages only.
  const english = () => jiaZiEnglish(pillar, term => terms?.get(term)?.en.name ?? term, name?.en.d)
  const title = qnT(pillar, `${Array.from(pillar, readingOf).join(' ')} · ${pillar}`)
  showKBRaw(qnT('六十甲子', 'Sixty Jiazi'), title, qnEn() ? english() : html`${jiaZiText(pillar, name?.d)}`)
}

/** Place in the cycle, elements, how stem and branch get on, hidden stems, stage, void branches and nayin. */
export function jiaZiText(pillar: string, nayinText = ''): string {
  // Taking a string apart gives its characters: 甲子 becomes 甲 and 子.
  const [stem = '', branch = ''] = pillar
  const at = pillarIndex(pillar)
  // The index starts at 0, so even places are yang: 甲子 at 0 is 阳, 乙丑 at 1 is 阴. Stem and branch
  // both move on by one at each step and their cycles of ten and twelve are even, so one value
  // holds for both.
  const polarity = at % 2 ? '阴' : '阳'
  // The first hidden stem is the main one, and it is named apart only where there are several: 丑
  // gives 己、癸、辛（本气己）, 子 just 癸.
  const hidden = isBranch(branch) ? HIDDEN_STEMS[branch] : []
  return [
    `六十甲子 第 ${two(at + 1)} 位 · ${polarity}干配${polarity}支`,
    `天干${stem}属${wxOf(stem)}，地支${branch}属${wxOf(branch)}`,
    '─────',
    `气势：${relation(stem, branch)}`,
    `支藏：${hidden.join('、')}${hidden.length > 1 ? `（本气${hidden[0]}）` : ''}`,
    `自坐：${diShi(stem, branch)}（${stem}在${branch}的十二长生位）`,
    `旬空：${xunKong(stem, branch)}（本旬空亡之支）`,
    `纳音：「${nayin(pillar)}」${nayinText && `——${nayinText}`}`,
  ].join('\n')
}

/**
 * Two elements are either the same, or one feeds or curbs the other, which makes five cases. Four
 * are tested and the last is what remains: for 丙子, fire over water, none of the tests holds, so
 * the branch curbs the stem. Both characters must have an element.
 */
function relation(stem: string, branch: string): string {
  const [above, below] = [wxOf(stem)!, wxOf(branch)!]
  if (above === below) return `干支比和（同属${above}），气专而纯，力量集中`
  if (WX_SHENG[above] === below) return `干生支（${above}生${below}），气机下行，泄秀而生发`
  if (WX_SHENG[below] === above) return `支生干（${below}生${above}），根气上滋，得地得扶`
  if (WX_KE[above] === below) return `干克支（${above}克${below}），上制其下，是为「盖头」`
  return `支克干（${below}克${above}），下制其上，是为「截脚」`
}

/** The same in English; `nameOf` knows the English names of terms. */
function jiaZiEnglish(pillar: string, nameOf: (term: string) => string, nayinText = ''): Markup {
  const [stem = '', branch = ''] = pillar
  const at = pillarIndex(pillar)
  const polarity = at % 2 ? 'yin' : 'yang'
  const [above, below] = [stem, branch].map(char => QN_WX_EN[wxOf(char)!].toLowerCase())
  const hidden = isBranch(branch) ? HIDDEN_STEMS[branch] : []
  const lines = [
    `No. ${at + 1} of sixty · ${polarity} stem over ${polarity} branch`,
    html`Stem ${inChinese(stem)} is ${above}, branch ${inChinese(branch)} is ${below}`,
    '─────',
    `Qi: ${relationEnglish(stem, branch)}`,
    html`Hidden stems: ${inChinese(hidden.join(' '))}${hidden.length > 1 && html` (main qi ${inChinese(hidden[0]!)})`}`,
    `Stage of the stem here: ${nameOf(diShi(stem, branch))}`,
    html`Void branches: ${inChinese(xunKong(stem, branch))}`,
    html`Nayin: ${nameOf(nayin(pillar))}${nayinText && `. ${nayinText}`}`,
  ]
  // Some lines are strings and others markup, so they can't simply be joined; a line break is put
  // before each one but the first.
  return html`${lines.map((line, i) => html`${i > 0 && '\n'}${line}`)}`
}

/**
 * Tests the same cases in the same order as `relation`; a change to one belongs in the other too.
 */
function relationEnglish(stem: string, branch: string): string {
  const [above, below] = [wxOf(stem)!, wxOf(branch)!]
  const [top, root] = [QN_WX_EN[above], QN_WX_EN[below]].map(name => name.toLowerCase())
  if (above === below) return `both are ${top}: pure, with its strength in one place`
  if (WX_SHENG[above] === below)
    return `the stem feeds the branch (${top} feeds ${root}): it spends itself and makes things grow`
  if (WX_SHENG[below] === above) return `the branch feeds the stem (${root} feeds ${top}): supported from its root`
  if (WX_KE[above] === below)
    return `the stem curbs the branch (${top} controls ${root}): a lid on its head, as the books say`
  return `the branch curbs the stem (${root} controls ${top}): its feet are cut, as the books say`
}

// Runs when the module is imported. The key must stay the same as the `data-tap` of the table's
// buttons.
actions('tap', { showJiaZi: el => showJiaZi(el.dataset.pillar ?? '') })
