/**
 * The parameters of the page's address that are followed once. They stay in it until then: the page may be loaded anew first,
 * as for another language.
 */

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
  const drop = () => {
    const given = new URLSearchParams(window.location.search)
    if (names.some(name => given.has(name))) history.replaceState(history.state, '', without(...names))
  }
  drop()
  // other entries of the browser's history still name them
  window.addEventListener('popstate', drop)
}
