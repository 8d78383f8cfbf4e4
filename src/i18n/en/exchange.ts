/** Import and export of charts. */
export const exchange = {
  导入导出: 'Import / export',
  还没有记录可导出: 'No records to export yet',
}
