/** Deleting a chart, the list of recently deleted ones, and restoring them. */
import { _shared, asApiError } from '../cloud/request.ts'
import './dialogs.css'
import { actions } from '../base/actions.ts'
import { html, type Markup } from '../base/html.ts'
import { writeError } from '../base/storage.ts'
import { qwNsKey } from '../cloud/keys.ts'
import { qnEn, qnT } from '../i18n/lang.ts'
import { qnRaw } from '../i18n/raw.ts'
import { sureToDelete } from '../shell/deleting.ts'
import { appDialog, appDialogCancel } from '../shell/dialog.ts'
import { icon } from '../shell/icons.ts'
import { qwOverlayOpen } from '../shell/overlays.ts'
import { asMeant } from '../shell/part.ts'
import { appToast } from '../shell/toast.ts'
import { putBack, removeRecords } from './change.ts'
import { cmbGet } from './combos.ts'
import { ppStoreFull } from './list_store.ts'
import { ppNoName } from './names.ts'
import { type CloudChartRow, cloud, views, writes } from './ports.ts'
import { type ChartRecord, isLater, outsideRecord } from './record.ts'
import { redrawRecords } from './redraw.ts'
import { ppGetRecords } from './store.ts'
import { ppFmtTime, recSummary } from './summary.ts'
import { qcGone, qcPushNow, qcWarnAuth } from './sync_queue.ts'
import { forget, PP_TRASH_MAX, ppGetTrash, pushedOut } from './trash.ts'
import { freeNameFor, ppEnsureUniqueNames } from './unique_names.ts'

actions('tap', {
  ppDelRecord: el => ppDelRecord(el.dataset.id ?? ''),
  ppOpenTrash,
  ppRestore: el => ppRestore(el.dataset.id ?? ''),
})

/** Moves a chart to the trash once the user has agreed. */
export async function ppDelRecord(id: string): Promise<void> {
  const record = find(ppGetRecords(), id)
  if (!record) return
  const name = boldName(record)
  const sure = await sureToDelete({
    title: '删除记录',
    message: html`${
      qnEn()
        ? html`Delete “${name}”?<br>You can get it back under <b>Recently deleted</b> at the end of this page.`
        : html`确定删除「${name}」？<br>删除后可在本页底部「<b>最近删除</b>」中找回。`
    }${pushedOutNote(new Set([id]))}`,
  })
  if (!sure) return
  const done = await deleteRecords(new Set([id]))
  if (done) appToast(done === 'trash' ? '已删除，可在「最近删除」找回' : '已彻底删除')
}

/** What the trash cannot keep any longer when these charts come into it; nothing while it has room for all. */
export function pushedOutNote(ids: ReadonlySet<string>): Markup {
  const n = pushedOut(ids)
  if (!n) return html``
  return html`<br><small class="soft">${qnT(
    `「最近删除」只留最近 ${PP_TRASH_MAX} 条：更早删除的 ${n} 条将不再保留。`,
    `Recently deleted keeps the last ${PP_TRASH_MAX}: ${n === 1 ? 'the oldest one' : `the ${n} oldest`} will be gone for good.`,
  )}</small>`
}

/**
 * Moves charts to the trash. When a full storage has no room for them there, the user may delete them for good: otherwise
 * nothing could ever be deleted or saved again. Null when they stay; then the user knows why.
 */
export async function deleteRecords(ids: ReadonlySet<string>): Promise<'trash' | 'gone' | null> {
  let outcome = removeRecords(ids)
  const full = outcome === 'refused' && ppStoreFull(writeError())
  if (full) {
    const n = ids.size
    const sure = await sureToDelete(
      {
        title: '回收站放不下了',
        message: qnT(
          `本机存储已满，「最近删除」没有位置了。可以彻底删除这 ${n} 条记录，腾出空间，但删除后不能找回。`,
          `Local storage is full, and Recently deleted has no room left. You can delete ${n === 1 ? 'this record' : `these ${n} records`} for good to make room, but cannot get ${n === 1 ? 'it' : 'them'} back.`,
        ),
      },
      '彻底删除',
    )
    if (!sure) return null
    outcome = removeRecords(ids, true)
    if (outcome === 'stored') void cloud.forget().catch(() => {})
  }
  redrawRecords()
  if (outcome === 'refused') appToast('记录没有删除成功，请再试一次')
  return outcome === 'refused' ? null : full ? 'gone' : 'trash'
}

interface Entry {
  record: ChartRecord
  /** Time of deletion in ms; 0 when it is not known. */
  at: number
  inCloud: boolean
}

