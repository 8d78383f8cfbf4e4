/** Starts the cloud client, once the rest of the app has plugged itself in. */
import { runSteps } from '../base/guard.ts'
import { local } from '../base/storage.ts'
import { startConfig } from './config_refresh.ts'
import { qwFeaturesI18n, qwFeaturesReady } from './features.ts'
import { adoptAtStart, nsAdopt } from './namespace.ts'
import { findNick } from './nickname.ts'
import { loadSmsStatus } from './phone.ts'
import { received } from './ports.ts'
import { watchSession } from './session_changes.ts'

export function startCloud(): void {
  received.provide({ features: qwFeaturesReady })
  runSteps([
    ['English of the features', qwFeaturesI18n],
    ['texts of an earlier version', () => local.remove('qw_bj_content')],
    ['configuration', startConfig],
    ['codes by SMS', loadSmsStatus],
    ['data of the guest', adoptAtStart],
    ['nickname', findNick],
    // what this tab has written for the guest since another one signed in
    ['other tabs', () => watchSession(nsAdopt)],
  ])
}
