/** The marks that a chart is saved with: its star and its relation tag. */
import { qwRelIcon, qwRelLabel, qwRelList } from '../../archive/rel_tags.ts'
import { actions } from '../../base/actions.ts'
import { all, byId, markPressed } from '../../base/dom.ts'
import { html, setHtml } from '../../base/html.ts'
import type { ChartInput } from '../../engine/chart_input.ts'
import { qwL3 } from '../../i18n/lang.ts'

export let ppFormFav = false
/** The tag; empty for none. */
export let ppFormRelV = ''

/** Takes the marks of a record; those of nothing clear the form's. */
export function ppFormMarksSet({ fav, rel }: Pick<ChartInput, 'fav' | 'rel'>): void {
  ppFormFav = !!fav
  ppFormRelV = rel ?? ''
  ppFormMarksSync()
}

export function ppFormMarksReset(): void {
  ppFormMarksSet({})
}

/** Draws the tags on offer. */
export function qwRelRender(): void {
  setHtml(
    byId('pp-rel'),
    html`${qwRelList().map(
      ({ v }) =>
        html`<button class="chip" data-v="${v}" data-tap="ppFormRel" aria-pressed="false">${qwRelIcon(v)}${qwRelLabel(v)}</button>`,
    )}`,
  )
  ppFormMarksSync()
}

function ppFormMarksSync(): void {
  const star = byId('pp-fav')
  if (star) {
    markPressed(star, ppFormFav)
    const label = ppFormFav ? qwL3('已星标', 'Starred') : qwL3('星标', 'Star')
    star.setAttribute('aria-label', label)
    star.title = label
  }
  for (const chip of all('#pp-rel [data-v]')) markPressed(chip, chip.dataset.v === ppFormRelV)
}

actions('tap', {
  ppFormToggleFav: () => ppFormMarksSet({ fav: !ppFormFav, rel: ppFormRelV }),
  ppFormRel: ({ dataset: { v = '' } }) => ppFormMarksSet({ fav: ppFormFav, rel: v === ppFormRelV ? '' : v }),
})