/** Shows what was deleted here and, with sync on, on other devices. */
export async function ppOpenTrash(): Promise<void> {
  const user = qwNsKey('')
  const isMeant = asMeant()
  const entries = ppGetTrash().map((record): Entry => ({ record, at: record.deletedAt ?? 0, inCloud: false }))
  const complete = !cloud.syncOn() || (await addCloudEntries(entries))
  // who has opened something else meanwhile may be writing there
  if (user !== qwNsKey('') || !isMeant() || qwOverlayOpen()) return
  entries.sort((a, b) => b.at - a.at)
  const empty = await appDialog({
    type: 'neutral',
    icon: 'trash',
    title: '最近删除',
    message: entries.length ? listHtml(entries, complete) : emptyHtml(complete),
    buttons: [
      ...(entries.length ? [{ label: qnT('清空', 'Empty'), value: true }] : []),
      { label: '关闭', value: false },
    ],
  })
  if (empty) await emptyTrash(entries.map(({ record }) => record.id))
}

/** Deletes for good what the sheet has shown: here, in the cloud, and from there on every device. */
async function emptyTrash(ids: readonly string[]): Promise<void> {
  const user = qwNsKey('')
  const inCloud = cloud.syncOn() || ids.some(cloud.keeps)
  const sure = await sureToDelete(
    {
      title: '清空回收站',
      message: html`${emptyQuestion(ids.length, inCloud)}${isInCombos(ids) && html`<br><small class="soft">${qnT('已保存的合盘和对比里，他们的资料还在，要删请到那里删。', 'Saved matches and boards keep their own copy of these people. Delete those there.')}</small>`}`,
    },
    qnT('清空', 'Empty'),
  )
  if (!sure || user !== qwNsKey('')) return
  if (!forget(ids)) return appToast('回收站没有清空，请再试一次')
  redrawRecords()
  if (inCloud) appToast('正在删除云端的备份…', 60_000)
  const done = await cloud.forget().then(
    () => true,
    () => !inCloud,
  )
  if (user === qwNsKey('')) appToast(done ? '回收站已清空' : '本机已清空。云端的备份还没有删掉，联网后会自动删除', 4200)
}

function emptyQuestion(n: number, inCloud: boolean): string {
  const these = n === 1 ? 'The record' : `All ${n} records`
  if (!inCloud)
    return qnT(
      `本机「最近删除」里的 ${n} 条记录会彻底删除，不能找回。`,
      `${these} under Recently deleted on this device will be deleted for good.`,
    )
  return qnT(
    `「最近删除」里的 ${n} 条记录会彻底删除，不能找回。云端的备份、笔记和深度解读也一起删除，其他设备同步后也会删掉。`,
    `${these} under Recently deleted will be deleted for good, with the copies, notes and Deep Readings in the cloud. Your other devices let go of them with their next sync.`,
  )
}

/** Whether saved comparisons or matches hold any of these people; they stay as they were saved. */
function isInCombos(ids: readonly string[]): boolean {
  const gone = new Set<unknown>(ids)
  return (['db', 'hp'] as const).some(kind =>
    cmbGet(kind).some(({ people }) => people.some(({ rid }) => gone.has(rid))),
  )
}

/** False when the cloud could not be asked. */
async function addCloudEntries(entries: Entry[]): Promise<boolean> {
  try {
    const byId = new Map(entries.map(entry => [entry.record.id, entry]))
    const rows = await cloud.listDeleted()
    const going = new Set(qcGone())
    for (const { cid, data, cupd = 0 } of rows) {
      const here = byId.get(cid)
      const record = here || going.has(cid) ? null : outsideRecord(data, cid)
      // deleted for good on another device: the next sync takes it from the trash here
      if (here && data === null) entries.splice(entries.indexOf(here), 1)
      else if (here) Object.assign(here, { inCloud: true, at: Math.max(here.at, cupd) })
      else if (record) entries.push({ record, at: cupd, inCloud: true })
    }
    return true
  } catch {
    return false
  }
}

function listHtml(entries: readonly Entry[], complete: boolean): Markup {
  const kept =
    cloud.syncOn() && complete
      ? qnT(
          '删除的记录会一直留在这里（本机 + 云端），随时可恢复。',
          'Deleted records stay here (this device and the cloud) and can be restored at any time.',
        )
      : qnT(
          `这台设备留着最近删除的 ${PP_TRASH_MAX} 条，随时可恢复。`,
          `This device keeps the last ${PP_TRASH_MAX} deleted records. They can be restored at any time.`,
        )
  return html`<p class="note">${kept}${!complete && qnT('云端部分暂时拉不到。', ' Those in the cloud cannot be reached right now.')}</p>
<ul class="trash-list">${entries.map(rowHtml)}</ul>`
}

