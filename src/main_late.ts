/** Plugs in everything that home does not need at once, then runs the start-up list. */
import './start/late_markup.ts'
import { renderHomeAcct } from './account/chips.ts'
import { accountParts, bindSheet, consent, timeBasis, userChanged } from './account/ports.ts'
import { qwSmsOn, qwSplashIdle, qwSplashSeen, qwSplashShow, qwSplashSt } from './account/splash/splash.ts'
import { openToRegister, startAccount } from './account/start.ts'
import { qwAiPublic } from './ai/availability.ts'
import { startAssistant } from './ai/start.ts'
import { almanacTerms, hlHolApply, startAlmanac } from './almanac/start.ts'
import { closeAlarm, qwJqAlarmOn } from './almanac/terms/alarm.ts'
import { resetCaseSeqHint } from './archive/case_names.ts'
import { startChangeLog } from './archive/log/log.ts'
import { views } from './archive/ports.ts'
import { startArchive } from './archive/start.ts'
import './archive/trash_sheet.ts'
import { startUpkeep } from './archive/upkeep/start.ts'
import { guard } from './base/guard.ts'
import { boardSwitched, forgetBoard, startBoard } from './board/start.ts'
import { startCast } from './chart/cast/start.ts'
import { startForm } from './chart/form/form.ts'
import { qwRelRender } from './chart/form/marks.ts'
import { forgetCharts } from './chart/keep/come_back.ts'
import { startKeep } from './chart/keep/start.ts'
import { startResult } from './chart/result/start.ts'
import { qwTstPaint, qwTstSync } from './chart/result/time_basis.ts'
import { ppSsCfgApply } from './chart/stars_card.ts'
import { ownersNow } from './cloud/keys.ts'
import { device, gates, received } from './cloud/ports.ts'
import { QC } from './cloud/qc.ts'
import { startCloud } from './cloud/start.ts'
import { termViews } from './engine/term_zone.ts'
import './home/updates/about.ts'
import { contentSwitched, kindOnScreen, readingStream, startContent } from './daily/content/start.ts'
import { closeTakenDown, qwTodayBless, startDaily } from './daily/start.ts'
import { startFamous } from './famous/start.ts'
import { qwPalApply, startAppearance } from './home/appearance/appearance.ts'
import { startAssistantWays } from './home/assistant.ts'
import { qwFabSync, startFab } from './home/fab/fab.ts'
import { renderHome } from './home/home.ts'
import { acceptPolicy, privacyAccepted } from './home/legal/consent.ts'
import { afterConsent, splash } from './home/legal/ports.ts'
import { contact } from './home/legal/settings.ts'
import { openMe, openMeTab, qwMeCountSync, renderMe } from './home/me/me.ts'
import { qwGateOK } from './home/modules/gate.ts'
import { qwLinkMod } from './home/modules/layout_rules.ts'
import { qwLinkOff, qwModOff } from './home/modules/modules.ts'
import { qwModApplyOff, takenDown } from './home/modules/take_downs.ts'
import { links, qwDeferredRef } from './home/phone/arrival.ts'
import { startPhone } from './home/phone/start.ts'
import { qwShortcutSync } from './home/phone/widgets.ts'
import { access, parts } from './home/ports.ts'
import { content, feature, page } from './home/telemetry.ts'
import { keepHolidays, startHolidays } from './home/today/coming_holidays.ts'
import { renderHomeLive } from './home/today/live_chart.ts'
import { qwOldEngineCheck } from './home/updates/old_engine.ts'
import { qwUpdWebCheck, updateDemanded } from './home/updates/updates.ts'
import { comeBack, site, siteSteps, termPlaces } from './i18n/ports.ts'
import { qwSiteApply } from './i18n/site_apply.ts'
import { startClassics } from './learn/library/start.ts'
import { startLearn } from './learn/start.ts'
import { forgetMatch, reportSwitched, startMatch } from './match/start.ts'
import { offerDrafts, startNotes } from './notes/start.ts'
import { app as noticesOf } from './notices/ports.ts'
import { startNotices } from './notices/start.ts'
import { takeCast } from './people/cast.ts'
import { startGroups } from './people/saved/join.ts'
import { startQuizHouse } from './quiz/start.ts'
import { startRecords } from './records/records.ts'
import { closeRowActs } from './records/row_actions.ts'
import { shownReport } from './reports/shown_report.ts'
import { startReports, withoutFamous } from './reports/start.ts'
import { watchCards } from './shell/card_fit.ts'
import { qwKbWatch } from './shell/keyboard.ts'
import { _plat, APP_VERSION, QW_APP } from './shell/mode.ts'
import { modules, moves, perUser, qwTrack, redraw } from './shell/ports.ts'
import { qwJqApply, qwJqHomeDrawn, qwJqSealHtml, startSeason } from './shell/season/season.ts'
import { shareService } from './shell/sharing/share_links.ts'
import { renderCrumbs } from './shell/top_bar.ts'
import { arrive } from './start/arrive.ts'
import { qwStartUp } from './start/start_up.ts'
import { qcCmbSoon } from './sync/combo_queue.ts'
import { account } from './sync/ports.ts'
import { qcSyncIfStale, startSync } from './sync/start.ts'

