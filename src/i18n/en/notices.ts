/** Notices, support and feedback. */
export const inbox = {
  全部已读: 'Mark all read',
  暂无消息: 'No messages',
  '加载中…': 'Loading…',
  未读: 'Unread',
}

/**
 * The label and its sign-in condition form one key and are translated together.
 */
export const people = {
  联系客服: 'Contact support',
  意见与建议: 'Feedback',
  '意见反馈 · 需要登录': 'Feedback · sign in first',
  再看看: 'Not now',
  发送: 'Send',
  已收到: 'Received',
}
