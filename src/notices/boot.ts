/** What opens by itself after the start: the notice that the address names, else at most one a day. */
import { accountScreen } from '../account/ports.ts'
import { local } from '../base/storage.ts'
import { ymd } from '../calendar/date_text.ts'
import { localDay } from '../calendar/dates.ts'
import { QC } from '../cloud/qc.ts'
import type { Notice } from '../cloud/wire.ts'
import { activeScreen } from '../shell/screens.ts'
import { deep, dropNotice, QW_NTC_ID } from './address.ts'
import { qwOvIdle } from './idle.ts'
import { qwNtcFetch, qwNtcItems } from './inbox_data.ts'
import { qwNtcPaint } from './marks.ts'
import { qwNtcOn } from './on.ts'
import { app } from './ports.ts'

const DAY = 'qw_ntc_pop_day'

const today = () => ymd(localDay())

interface Screens {
  openInbox(): unknown
  openNotice(id: string, popup: boolean): unknown
}

let running = false
let asked = false

/** `resumed`: somebody has just signed in, or came back from that. */
export async function qwNoticeBoot(screens: Screens, resumed = false): Promise<void> {
  if (QW_NTC_ID && !QC.loggedIn()) {
    askToSignIn()
    return
  }
  qwNtcPaint()
  if (!qwNtcOn() || running) return
  running = true
  try {
    await qwNtcFetch().catch(() => {})
    if (QW_NTC_ID) await openNamed(screens)
    else if (!deep || resumed) await openOne(screens)
  } finally {
    running = false
  }
}

/** The link is kept for after the sign-in; who leaves without one has thought better of it. */
function askToSignIn(): void {
  if (asked || QC.siteCfg()?.notify?.on !== true) {
    dropNotice()
    return
  }
  asked = true
  if (activeScreen() !== 'screen-account') accountScreen.openAccount()
}

async function openNamed({ openInbox, openNotice }: Screens): Promise<void> {
  const id = QW_NTC_ID
  dropNotice()
  local.write(DAY, today())
  await qwOvIdle()
  if (qwNtcItems().some(notice => notice.id === id)) openNotice(id, false)
  else openInbox()
}

const fits = ({ popup, read, popped, link }: Notice) =>
  popup && !read && !popped && !(link && app.linkOff(link)) && (link !== 'qw:jq' || app.termAlarm())

async function openOne({ openNotice }: Screens): Promise<void> {
  const notice = qwNtcItems().find(fits)
  const done = () => local.read(DAY) === today()
  if (!notice || done()) return
  await qwOvIdle()
  // it may have been read meanwhile, here or in another tab
  const still = qwNtcItems().find(({ id }) => id === notice.id)
  if (!qwNtcOn() || app.updating() || done() || !still || !fits(still)) return
  local.write(DAY, today())
  openNotice(notice.id, true)
}
