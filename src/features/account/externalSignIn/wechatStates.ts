import { randomBytes, toHex } from '#base/random.ts';
import { appRoutes } from '#routing/paths.ts';
import { schemeLinkAddress } from '#hosts/schemeLink.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { storedRecord } from '#base/stored.ts';

const lifetime = 10 * 60_000;

/** What a return from WeChat is for: signing in, or binding WeChat to the signed-in account. */
type WechatIntent = 'login' | 'bind';

interface PendingState {
  state: string;
  intent: WechatIntent;
}

function parsePending(stored: unknown): PendingState | undefined {
  const { state, intent, createdAt } = Object(stored) as Record<string, unknown>;
  if (typeof state !== 'string' || (intent !== 'login' && intent !== 'bind')) return undefined;
  if (typeof createdAt !== 'number' || Date.now() - createdAt >= lifetime) return undefined;
  return { state, intent };
}

/** The one state that this client waits to see again. It proves that the return was asked for here. */
function pendingState(key: string) {
  const record = storedRecord(key, parsePending);

  /** Makes a state that begins with the prefix. Fails where nothing can be kept. */
  function create(prefix: string, intent: WechatIntent): string {
    // WeChat promises to bring back letters and digits only.
    const state = prefix + toHex(randomBytes(16));
    const pending = { state, intent, createdAt: Date.now() };
    record.write(pending);
    if (record.read()?.state !== state) throw new Error('The sign-in state cannot be stored');
    return state;
  }

  /** Good for one return, whatever it brings. */
  function take(): PendingState | undefined {
    const pending = record.read();
    record.remove();
    return pending;
  }

  return { create, take, read: record.read, remove: record.remove };
}

const inBrowser = pendingState('vorlane.wechat.pending');
const inDesktopApp = pendingState('vorlane.wechat.pending_desktop');

/** For a sign-in that comes back to this window. */
export const createWechatLoginState = (): string => inBrowser.create('web', 'login');

/** For a binding in a window of its own, which answers the window that opened it. */
export const createWechatBindState = (): string => inBrowser.create('popup', 'bind');

export const clearWechatBindState = (): void => inBrowser.remove();

export const isWechatPopupState = (state: string): boolean => state.startsWith('popup');

export const takeWechatPendingState = (): PendingState | undefined => inBrowser.take();

export const checkWechatPendingState = (state: string): boolean =>
  takeWechatPendingState()?.state === state;

/** For a sign-in or binding that the desktop application begins and the system browser completes. */
export const createDesktopWechatState = (intent: WechatIntent = 'login'): string =>
  inDesktopApp.create(`desktop${intent}`, intent);

// Who leaves before WeChat answers must not have it bound to the account of whoever signs in next.
onSessionReset(() => {
  if (inDesktopApp.read()?.intent === 'bind') inDesktopApp.remove();
});

export const isDesktopWechatState = (state: string): boolean => state.startsWith('desktop');

/** The link that brings the code from the system browser back to the desktop application. */
export const buildDesktopWechatLink = (code: string, state: string): string =>
  `vorlane://wechat?${new URLSearchParams({ code, state })}`;

/**
 * What a link brings if this application asked for it. Anybody can make such a link; without this check it could sign
 * the user in to a foreign account, or bind a foreign identity to the user's own.
 */
export function takeDesktopWechatReturn(
  link: string,
): { intent: WechatIntent; code: string } | undefined {
  const [, query] = /^https:\/\/wechat\/?\?(.*)$/.exec(schemeLinkAddress(link) ?? '') ?? [];
  const answer = new URLSearchParams(query);
  const code = answer.get('code');
  const awaited = inDesktopApp.read();
  if (!code || !awaited || awaited.state !== answer.get('state')) return undefined;
  inDesktopApp.remove();
  return { intent: awaited.intent, code };
}

/** WeChat's page on which the user agrees. It leads back to the callback page of the given origin. */
export function buildWechatAuthorizeUrl(
  appId: string,
  redirectOrigin: string,
  state: string,
): string {
  const url = new URL('https://open.weixin.qq.com/connect/qrconnect#wechat_redirect');
  url.search = new URLSearchParams({
    appid: appId,
    redirect_uri: new URL(appRoutes.authCallback, redirectOrigin).href,
    response_type: 'code',
    scope: 'snsapi_login',
    state,
  }).toString();
  return url.href;
}
