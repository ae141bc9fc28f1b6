/** What the window in which WeChat was bound tells the one that opened it. */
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

/** The broadcast channel on which the answer comes. */
export const wechatPopupChannelName = (state: string): string => `vorlane.wechat.${state}`;
