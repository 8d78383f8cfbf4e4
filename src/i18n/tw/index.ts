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

/** All replacements in their order; what is settled becomes a mark until the end. */
const STEPS = [...WHOLE.map(([from], i) => [from, `\ue000${i}\ue001`] as const), ...S2T_PHRASES]

/** The steps by the first character of what they look for, so that a text is searched for few of them. */
const FIRST = new Map<string, number[]>()
STEPS.forEach(([from], i) => {
  const steps = FIRST.get(from.charAt(0))
  if (steps) steps.push(i)
  else FIRST.set(from.charAt(0), [i])
})

/** The text in traditional script. Converting converted text changes nothing. */
export function toTraditional(text: string): string {
  let result = text
  for (const i of stepsFor(text)) {
    const [from, to] = STEPS[i]!
    if (result.includes(from)) result = result.split(from).join(to)
  }
  result = result.replace(/[\u4e00-\u9fff]/g, char => S2T_MAP.get(char) ?? char)
  return result.replace(/\ue000(\d+)\ue001/g, (mark, i: string) => WHOLE[Number(i)]?.[1] ?? mark)
}

function stepsFor(text: string): number[] {
  const steps: number[] = []
  for (let i = 0; i < text.length; i++) steps.push(...(FIRST.get(text.charAt(i)) ?? []))
  return steps.sort((a, b) => a - b)
}
