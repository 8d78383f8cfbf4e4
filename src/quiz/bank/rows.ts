/** Questions as the text files of this folder hold them, a question a line: `question | wood | fire | earth | metal | water`. */

export interface Question {
  q: string
  /** The answers in the order of the elements (`ORDER`). */
  o: string[]
}

export function questions(text: string): Question[] {
  return text
    .trim()
    .split('\n')
    .map(line => {
      const [q = '', ...o] = line.split(' | ')
      return { q, o }
    })
}
