/**
 * A stand-in for the native shell, installed before the page's own scripts. Every call is kept in
 * `window.bridgeCalls` as [plugin, method, options].
 */
export interface BridgeSetup {
  platform?: 'ios' | 'android'
  /** Answers by "Plugin.method"; `{ reject: text }` makes the call fail, with the text as its code, and `data` beside it. Methods without an entry answer `{}`. */
  answers?: Record<string, unknown>
  /** Plugins or "Plugin.method" that this shell lacks. */
  missing?: string[]
  /** What the native key-value store holds at the start. */
  preferences?: Record<string, string>
}

export type BridgeCall = [plugin: string, method: string, options: unknown]

/** Runs in the page, so it uses nothing from outside. */
export function installBridge({
  platform = 'android',
  answers = {},
  missing = [],
  preferences = {},
}: BridgeSetup): void {
  const offered: Record<string, string[]> = {
    App: ['addListener', 'exitApp', 'minimizeApp', 'getInfo', 'getLaunchUrl'],
    Clipboard: ['write', 'read'],
    Filesystem: ['writeFile', 'readFile', 'deleteFile', 'getUri'],
    Preferences: ['get', 'set', 'remove', 'keys'],
    QwAuth: ['available', 'login'],
    QwFusion: ['available', 'start', 'cancel', 'diag', 'finish', 'updateToken', 'unwarm', 'addListener'],
    QwShell: ['setRotate', 'readShareToken'],
    QwWidget: [
      'getStatus',
      'setTheme',
      'setFeed',
      'requestPin',
      'pinShortcut',
      'refresh',
      'setShortcuts',
      'launchRoute',
      'setBars',
      'moveToBack',
      'exportPdf',
      'print',
    ],
    Share: ['share', 'canShare'],
  }
  const calls: BridgeCall[] = []
  const kept = new Map(Object.entries(preferences))
  const store: Record<string, (o: { key: string; value: string }) => unknown> = {
    get: ({ key }) => ({ value: kept.get(key) ?? null }),
    set: ({ key, value }) => void kept.set(key, value),
    remove: ({ key }) => void kept.delete(key),
    keys: () => ({ keys: [...kept.keys()] }),
  }
  const Plugins: Record<string, Record<string, unknown>> = {}
  for (const plugin of Object.keys(offered)) {
    if (missing.includes(plugin)) continue
    Plugins[plugin] = {}
    for (const method of offered[plugin]!) {
      const name = `${plugin}.${method}`
      if (missing.includes(name)) continue
      Plugins[plugin][method] = async (options: unknown) => {
        calls.push([plugin, method, typeof options === 'function' ? '(function)' : options])
        const answer = answers[name] as { reject?: string; data?: object } | undefined
        if (answer?.reject) throw Object.assign(new Error(answer.reject), { code: answer.reject, data: answer.data })
        if (answer !== undefined) return answer
        return plugin === 'Preferences' ? (store[method]!(options as { key: string; value: string }) ?? {}) : {}
      }
    }
  }
  // the shell publishes what it can do
  const PluginHeaders = Object.keys(Plugins).map(name => ({
    name,
    methods: Object.keys(Plugins[name]!).map(method => ({ name: method })),
  }))
  Object.assign(window, {
    bridgeCalls: calls,
    Capacitor: { isNativePlatform: () => true, getPlatform: () => platform, Plugins, PluginHeaders },
  })
}
