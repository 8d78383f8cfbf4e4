/**
 * The texts of this house stand in the `.txt` files here: an entry a line, its fields parted by " | ". What the fields
 * are is said where they are read:
 *
 *     day_lines.txt  quotations.txt  blessings.txt    sign_texts.ts
 *     birthdays.txt                                   birthday_texts.ts
 *     captions.txt                                    captions.ts
 *     invitations.txt                                 invite_lines.ts
 *
 * Their English stands in `english/` (`english.ts`). `texts.test.ts` checks their number and length. A text never holds " | ".
 */
export function rows(text: string): string[][] {
  return text
    .trimEnd()
    .split('\n')
    .map(line => line.split(' | '))
}
