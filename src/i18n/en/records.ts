/** The records screen: the list of all saved charts. */
export const records = {
  '搜索 · 中文 / 拼音 / 英文（张三 · zhangsan · zs）': 'Search by name, pinyin or initials',
  搜索: 'Search',
  清空: 'Clear',
  索引: 'Index',
  导入导出: 'Import / export',
  还没有记录可导出: 'No records to export yet',
  '还没有保存的时间局。': 'No saved charts yet.',
  '左滑修改 / 删除 · 右滑星标（电脑：悬停或右键）':
    'Swipe left to edit or delete, right to star. On a computer, hover or right-click.',
  '记录自动保存在本机；App 内为原生持久化存储，不随浏览器清理而丢失。删除的记录进入「最近删除」，随时可恢复。':
    'Records are saved on this device automatically; in the app they are kept in its own storage and survive a cleaned browser. Deleted records go to Recently deleted and can be restored at any time.',
}
