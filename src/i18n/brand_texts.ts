/** The built-in brand. The script in the page's head reads it too, so nothing else belongs here. */

/** A text in simplified and traditional script and in English. */
export type Triple = readonly [zh: string, tw: string, en: string]

export const QW_BRAND_DEF: Readonly<Record<'name' | 'slogan' | 'maker', Triple>> = {
  name: ['青梧道', '青梧道', 'QingWu Dao'],
  slogan: ['借五行，识本心', '借五行，識本心', 'Know your heart through Wu Xing'],
  maker: ['漫溯工坊 · 出品', '漫溯工坊 · 出品', 'by ManSu Studio'],
}

/** Labels of actions and screens that the operator can rename. */
export type BrandTerm = 'tPaipan' | 'tPaipanGo' | 'tPaipanFull' | 'tPreview' | 'tInvite'

export const QW_TERM_DEF: Readonly<Record<BrandTerm, Triple>> = {
  tPaipan: ['排盘', '排盤', 'New Chart'],
  tPaipanGo: ['开始排盘', '開始排盤', 'New Chart'],
  tPaipanFull: ['时间局排盘', '時間局排盤', 'Charts'],
  tPreview: ['时间局预览', '時間局預覽', 'Preview'],
  tInvite: [
    '以五行为镜，愿你我都慢慢看清自己。',
    '以五行為鏡，願你我都慢慢看清自己。',
    'With the Five Elements as a mirror, may we each come to know ourselves a little better.',
  ],
}

/** Here 青梧 is an ordinary word, not the product. */
export const QW_BRAND_KEEP: readonly string[] = [
  '开始青梧',
  '重新青梧',
  '青梧测评',
  '以五行，青梧',
  '青梧修心',
  '開始青梧',
  '重新青梧',
  '青梧測評',
]
