/** What the cloud client says when a call fails. */
export const cloud = {
  '网络不可达，请检查网络后重试': 'Network unreachable; check your connection and retry',
  '当前使用的人较多，请稍候几秒再试': 'Busy right now. Please try again in a few seconds',
  '登录已过期，请重新登录': 'Your session has expired. Please sign in again',
  '该账号已被限制使用，如有疑问请联系我们':
    'This account has been restricted. Contact us if you think this is a mistake.',
  '当前网络暂时受限，请稍后或换一个网络再试':
    'This network is temporarily restricted — please try again later or switch networks',
  '登录没有完成，请再试一次': 'The sign-in was not completed. Please try again',
  '登录状态刚刚变了，请再试一次': 'Somebody has signed in or out meanwhile. Please try again',
  '云端记录没有删完，请稍后再试': 'Some records are still in the cloud. Please try again later',
  未登录: 'Not signed in',
}
