/** Conversations with the assistant that are kept in the cloud, and the report of a bad answer. */
import { ask } from '../request.ts'
import type { AiReport, AiThreadContent, AiThreadList } from '../wire.ts'

export function aiThreads(page = 1, perPage = 20): Promise<AiThreadList> {
  return ask('GET /ai/threads', { page, perPage: Math.min(perPage, 50) })
}

/** The last messages of a conversation. */
export function aiThread(id: string, count = 40): Promise<AiThreadContent> {
  return ask('GET /ai/threads/:id', { id, limit: Math.min(count, 100) })
}

export function aiThreadDel(id: string): Promise<void> {
  return ask('DELETE /ai/threads/:id', { id })
}

export function aiThreadsClear(): Promise<{ deleted?: number }> {
  return ask('POST /ai/threads/clear', { confirm: 'ALL' }, { once: true })
}

export function aiReport(report: AiReport): Promise<unknown> {
  return ask('POST /ai/report', report, { once: true })
}