termPlaces.provide({ renderCrumbs })

// Home, which waits for its live chart
parts.provide({ renderHomeLive })
// `main.ts` normally draws home before this part has loaded, so the live chart is drawn once by
// hand here. The port serves the later draws.
renderHomeLive()
termViews.provide({ renderHome, renderHomeLive, qwJqApply })
parts.provide({ qwJqHomeDrawn, qwJqSealHtml })
startSeason()

// Charts
startArchive()
startForm()
startResult()
startKeep()
startCast()
startNotes()
accountParts.provide({ notesLeft: offerDrafts })
startRecords()
startReports()
startFamous()
startGroups()
startMatch()
startBoard()
// `main.ts` has already given `moves` its two checks of blocked screens. Several ports are filled
// in pieces like this, each piece once the module behind it is imported.
moves.provide({ takeChart: takeCast })
perUser.provide({ resetCaseSeqHint, qwTstSync })

// Almanac
startAlmanac()
startLearn()
startClassics()
startQuizHouse()
startHolidays()
siteSteps.provide({
  hlHolApply() {
    // This calls the imported function, not the method around it: a method written in this short
    // form does not bring its own name into scope. In the app the holidays are kept only after
    // they have been applied.
    hlHolApply()
    if (QW_APP) keepHolidays()
  },
})
takenDown.provide({
  closeParts() {
    closeAlarm()
    withoutFamous()
    closeTakenDown()
    contentSwitched()
    boardSwitched()
  },
  kindOnScreen,
  // `shownReport` is read at each call, so the answer follows the report that is open at that
  // moment. With no report open, the comparison is with undefined and gives false.
  keptReading: () => shownReport?.from === 'item',
})

// Every day
startDaily()
startContent()
// Today's blessing gets `renderHome` handed in, so that it can have home drawn again without
// importing it.
parts.provide({ qwTodayBless: () => qwTodayBless(renderHome), stream: readingStream })
// home has been drawn without them
if (QW_APP) renderHome()

watchCards()
qwKbWatch()

// The phone around the app
startPhone()
links.provide({ arrive })

// Consent, usage statistics, updates
afterConsent.provide({ qwDeferredRef: () => qwDeferredRef() })
qwTrack.provide({ page, feature, content })
siteSteps.provide({ qwUpdWebCheck })
// The time runs from this line, not from the page's load event, so the check may come before or
// after the start-up list at the end.
setTimeout(() => guard('old engine', qwOldEngineCheck), 2600)

