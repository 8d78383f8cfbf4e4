/** Shows how far a PDF is, and lets the user give it up. */
import './making.css'
import { html } from '../../base/html.ts'
import { qnT } from '../../i18n/lang.ts'
import { appDialog, dialogCloser } from '../../shell/dialog.ts'

export interface Making {
  /**
   * The share done, from 0 to 1, so 0.426 shows as 43 percent.
   */
  seen(part: number): void
  stopped(): boolean
  close(): void
}

export function makingPdf(): Making {
  let stopped = false
  const closed = appDialog({
    type: 'neutral',
    icon: false,
    title: qnT('正在生成 PDF…', 'Creating the PDF…'),
    message: html`<span class="pdf-bar" role="progressbar" aria-valuemin="0" aria-valuemax="100"><i></i></span>`,
    buttons: [{ label: qnT('取消', 'Cancel'), value: 'stop' }],
    cancelValue: 'stop',
    takeoverValue: 'other',
  })
  const close = dialogCloser()
  void closed.then(value => {
    // Only the cancel button or a cancelled dialog gives 'stop'. A takeover gives 'other' and the
    // owner's own close gives 'done', so neither counts as the user giving up.
    stopped = value === 'stop'
  })
  return {
    seen(part) {
      const bar = document.querySelector<HTMLElement>('.pdf-bar')
      // Progress may still arrive when the dialog is gone, and then there is no bar to draw on.
      if (!bar) return
      const percent = Math.round(part * 100)
      bar.setAttribute('aria-valuenow', String(percent))
      bar.querySelector('i')!.style.width = `${percent}%`
    },
    stopped: () => stopped,
    close: () => close('done'),
  }
}
