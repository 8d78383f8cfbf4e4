/** Plugs in everything that home does not need at once, then runs the start-up list. */
import { ppHydrateFromNative } from './archive/native_copy.ts'
import { ppEnsureUniqueNames } from './archive/unique_names.ts'
import './chart/wheel/form_wheels.ts'
import { qwLangRetBoot } from './i18n/lang_switch.ts'
import { qwSiteApply } from './i18n/site_apply.ts'
import { qwStartUp, startUp } from './start/start_up.ts'

startUp.provide({ qwSiteApply, qwLangRetBoot, ppHydrateFromNative, ppEnsureUniqueNames })

if (document.readyState === 'complete') qwStartUp()
else window.addEventListener('load', qwStartUp)