// Me, appearance and the floating button
redraw.provide({ renderMe })
// Until here `openMe` was the stand-by from `main.ts`, which waits for this part and then calls
// `comeBack.openMe`. That is why `comeBack` needs its own `openMe` as well, the one that changes
// the tab.
modules.provide({ openMe, qwGateOK })
comeBack.provide({ openMe: openMeTab })
views.provide({ qwMeCountSync })
siteSteps.provide({ qwPalApply, qwFabSync, ppSsCfgApply })
takenDown.provide({
  changed() {
    closeRowActs()
    qwFabSync()
    // Nothing waits for the shortcuts: `changed` returns while they may still be under way.
    void qwShortcutSync(true)
  },
})
startAppearance()
startFab()

// Sync
startSync()
afterConsent.provide({ qwCmbAckKick: () => qcCmbSoon() })
redraw.provide({ qcSyncIfStale })
// The bind sheet is looked up when somebody asks for it, so its `open` need not be there yet when
// this line runs.
account.provide({ qwBindOpen: mode => bindSheet.open(mode), qwSmsOn })

// The cloud client
device.provide({ _plat, version: () => APP_VERSION })
// `access.qwAiPublic` is provided further down, and only with a cloud base. The arrow puts off the
// lookup until the gate is asked; passing the function itself would read it too early.
gates.provide({ accepted: privacyAccepted, qwModOff, qwAiPublic: () => access.qwAiPublic() })
// `setLang` is handed over without its object, so it must not rely on `this` being `QC`.
site.provide({ tellLang: QC.setLang })
received.provide({ site: qwSiteApply, tags: qwRelRender, switched: reportSwitched })
// Stands after the device, the gates and the receivers, so that whatever the client asks for or
// delivers while starting finds them in place.
startCloud()
shareService.provide(QC)

// Who is signed in
parts.provide({ renderHomeAcct })
access.provide({ openAccount: openToRegister })
userChanged.provide({ forgetMatch, forgetBoard, forgetCharts, qwModApplyOff, qwFabSync })
perUser.provide({
  forgetOpen() {
    // `forgetCharts` is told whose charts to forget, the first of the present owners. The
    // exclamation mark only quiets the type checker: an empty list would pass undefined on.
    forgetCharts(ownersNow()[0]!)
    forgetMatch()
    forgetBoard()
  },
})
// Without a cloud base there is no change log, account, notices or assistant, and the ports filled
// in this block keep whatever they had before.
if (QC.base) {
  startChangeLog()
  consent.provide({ accept: acceptPolicy, accepted: privacyAccepted })
  timeBasis.provide({ paint: qwTstPaint })
  // `qwSplashSeen` is a value that changes, so it is wrapped in a function that reads it anew each
  // time. The other two are functions already and go over as they are. The same holds for
  // `qwSplashSt` below.
  splash.provide({ qwSplashSeen: () => qwSplashSeen, qwSplashShow, qwSplashIdle })
  comeBack.provide({ splashOn: () => qwSplashSt === 'on' })
  // Comes after consent, time basis and splash have been provided, since the account code reaches
  // these through its ports.
  startAccount()
  noticesOf.provide({
    linkOff: qwLinkOff,
    linkMod: qwLinkMod,
    aiPublic: () => access.qwAiPublic(),
    updating: updateDemanded,
    termAlarm: qwJqAlarmOn,
    showTerms: almanacTerms,
    contact,
  })
  startNotices()
  // From here on the arrows given to `gates` and `noticesOf` reach the real answer. It has to
  // precede the start of the assistant.
  access.provide({ qwAiPublic })
  startAssistant()
  startAssistantWays()
}

function loaded(): void {
  qwStartUp()
  startUpkeep()
}
// This part is imported while the page runs, so the load event may be over already, and a listener
// added then would never be called. The state turns to complete just before that event, so one of
// the two branches catches it in either case.
if (document.readyState === 'complete') loaded()
else window.addEventListener('load', loaded)
