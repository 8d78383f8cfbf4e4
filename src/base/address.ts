/** The parameters of the page's address that are followed once. */

/** The address without them, all else as it stands. */
export function without(...names: readonly string[]): string {
  const { pathname, search, hash } = window.location
  const rest = search
    .slice(1)
    .split('&')
    .filter(piece => piece && !names.includes(piece.split('=')[0]!))
  return pathname + (rest.length ? `?${rest.join('&')}` : '') + hash
}

/** Takes them out, so that a reload does not follow them again. */
export function dropParams(...names: readonly string[]): void {
  history.replaceState(history.state, '', without(...names))
}
