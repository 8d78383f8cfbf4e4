/** Documents on paper. What they say themselves has its English beside it. */
export const documents = {
  导出与分享: 'Export & share',
}
