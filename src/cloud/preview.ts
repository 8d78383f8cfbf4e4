import { asRecord } from '../base/storage.ts'
import { ask } from './request.ts'

/** Whether a pass lets its bearer see what is not published yet, and until when, in ms. */
export async function previewCheck(pass: string): Promise<{ ok: boolean; exp: number }> {
  const { ok, exp } = asRecord(await ask('GET /preview/check', { pv: pass }, { asGuest: true }))
  return { ok: ok === true, exp: Number(exp) || 0 }
}
