/**
 * Message that the WeChat popup sends to the window that opened it, after the user has agreed to sign in with WeChat.
 */
export interface WechatPopupMessage {
  type: 'vorlane:wechat-bound';
  code: string;
  state: string;
}

export const buildWechatPopupMessage = (code: string, state: string): WechatPopupMessage => ({
  type: 'vorlane:wechat-bound',
  code,
  state,
});

export function isWechatPopupMessage(value: unknown): value is WechatPopupMessage {
  const { type, code, state } = Object(value) as Record<string, unknown>;
  return type === 'vorlane:wechat-bound' && typeof code === 'string' && typeof state === 'string';
}

/** Returns the name of the `BroadcastChannel` through which the popup sends its message. */
export const wechatPopupChannelName = (state: string): string => `vorlane.wechat.${state}`;
