/** Takes from a page what web views of 2019 lack: newer functions of scripts, and what style sheets say in newer words. */
import type { Page } from 'playwright-core'

/** Runs in the page before its own scripts. */
export function withoutNewFunctions(): void {
  const lacking: [object, string[]][] = [
    [Array.prototype, ['at', 'findLast', 'findLastIndex', 'toSorted', 'toReversed', 'toSpliced', 'with']],
    [String.prototype, ['at', 'replaceAll', 'matchAll', 'isWellFormed', 'toWellFormed']],
    [Object, ['hasOwn', 'groupBy']],
    [Promise, ['allSettled', 'any', 'withResolvers', 'try']],
    [Element.prototype, ['replaceChildren', 'checkVisibility', 'getHTML', 'setHTMLUnsafe']],
    [Document.prototype, ['replaceChildren', 'startViewTransition']],
    [DocumentFragment.prototype, ['replaceChildren']],
    [HTMLElement.prototype, ['showPopover', 'hidePopover', 'togglePopover']],
    [Blob.prototype, ['text', 'arrayBuffer', 'stream']],
    [AbortSignal, ['timeout', 'any', 'abort']],
    [Crypto.prototype, ['randomUUID']],
    [URL, ['canParse', 'parse']],
    [Intl, ['ListFormat', 'DisplayNames', 'Segmenter', 'supportedValuesOf', 'DurationFormat']],
    [window, ['structuredClone', 'reportError', 'scheduler', 'WeakRef', 'FinalizationRegistry', 'CompressionStream']],
    [window, ['DecompressionStream', 'ClipboardItem', 'requestIdleCallback', 'cookieStore', 'navigation']],
  ]
  for (const [owner, names] of lacking) for (const name of names) delete (owner as Record<string, unknown>)[name]
  const known = (pattern: unknown) => {
    if (/\(\?<[=!]/.test(String(pattern)))
      throw new SyntaxError('Invalid regular expression: invalid group specifier name')
  }
  window.RegExp = new Proxy(RegExp, {
    apply(make, self, args) {
      known(args[0])
      return Reflect.apply(make, self, args)
    },
    construct(make, args, as) {
      known(args[0])
      return Reflect.construct(make, args, as)
    },
  })
}

/** The scripts of the built page, also those that no test opens, that hold a look-behind: they would not run at all. */
export async function lookBehinds(address: string): Promise<string[]> {
  const seen = new Set<string>()
  const found: string[] = []
  const read = async (name: string): Promise<void> => {
    if (seen.has(name)) return
    seen.add(name)
    const text = await (await fetch(new URL(name, address))).text()
    if (/\(\?<[=!]/.test(text)) found.push(name)
    const others = text.match(/[\w-]+\.js(?=["'`])/g) ?? []
    await Promise.all(others.map(other => read(`assets/${other}`)))
  }
  await read('index.html')
  if (seen.size < 20) throw new Error(`only ${seen.size} scripts found`)
  return found
}

/** Takes out of the page's style sheets what such an engine passes over. Call it again when others have come. */
export function withoutNewStyles(page: Page): Promise<void> {
  return page.evaluate(() => {
    const selector = /:has\(|:is\(|:where\(|:focus-visible|:not\([^)]*,/
    const value = /\b(?:min|max|clamp|color-mix)\(|\d(?:dvh|svh|lvh|dvw|cqw|lh)\b/
    const names = ['aspect-ratio', 'accent-color', 'content-visibility', 'translate', 'rotate', 'scale']
    const age = (sheet: CSSStyleSheet | CSSGroupingRule): void => {
      for (let i = sheet.cssRules.length - 1; i >= 0; i--) {
        const rule = sheet.cssRules[i]!
        if (rule instanceof CSSStyleRule) {
          if (selector.test(rule.selectorText)) sheet.deleteRule(i)
          else
            for (const name of Array.from(rule.style))
              if (names.includes(name) || value.test(rule.style.getPropertyValue(name))) rule.style.removeProperty(name)
        } else if (rule instanceof CSSSupportsRule && value.test(rule.conditionText)) sheet.deleteRule(i)
        else if (rule instanceof CSSGroupingRule) age(rule)
      }
    }
    for (const sheet of Array.from(document.styleSheets)) age(sheet)
  })
}

/**
 * Boxes side by side whose distance is a `gap`: an old engine puts them against each other. Distances in grids have
 * been known for longer.
 */
export function flexGaps(page: Page): Promise<string[]> {
  return page.evaluate(() =>
    Array.from(document.querySelectorAll('body *'))
      .filter(el => {
        const { display, columnGap, rowGap } = getComputedStyle(el)
        return /flex/.test(display) && el.children.length > 1 && (parseFloat(columnGap) > 0 || parseFloat(rowGap) > 0)
      })
      .map(el => el.id || el.className.toString()),
  )
}
