/** What everybody agrees to before their first question. */
import { actions } from '../base/actions.ts'
import { html } from '../base/html.ts'
import { local } from '../base/storage.ts'
import { qnT } from '../i18n/lang.ts'
import { appDialog } from '../shell/dialog.ts'
import { icon } from '../shell/icons.ts'
import { qwAiName } from './availability.ts'

/**
 * Compared for equality with what is stored, so changing it asks everybody again.
 */
const QW_AI_ACK_VER = '2'
const AGREED = 'qw_ai_ack'

function qwAiAckOK(): boolean {
  return local.read(AGREED) === QW_AI_ACK_VER
}

const POINTS = [
  [
    '发送的内容：你的问题、最近几句对话和盘面摘要（四柱、五行、大运流年）。不附姓名和出生地，但从四柱能推算出出生日期和时辰',
    'What is sent: your question, the latest exchanges and a chart summary (pillars, elements, luck pillars). Name and birthplace are left out, but the pillars give away the date and hour of birth',
  ],
  [
    '回答由第三方大模型生成，仅供娱乐和参考',
    'Answers come from a third-party AI model, for entertainment and reference only',
  ],
  [
    '对话加密保存在云端，换手机也能看；可随时删除',
    'Chats are stored encrypted in the cloud so you can see them on any device; delete them any time',
  ],
  ['我们不用你的对话训练模型', 'We don’t train models with your chats'],
] as const

/** Agreed in this page; a full storage forgets it with the page. */
let agreed = false
/**
 * The question now open; it is shared so that two callers do not open two dialogs.
 */
let waiting: Promise<boolean> | undefined

/** Whether the user agrees, or has agreed before. Whoever asks while the dialog is open gets its answer too. */
export function qwAiAck(): Promise<boolean> {
  // The variable counts too, because the write to storage may have failed.
  if (agreed || qwAiAckOK()) return Promise.resolve(true)
  // Cleared however the dialog ends, an error included. After a refusal, the next call therefore
  // asks again.
  waiting ??= askForConsent().finally(() => {
    waiting = undefined
  })
  return waiting
}

/**
 * The order matters: the dialog has to be opened first so that its button can be found, and the
 * button disabled before the answer is awaited, or one could agree without ticking the box.
 */
async function askForConsent(): Promise<boolean> {
  const name = qwAiName()
  const answer = appDialog({
    type: 'info',
    title: qnT('使用前请了解', 'Before you start'),
    message: html`<div class="ai-ack"><p>${qnT(`${name}是 AI 小助理，使用前请了解：`, `Before you chat with ${name}, our AI assistant:`)}</p>
<ul>${POINTS.map(([zh, en]) => html`<li>${qnT(zh, en)}</li>`)}</ul>
<button class="ai-tick" role="checkbox" aria-checked="false" data-tap="qwAiTick"><i>${icon('check')}</i>${qnT('我已年满 18 周岁', 'I am 18 or older')}</button></div>`,
    buttons: [
      { label: qnT('同意并开始', 'Agree and start'), value: true, primary: true },
      { label: qnT('先不用', 'Not now'), value: false },
    ],
  })
  follow(false)
  // Anything but true, such as a dialog closed in another way, counts as a refusal; a refusal is
  // not stored.
  agreed = (await answer) === true
  if (agreed) local.write(AGREED, QW_AI_ACK_VER)
  return agreed
}

/** Only who is of age can agree. */
function follow(adult: boolean): void {
  // Finds the button by the dialog's own markup, and does nothing when there is none.
  const agree = document.querySelector<HTMLButtonElement>('#ad-btns .primary')
  if (agree) agree.disabled = !adult
}

actions('tap', {
  qwAiTick(box) {
    // The attribute itself holds the state of the box, so each tap reads it, turns it round and
    // passes the new value to the button.
    const on = box.getAttribute('aria-checked') !== 'true'
    box.setAttribute('aria-checked', String(on))
    follow(on)
  },
})
