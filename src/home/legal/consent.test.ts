// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { appDialogCancel } from '../../shell/dialog.ts'
import shell from '../../shell/shell.html?raw'
import { qwPrivacyGate, whenAccepted } from './consent.ts'
import { afterConsent, splash } from './ports.ts'

/**
 * The log that all tests share: `note` makes a callback that adds its word, so the order of the
 * calls can be compared.
 */
const happened: string[] = []
const note = (what: string) => () => void happened.push(what)

beforeEach(() => {
  happened.length = 0
  localStorage.clear()
  // The pattern's dot does not match a line break, so the iframe is cut out only while it stands
  // on one line of the shell.
  document.body.innerHTML = shell.replace(/<iframe.*<\/iframe>/, '')
  afterConsent.provide({ qwCmbAckKick: note('sync'), qwDeferredRef: note('referral') })
  splash.provide({
    // Not seen yet, so that the first start shows the splash.
    qwSplashSeen: () => false,
    qwSplashShow: note('splash'),
    qwSplashIdle: async () => note('closed')(),
  })
})

test.each<[string, string | null, string[]]>([
  [
    'at the first start the sign-in is offered before the app goes on',
    null,
    ['sync', 'referral', 'splash', 'closed', 'next'],
  ],
  ['after a change of the policy it is not', '2026-01', ['sync', 'referral', 'next']],
  ['who has accepted is not asked', '2026-11b', ['next']],
])('%s', async (_, accepted, order) => {
  if (accepted) localStorage.setItem('qw_privacy_ack', accepted)
  const done = qwPrivacyGate(note('next'))
  // Called before the wait, because the gate does not finish while its dialog is open.
  appDialogCancel()
  await done
  expect(happened).toEqual(order)
})

test('a splash that fails, and a storage that refuses, hold nothing up', async () => {
  splash.provide({
    qwSplashShow: () => {
      throw new Error('no splash')
    },
  })
  const write = Storage.prototype.setItem
  Storage.prototype.setItem = () => {
    throw new Error('full')
  }
  const done = qwPrivacyGate(note('next'))
  appDialogCancel()
  await done
  // Put back before the expectation, so that a failed one does not leave later tests with a
  // storage that throws.
  Storage.prototype.setItem = write
  expect(happened.slice(-1)).toEqual(['next'])
})

test('what must wait for the consent begins with it, once', async () => {
  whenAccepted(note('begins'))
  const done = qwPrivacyGate()
  expect(happened).toEqual([])
  appDialogCancel()
  await done
  // Filtered, since the gate's other steps write to the same log.
  expect(happened.filter(what => what === 'begins')).toHaveLength(1)
  // Once accepted, the callback runs within the call itself, with nothing to await.
  whenAccepted(note('at once'))
  expect(happened.slice(-1)).toEqual(['at once'])
})
