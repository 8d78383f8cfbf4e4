/**
 * English for the chat with the assistant and its switches; a label with and without 开关 is two
 * keys that may share one English text.
 */
export const chat = {
  新对话: 'New chat',
  对话记录: 'Chats',
  移除盘面: 'Remove chart',
  删除全部对话: 'Delete all chats',
  'AI 生成内容仅供娱乐和参考；平台所有产品拒绝向未成年人提供服务':
    'AI-generated, for entertainment and reference only; our products are not offered to minors',
  'AI 对话只存本机开关': 'Keep AI chats on this device',
  'AI 小助理浮窗': 'Assistant on the Quick Button',
  'AI 小助理浮窗开关': 'Assistant on the Quick Button',
  '快捷浮窗关着，打开会一并开启': 'The Quick Button is off; it comes on with this',
}
