/** A button that somebody has tapped shows that its work is under way, until that settles. */
export async function underWay<T>(button: Element | null | undefined, work: T | Promise<T>): Promise<T> {
  button?.setAttribute('aria-busy', 'true')
  try {
    return await work
  } finally {
    button?.removeAttribute('aria-busy')
  }
}