function rowHtml({ record, at, inCloud }: Entry): Markup {
  const { date, sz } = recSummary(record)
  const time = ppFmtTime(at)
  return html`<li><div>
<p>${boldName(record)}${views.qnHasNotes(record) && html`<span class="tag">${qnT('含笔记', 'Has notes')}</span>`}</p>
<p class="note qw-raw num">${[date, sz].filter(Boolean).join(' · ')}</p>
<p class="note num">${qnT(`删于 ${time}`, `Deleted ${time}`)}${inCloud && html` · ${icon('cloud')}${qnT(' 云端有存', ' In the cloud')}`}</p>
</div><button class="btn low" data-tap="ppRestore" data-id="${record.id}">恢复</button></li>`
}

function emptyHtml(complete: boolean): Markup {
  return html`<span>回收站是空的。</span>${!complete && html`<br><span>云端回收站暂时拉不到，请稍后再试。</span>`}`
}

/**
 * Puts a deleted chart back at the head of the list. It leaves the trash only once it is stored; whoever asks again while the
 * cloud takes its time has asked for the same.
 */
export const ppRestore = (id: string): Promise<void> => _shared(`restore ${qwNsKey(id)}`, () => bringBack(id))

async function bringBack(id: string): Promise<void> {
  appDialogCancel()
  if (find(ppGetRecords(), id)) return appToast('这条记录已在列表中')
  const user = qwNsKey('')
  const row = cloud.syncOn() ? await restoreInCloud(id) : null
  if (row === 'refused' || user !== qwNsKey('')) return
  if (row?.data === null) {
    forget([id])
    return appToast('这条记录已在另一台设备上彻底删除，不能找回')
  }

  const sent = row ? outsideRecord(row.data, id) : null
  let back: { record: ChartRecord; cloudWins: boolean; renamed: boolean } | undefined
  let found = true
  // read only now: a sync may have gone on while the cloud was asked
  writes.ctx({ act: 'restore', src: '', sub: 'trash' })
  const outcome = putBack(records => {
    const here = find(ppGetTrash(), id)
    // another device may have changed the chart before it was deleted there
    const copy = here && sent && isLater(sent, here) ? sent : (here ?? sent)
    found = copy !== undefined && copy !== null
    if (!copy || find(records, id)) return []
    const { record, cloudWins } = restored(copy, row, sent)
    const { name, renamed } = cloudWins ? { name: record.name, renamed: false } : freeNameFor(record.name, records)
    record.name = name
    back = { record, cloudWins, renamed }
    return [record]
  })
  if (outcome !== 'stored') writes.ctx()
  if (!found) return appToast('未找到这条记录')
  if (!back) return appToast('这条记录已在列表中')
  if (outcome !== 'stored') return appToast('记录没有恢复成功，请再试一次')

  redrawRecords()
  const { record, cloudWins, renamed } = back
  if (cloudWins) {
    cloud.noteSeen({ [id]: { rev: record.rev ?? 0, cupd: record.updatedAt ?? 0 } })
    appToast(
      qnT(
        '这条已在另一台设备恢复，已同步过来',
        'This record was already restored on another device and has been synced here',
      ),
    )
  } else {
    void qcPushNow(record)
    const kept = qnRaw(record.name)
    appToast(
      renamed
        ? qnT(html`已有同名记录，已恢复为「${kept}」`, html`Restored as "${kept}" (name was already used)`)
        : qnT(html`已恢复「${kept}」`, html`Restored "${kept}"`),
    )
  }
  ppEnsureUniqueNames({ last: id })
}

/** The record to store. One that is alive in the cloud was restored on another device: its version there wins. */
function restored(copy: ChartRecord, row: CloudChartRow | null, sent: ChartRecord | null) {
  const cloudWins = Boolean(row?.wasLive && sent && (row.rev ?? 0) >= (copy.rev ?? 0))
  const record: ChartRecord = cloudWins
    ? { ...sent!, updatedAt: row!.cupd ?? Date.now(), rev: row!.rev ?? 0 }
    : { ...copy, updatedAt: Date.now(), rev: (row?.rev ?? copy.rev ?? 0) + 1 }
  delete record.deletedAt
  return { record, cloudWins }
}

/** The cloud's row, or null without one; a failure only means that this device goes on alone, unless it is a refusal. */
async function restoreInCloud(id: string): Promise<CloudChartRow | null | 'refused'> {
  try {
    return await cloud.restore(id)
  } catch (error) {
    const { status, message, auth } = asApiError(error)
    if (auth) qcWarnAuth()
    if (status !== 400) return null
    appToast(message)
    return 'refused'
  }
}

function find(records: readonly ChartRecord[], id: string): ChartRecord | undefined {
  return records.find(record => record.id === id)
}

function boldName({ name }: ChartRecord): Markup {
  return html`<b class="qw-raw">${name || ppNoName()}</b>`
}
