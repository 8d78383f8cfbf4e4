/** The twelve growth stages of the stems, in short, in full and one by one. */
import { actions } from '../../base/actions.ts'
import { byId } from '../../base/dom.ts'
import { html, type Markup } from '../../base/html.ts'
import { BRANCHES } from '../../calendar/ganzhi.ts'
import { diShi, SHENG12 } from '../../engine/elements.ts'
import { qnEn, qnT } from '../../i18n/lang.ts'
import { appDialog } from '../../shell/dialog.ts'
import { CHINESE, gzColorStr, inChinese, termWord } from '../words.ts'
import texts from './stages.txt?raw'

type Stage = (typeof SHENG12)[number]

/** What stands out everywhere. */
const KEY: readonly Stage[] = ['长生', '临官', '帝旺', '墓']

/** How far each stage is from the strongest. */
const STRENGTH = [2, 4, 2, 1, 0, 5, 5, 6, 6, 6, 3, 3]

/** By stage: its English name on English pages, another name, the image of a life, how strong and why, what it means. */
const CS_DETAIL = new Map(
  texts
    .trim()
    .split('\n')
    .map((line): [string, string[]] => {
      const [stage = '', ...words] = line.split(' | ')
      return [stage, qnT(['', ...words], words.slice(4))]
    }),
)
const CS_SRC = '引文出自《三命提要》，见《三命通会》卷二。十二宫只说气的强弱，本身不分吉凶，须与全局合看。'

/** Stems that go through the branches alike stand together; yang stems come first. */
const ROWS = ['甲', '丙 戊', '庚', '壬', '乙', '丁 己', '辛', '癸']

/** What stands beside the name of a stage on English pages. */
const english = (stage: Stage) => qnEn() && html`<small>${CS_DETAIL.get(stage)![0]}</small>`

const on = (stage: Stage) => KEY.includes(stage) && 'on'

export function bzChangShengHtml(): Markup {
  const names = SHENG12.map(stage => {
    const step = STRENGTH[SHENG12.indexOf(stage)]!
    return html`<button class="${on(stage)}" data-tap="csInfo" data-stage="${stage}"><span style="padding-top:${step * 10 + 8}px">${stage}${english(stage)}</span></button>`
  })
  return html`<h2 class="cap">十 二 长 生</h2>
<p class="prose">天干走过十二地支，好比一个人走过一生，叫「长生十二宫」。排盘里每一柱的「星运」就出自这里。</p>
<p class="prose">它讲一行之气的生、旺、衰、藏与再生。阳干顺行，阴干逆行。长生、临官、帝旺最有力，死、墓、绝最弱。点宫名看逐宫释义 ↓</p>
<div class="life" data-walk="1" ${CHINESE}>${names}</div>
<div id="bz-cs-4">${table(KEY, 'stages')}</div>
<button class="btn low wide" id="bz-cs-btn" data-tap="bzCsToggle" aria-expanded="false">${MORE}</button>
<div id="bz-cs-12" hidden>${table(SHENG12, 'stages all')}</div>
<p class="note">先列最常用的四宫；全表列出十二宫，金底为四要位，阳顺阴逆，首尾相接。</p>`
}

const MORE = '展开十二宫全表 ▾'
const LESS = '收起 ▴（只看四要位）'

function table(stages: readonly Stage[], kind: string): Markup {
  const heads = stages.map(stage => {
    const name = stages === KEY && stage === '临官' ? '临官·禄' : stage
    return html`<th class="${on(stage)}" scope="col"><button data-tap="csInfo" data-stage="${stage}"><span class="kb">${name}</span>${stages === KEY && english(stage)}</button></th>`
  })
  const rows = ROWS.map(stems => {
    const branch = (stage: Stage) => BRANCHES.find(zhi => diShi(stems.charAt(0), zhi) === stage)
    const cells = stages.map(stage => html`<td class="${on(stage)}">${branch(stage)}</td>`)
    return html`<tr><th scope="row">${gzColorStr(stems)}</th>${cells}</tr>`
  })
  return html`<table class="ruled ${kind}"><thead ${CHINESE}><tr><th>${termWord('天干')}</th>${heads}</tr></thead><tbody>${rows}</tbody></table>`
}

/** Explains a stage; another word is passed over. */
function csInfo(stage: string): void {
  const detail = CS_DETAIL.get(stage)
  if (!detail) return
  const [name, alias, image, strength, meaning] = detail
  void appDialog({
    type: 'info',
    title: qnT(html`十二长生 · ${stage}`, html`${inChinese(stage)} · ${name}`),
    message: html`<div class="stage">${alias && html`<p class="alias">${alias}</p>`}<dl><dt>人生比喻</dt><dd>${image}</dd><dt>力量</dt><dd>${strength}</dd><dt>象意</dt><dd>${meaning}</dd></dl><p class="note">${CS_SRC}</p></div>`,
    wide: true,
    compact: true,
  })
}

/** Shows all twelve stages in place of the key four, and the other way round. */
function bzCsToggle(): void {
  const [short, full, button] = [byId('bz-cs-4'), byId('bz-cs-12'), byId('bz-cs-btn')]
  if (!short || !full || !button) return
  full.hidden = !full.hidden
  short.hidden = !full.hidden
  button.textContent = full.hidden ? MORE : LESS
  button.setAttribute('aria-expanded', String(!full.hidden))
}

actions('tap', { csInfo: el => csInfo(el.dataset.stage ?? ''), bzCsToggle })
