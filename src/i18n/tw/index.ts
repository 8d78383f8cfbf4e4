/** Simplified to traditional script, loaded on traditional pages only. */
import { S2T_PAIRS } from './characters.data.ts'
import { S2T_FIXED, S2T_PHRASES, S2T_PROTECT } from './phrases.ts'

/** One traditional character for each simplified one; no traditional one is simplified elsewhere. */
export const S2T_MAP: ReadonlyMap<string, string> = new Map(
  (`${S2T_PAIRS}兑兌`.match(/../g) ?? []).map((pair): [string, string] => [pair.charAt(0), pair.charAt(1)]),
)

/** What is settled before anything else is converted; a traditional form stands for itself. */
const WHOLE = [
  ...S2T_PROTECT.map(phrase => [phrase, phrase] as const),
  ...S2T_FIXED.flatMap(([from, to]) => [[from, to] as const, [to, to] as const]),
]

/** The text in traditional script. Converting converted text changes nothing. */
export function toTraditional(text: string): string {
  let result = text
  WHOLE.forEach(([phrase], i) => {
    if (result.includes(phrase)) result = result.split(phrase).join(`\ue000${i}\ue001`)
  })
  for (const [simplified, traditional] of S2T_PHRASES) {
    if (result.includes(simplified)) result = result.split(simplified).join(traditional)
  }
  result = result.replace(/[\u4e00-\u9fff]/g, char => S2T_MAP.get(char) ?? char)
  return result.replace(/\ue000(\d+)\ue001/g, (mark, i: string) => WHOLE[Number(i)]?.[1] ?? mark)
}
