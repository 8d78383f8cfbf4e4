/** What the cloud client says when a call fails. */
export const cloud = {
  '网络不可达，请检查网络后重试': 'Network unreachable; check your connection and retry',
  '当前使用的人较多，请稍候几秒再试': 'Busy right now. Please try again in a few seconds',
  '登录已过期，请重新登录': 'Your session has expired. Please sign in again',
  '账号已注销，记录还在这台设备上': 'The account was deleted. Your records are still on this device',
  '服务器上没有这个账号了，记录还在这台设备上':
    'This account is no longer on the server. Your records are still on this device',
  '该账号已被限制使用，如有疑问请联系我们':
    'This account has been restricted. Contact us if you think this is a mistake.',
  '当前网络暂时受限，请稍后或换一个网络再试':
    'This network is temporarily restricted — please try again later or switch networks',
  '服务暂时出了问题，请稍后再试': 'The service has a problem right now. Please try again later',
  '登录没有完成，请再试一次': 'The sign-in was not completed. Please try again',
  '登录状态刚刚变了，请再试一次': 'Your sign-in changed just now. Please try again',
  未登录: 'Not signed in',
}

/** The switch of the cloud sync, and what a run says at its end. */
export const sync = {
  '已关闭云同步（记录仍在本机）': 'Cloud sync is off. Your records stay on this device',
  云端的备份还在: 'Your cloud backup is still there',
  留着备份: 'Keep the backup',
  删除云端备份: 'Delete the cloud backup',
  '云端的备份已删除，记录仍在本机': 'The cloud backup is deleted. Your records stay on this device',
  '云端的备份还没有删掉，登录并联网后会接着删':
    'The cloud backup is not deleted yet. It will be once you are signed in and online',
  '云同步已开启，正在备份…': 'Cloud sync is on. Backing up…',
  '已为你开启云同步（记录自动备份、跨设备恢复），可随时在「账号」页关闭':
    'Cloud sync is now on (automatic backup, restore on any device). You can turn it off on the Account page',
  '先绑定手机号，再开启云同步': 'Link a phone number before turning on sync',
  '请先设置并验证邮箱，再开启云同步': 'Add and verify an email before turning on sync',
  请先完成邮箱验证: 'Verify your email first',
  开启云端同步: 'Turn on Cloud Sync',
  同意并开启: 'Agree and turn on',
  '部分记录暂未上云，稍后自动重试': 'Some records are not backed up yet. The app will try again automatically',
  '云端空间已满，改动只存在本机': 'Your cloud storage is full. Changes stay on this device',
  '云端服务器满了，改动先留在本机': 'The cloud server is full. Changes stay on this device for now',
  '这条记录太大，只存在本机': 'This record is too large for the cloud. It stays on this device',
  '同步没有完成，请稍后再试': 'Sync did not finish. Please try again later',
  网络异常: 'network error',
}
