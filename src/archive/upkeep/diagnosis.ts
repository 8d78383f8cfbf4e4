/** The last run of the upkeep in one line, for the diagnostics. */
import { asRecord } from '../../base/storage.ts'
import { two } from '../../base/text.ts'
import { QW_FIX_RULE, QW_FIX_RULE_S } from './plan.ts'
import { qwChartFixState } from './run.ts'

/**
 * Builds one line, in English or Chinese, from the saved state of the last upkeep run, or says
 * that none has happened yet. Counts, time, failures and the southern rule's part are joined
 * without a separator, so each optional piece brings its own and vanishes as an empty string.
 */
export function qwChartFixDiag(english: boolean): string {
  const state = qwChartFixState()
  const title = english ? `Chart rule fix ${QW_FIX_RULE}: ` : `排盘规则更正 ${QW_FIX_RULE}：`
  if (!state) return title + (english ? 'not run yet' : '尚未运行')
  // A missing or non-numeric count reads as 0.
  const count = (from: Record<string, unknown>, key: string) => Number(from[key]) || 0
  /** `[key, 中文, English]`; with a question mark only what is not 0. */
  const counts = (from: Record<string, unknown>, parts: readonly (readonly [string, string, string])[]) =>
    parts
      .filter(([key]) => !key.endsWith('?') || count(from, key.slice(0, -1)))
      .map(([key, zh, en]) => `${english ? en : zh} ${count(from, key.replace('?', ''))}`)
      .join(' · ')
  const at = new Date(String(state.last))
  // Local time of the device; `getMonth` starts at 0, so March gives 2 and is shown as 3.
  const time = `${at.getMonth() + 1}-${two(at.getDate())} ${two(at.getHours())}:${two(at.getMinutes())}`
  // Three failures at most keep the line short; the `fail` count still gives the full number.
  const ids = Array.isArray(state.failIds) ? state.failIds.slice(0, 3).map(asRecord) : []
  const failed = ids.map(({ id, why }) => `${id}(${why})`).join(' ')
  const south = asRecord(state.south)
  return [
    title,
    counts(state, [
      ['scanned', '扫描', 'scanned'],
      ['changed', '需更正', 'to fix'],
      ['ok', '成功', 'fixed'],
      ['fail', '失败', 'failed'],
      ['deferred?', '顺延', 'deferred'],
      ['refreshed?', '刷新缓存', 'cache refreshed'],
      ['totalOk', '累计更正', 'fixed in total'],
    ]),
    english ? ` (${time})` : `（${time}）`,
    failed && (english ? ` · failed: ${failed}` : ` · 失败：${failed}`),
    state.south
      ? (english ? ` · southern rule ${QW_FIX_RULE_S}: ` : ` · 南半球规则 ${QW_FIX_RULE_S}：`) +
        counts(south, [
          ['changed', '需更正', 'to fix'],
          ['ok', '成功', 'fixed'],
          ['review', '待核', 'to review'],
          ['totalOk', '累计', 'fixed in total'],
        ])
      : '',
  ].join('')
}
