/** Saved charts: deleting and restoring them. */
export const archive = {
  删除记录: 'Delete record',
  删除: 'Delete',
  恢复: 'Restore',
  最近删除: 'Recently deleted',
  '已删除，可在「最近删除」找回': 'Deleted. You can get it back under Recently deleted',
  '存储失败，记录没有删除': 'Storage failed: the record was not deleted',
  '存储失败，记录没有恢复': 'Storage failed: the record was not restored',
  '回收站是空的。': 'The trash is empty.',
  '云端回收站暂时拉不到，请稍后再试。': 'The trash in the cloud cannot be reached right now. Please try again later.',
  这条记录已在列表中: 'This record is in the list already',
  未找到这条记录: 'This record was not found',
  '已加星标，置顶显示': 'Starred; shown at the top',
  已取消星标: 'Star removed',
  '登录已过期，请重新登录后继续云同步': 'Your sign-in has expired. Sign in again to go on syncing',
}
