/** Consent, updates and About. */
export const consent = {
  欢迎使用青梧道: 'Welcome to QingWu Dao',
  同意并开始: 'Agree and start',
  青梧道是一款: 'QingWu Dao is an app for ',
  五行文化学习与自我认知: 'Five Elements cultural learning and self-knowledge',
  '应用，内容仅供参考。': '. Its content is for reference only.',
  默认只存在你的设备上: 'are kept on your device only by default',
  '；登录并验证邮箱或手机号后，云同步会自动开启，把它们备份到服务器，可随时关闭。':
    '. Once you have signed in and verified your email or phone, cloud sync turns on by itself and backs them up to the server. You can turn it off at any time.',
  '生成深度解读、发到邮箱等你主动使用的功能会经过服务器，详见隐私政策第 3 节。':
    'Features that you choose to use, such as deep readings and sending to e-mail, pass through the server. See section 3 of the Privacy Policy.',
  '使用统计默认关闭。运营方开启后按账号归集（假名化），不含命局与出生信息，没有单独的开关。':
    'Usage statistics are off by default. If the operator turns them on, they are grouped by account (pseudonymous), hold no charts or birth data, and have no separate switch.',
  '新装 App 首次启动会读取一次剪贴板，仅用于识别青梧道分享链接以带上推荐人，不上传其它内容。':
    'A newly installed app reads the clipboard once at its first start, only to recognise a QingWu Dao share link and note who referred you. Nothing else is uploaded.',
  '继续使用即表示你已阅读并同意《': 'By continuing you confirm you have read and agree to the ',
  '》与《': ' and ',
}

/**
 * Keys are whole Chinese sentences, punctuation included, so rewording a sentence there needs the
 * same change to its key here. Facts such as the 30 days of the activity log have to stay equal in
 * both languages, since nothing in this table compares them. The two entries that begin with 另补充了
 * differ only in whether they mention the AI assistant, and a change to the part they share
 * belongs in both. The last value ends in a space because the name of a document follows it:
 * without the space, “updated” would run into that name.
 */
export const newPolicy = {
  隐私政策已更新: 'Privacy Policy updated',
  同意并继续: 'Agree and continue',
  '我们更新了隐私政策，主要变化如下：': 'We have updated the Privacy Policy. The main changes:',
  '逐项写明了会经过服务器的功能，没有新增收集：生成深度解读时留存的称呼、出生信息和报告、发到邮箱、专家解读与起名申请。使用统计默认不收集；开启后按账号计算的标识归集，是假名化而不是匿名，运营方可以按账号查到。操作日志现在也列出设备状态。':
    'The features that pass data through the server are spelled out; nothing new is collected: the name, birth data and report kept for a deep reading, sending to e-mail, and requests for expert readings and names. Usage statistics are off by default; once on, they are grouped by an identifier computed from the account. That is pseudonymous, not anonymous: the operator can look it up by account. The activity log now also lists device state.',
  '云同步在登录并验证后会自动开启，可随时关闭。对比、合盘等多人记录与排盘记录一样备份，登录你的账号才能取回，注销账号时一并删除。':
    'Cloud sync turns on by itself once you have signed in and verified who you are; you can turn it off at any time. Boards, matches and other records of several people are backed up like chart records: they can only be read back with your account, and are deleted with it.',
  '操作日志：登录期间新建、修改、删除、分享和导出排盘记录，会记入本应用自己的服务器，用来追查同步问题，保留 30 天。':
    'Activity log: while you are signed in, creating, changing, deleting, sharing and exporting chart records is logged on the app’s own server, to trace sync problems, and kept for 30 days.',
  '列出了使用的外部服务与 SDK（登录、短信、邮件）。':
    'The outside services and SDKs in use are listed (sign-in, text messages, e-mail).',
  '另补充了消息与通知、手机号登录与无邮箱账号、AI 小助理对话保存与删除的说明。':
    'Also added: messages and notifications, sign-in by phone and accounts without e-mail, and how conversations with the AI assistant are kept and deleted.',
  '另补充了消息与通知、手机号登录与无邮箱账号的说明。':
    'Also added: messages and notifications, sign-in by phone and accounts without e-mail.',
  继续使用即表示你同意更新后的: 'By continuing you agree to the updated ',
}

/**
 * The English ends both of its sentences with a full stop although the key has none. The
 * full-width comma belongs to the key, which is why the key has to be quoted; an ASCII comma in
 * its place would make it a different key.
 */
export const updates = {
  '页面已更新，点此刷新': 'Page updated. Tap to refresh.',
}
