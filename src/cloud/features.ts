/**
 * One question about one feature that the service can switch: is it off for this user, is it live, is it shown. The three
 * differ, and each caller has its own. A feature that the service does not name is not restricted.
 */
import { guard } from '../base/guard.ts'
import { ENMAP } from '../i18n/text.ts'
import { QC } from './client.ts'
import { feat, features } from './config.ts'
import { qwInBucket } from './identity.ts'
import { gates, received } from './ports.ts'
import type { FeatureEntry } from './service_config.ts'

type Entry = FeatureEntry | null

/** The module of home that a feature belongs to. */
const QW_FEAT_MOD = new Map([
  ['seal_album', 'daily'],
  ['leap_max', 'daily'],
  ['jieqi_push', 'huangli'],
])

export const qwFeat = feat

/** Whether the user joined early enough to keep a feature that is switched off. */
export function qwFeatExempt(entry: Entry): boolean {
  const before = String(entry?.exemptBefore ?? '').slice(0, 10)
  const joined = QC.user()?.joinedAt.slice(0, 10) ?? ''
  return joined !== '' && joined < before
}

/** Switched off, also when it is only announced or given to some. */
export function qwFeatOff(id: string): boolean {
  const entry = qwFeat(id)
  return entry?.on === false && !qwFeatExempt(entry)
}

function qwFeatIsAi(entry: Entry): boolean {
  return entry?.id.startsWith('ai_') ?? false
}

/** There for this user; whoever is exempt may have it all the same (`qwFeatExempt`). */
export function qwFeatLive(entry: Entry): boolean {
  return !entry || (entry.on !== false && !entry.soon && inRollout(entry))
}

/** Named by the service, and not hidden from this user. */
export function qwFeatVisible(entry: Entry): boolean {
  if (!entry || entry.on === false) return false
  if (qwFeatIsAi(entry) && !gates.qwAiPublic()) return false
  const module = QW_FEAT_MOD.get(entry.id)
  return !(module && gates.qwModOff(module)) && inRollout(entry)
}

function inRollout({ id, pct }: FeatureEntry): boolean {
  return qwInBucket(`feat:${id}`, pct)
}

/** Lets an English page know the English texts that came with the list. */
export function qwFeaturesI18n(): void {
  for (const { label, labelEn, sub, subEn } of features()?.items ?? []) {
    if (label && labelEn) ENMAP.set(String(label).trim(), String(labelEn))
    if (sub && subEn) ENMAP.set(String(sub).trim(), String(subEn))
  }
}

/** A new list has arrived. */
export function qwFeaturesReady(): void {
  guard('English of the features', qwFeaturesI18n)
  guard('account', received.account)
  guard('switched features', received.switched)
}
