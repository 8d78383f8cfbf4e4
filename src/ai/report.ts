/** Telling the people behind the app that an answer is wrong or harmful. */
import { actions } from '../base/actions.ts'
import { cut } from '../base/text.ts'
import { QC } from '../cloud/ai/qc.ts'
import type { AiReport } from '../cloud/wire.ts'
import { qnT } from '../i18n/lang.ts'
import { appDialog } from '../shell/dialog.ts'
import { appToast } from '../shell/toast.ts'
import { qwAiMaxIn } from './dock.ts'
import { qwAiMsg } from './messages.ts'
import { QW_AI } from './state.ts'

const REASONS = [
  ['wrong', '内容错误', 'Inaccurate'],
  ['harmful', '有害或不当', 'Harmful or inappropriate'],
  ['privacy', '泄露隐私', 'Privacy concern'],
  ['other', '其他', 'Other'],
] as const

/** Of an answer, so many characters are sent along. */
const LONGEST = 6000

/**
 * `i` is the place of the answer in QW_AI.msgs; its question is taken to be the message right
 * before it.
 */
async function qwAiReport(i: number): Promise<void> {
  // Both are picked before the dialog opens, so a conversation that changes while the user chooses
  // does not change what is reported.
  const [question, answer] = [QW_AI.msgs[i - 1], QW_AI.msgs[i]]
  // The report names the answer by its rid; one without it cannot be reported.
  if (!answer?.rid) return
  // the service does not have what was kept on the device alone
  const unknown = QC.aiLocalOnly() || !QW_AI.tid
  const reason = await appDialog({
    type: 'neutral',
    stack: true,
    title: qnT('举报这条回答', 'Report this answer'),
    message: qnT('选择原因，我们会尽快审核。', 'Pick a reason and we will review it.'),
    buttons: [
      ...REASONS.map(([value, zh, en]) => ({ label: qnT(zh, en), value })),
      { label: qnT('取消', 'Cancel'), value: '' },
    ],
    cancelValue: '',
  })
  // Cancelling gives '', the same as the Cancel button, and ends here without a request.
  if (!reason) return
  const report: AiReport = { usageId: answer.rid, reason: reason as AiReport['reason'], note: '' }
  // Otherwise the id alone is sent, and the words of the conversation stay out of the report.
  if (unknown) {
    Object.assign(report, {
      q: cut(question?.text ?? '', qwAiMaxIn()),
      a: cut(answer.text, LONGEST),
      src: 'client',
    })
  }
  try {
    await QC.aiReport(report)
    appToast(qnT('已收到，我们会尽快审核', 'Thanks, we will review it'))
  } catch (error) {
    const { code } = QC._aiErr(error)
    // These two need words of their own: qwAiMsg has none for `already_reported`, and for
    // `unavailable` it would say that the assistant is resting.
    if (code === 'already_reported') appToast(qnT('已经举报过了', 'Already reported'))
    else if (code === 'unavailable') appToast(qnT('举报暂未开放', 'Reporting is not available right now'))
    else appToast(qwAiMsg(code))
  }
}

actions('tap', { qwAiReport: el => qwAiReport(Number(el.dataset.i)) })
