/** The records screen: the list of all saved charts. */
export const records = {
  搜索: 'Search',
  清空: 'Clear',
  索引: 'Index',
  选择: 'Select',
  已选筛选: 'Active filters',
  记录分类: 'Kinds of records',
  导入导出: 'Import / export',
  '导入 · 导出 · 备份': 'Import · Export · Backup',
  还没有记录可导出: 'No records to export yet',
  '还没有保存的时间局。': 'No saved charts yet.',
  '删除后可在「最近删除」中逐条找回。': 'Deleted records can be restored one by one from Recently deleted.',
}
