/** The Me page, the settings at home's foot and the floating button. */
export const account = {
  '登录 / 注册': 'Sign in / Sign up',
  退出登录: 'Sign out',
  '注销账号（慎用）': 'Delete account (caution)',
  我的分享码: 'My Share Code',
  消息: 'Messages',
}

/**
 * A setting's title and its switch, whose key adds 开关, are separate keys with the same English.
 * Reword both together, and don't look up a key by its English, since that is not unique.
 */
export const settings = {
  外观: 'Appearance',
  浅色: 'Light',
  深色: 'Dark',
  跟随系统: 'Auto',
  '节气：随节气自动换色，深浅跟随系统': 'Seasonal colours (follow the solar terms)',
  五行混合: 'Five Elements Mix',
  语言: 'Language',
  采用真太阳时: 'True solar time',
  采用真太阳时开关: 'True solar time',
  '关闭后按钟表时间（单独设置的除外）': 'Off: clock time, except charts set individually',
  节气提醒: 'Solar Term Alerts',
  节气提醒开关: 'Solar Term Alerts',
  节日提醒: 'Festival & Birthday Alerts',
  节日提醒开关: 'Festival & Birthday Alerts',
  快捷浮窗开关: 'Quick Button',
  '页面空白处才显示，不挡内容': 'Shows only where the page is empty, so it hides nothing',
  浮窗大小: 'Button Size',
  案主笔记配置: 'Case Notes Settings',
  安装桌面小组件: 'Add Home Screen Widget',
  'AI 小助理': 'AI assistant',
}

export const about = {
  意见反馈: 'Feedback',
  用户协议: 'Terms of Use',
  隐私政策: 'Privacy Policy',
  关于: 'About',
  切回网页版: 'Switch to Web Version',
  '© 漫溯工坊 · 保留所有权利': '© ManSu Studio. All rights reserved.',
}
