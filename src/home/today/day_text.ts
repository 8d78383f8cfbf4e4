/** The day as home's card names it. The script that runs before the first paint uses it too, so nothing else belongs here. */
import type { Lang } from '../../i18n/lang.ts'

/** 6月21日 · 周日, or Sun, Jun 21. */
export function dayText(date: Date, lang: Lang): string {
  if (lang === 'en') return date.toLocaleDateString('en-US', { weekday: 'short', month: 'short', day: 'numeric' })
  const weekday = `${lang === 'tw' ? '週' : '周'}${'日一二三四五六'.charAt(date.getDay())}`
  return `${date.getMonth() + 1}月${date.getDate()}日 · ${weekday}`
}
