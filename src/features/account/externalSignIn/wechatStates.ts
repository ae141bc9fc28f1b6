import { randomBytes, toHex } from '#base/random.ts';
import { storedRecord } from '#base/stored.ts';
import { schemeLinkAddress } from '#hosts/schemeLink.ts';
import { appRoutes } from '#routing/paths.ts';
import { onSessionReset } from '#transport/session/generation.ts';

const lifetimeMs = 10 * 60_000;

/** Purpose of a visit to WeChat: signing in, or binding WeChat to the signed-in account. */
type WechatIntent = 'login' | 'bind';

interface PendingState {
  state: string;
  intent: WechatIntent;
}

function parsePending(stored: unknown): PendingState | undefined {
  const { state, intent, createdAt } = Object(stored) as Record<string, unknown>;
  if (typeof state !== 'string' || (intent !== 'login' && intent !== 'bind')) return undefined;
  if (typeof createdAt !== 'number' || Date.now() - createdAt >= lifetimeMs) return undefined;
  return { state, intent };
}

/**
 * Returns functions that create and check the `state` parameter of a request to WeChat. WeChat sends the parameter
 * back, which proves that this device started the request.
 */
function pendingState(key: string) {
  const record = storedRecord(key, parsePending);

  /** Creates and stores a state that begins with the prefix. Throws if the state can't be stored. */
  function create(prefix: string, intent: WechatIntent): string {
    // WeChat guarantees only letters and digits in the returned state, so use hex.
    const state = prefix + toHex(randomBytes(16));
    const pending = { state, intent, createdAt: Date.now() };
    record.write(pending);
    if (record.read()?.state !== state) throw new Error('The sign-in state cannot be stored');
    return state;
  }

  /** Returns the stored state and removes it, so that each state is used only once. */
  function take(): PendingState | undefined {
    const pending = record.read();
    record.remove();
    return pending;
  }

  return { create, take, read: record.read, remove: record.remove };
}

const inBrowser = pendingState('vorlane.wechat.pending');
const inDesktopApp = pendingState('vorlane.wechat.pending_desktop');

/** Creates the state for a sign-in on WeChat's page in this window. */
export const createWechatLoginState = (): string => inBrowser.create('web', 'login');

/** Creates the state for a binding in a popup, which sends the result to the window that opened it. */
export const createWechatBindState = (): string => inBrowser.create('popup', 'bind');

export const clearWechatBindState = (): void => inBrowser.remove();

export const isWechatPopupState = (state: string): boolean => state.startsWith('popup');

export const takeWechatPendingState = (): PendingState | undefined => inBrowser.take();

export const checkWechatPendingState = (state: string): boolean =>
  takeWechatPendingState()?.state === state;

/**
 * Creates the state for a sign-in or binding that starts in the desktop application and continues in the system
 * browser.
 */
export const createDesktopWechatState = (intent: WechatIntent = 'login'): string =>
  inDesktopApp.create(`desktop${intent}`, intent);

// Discard a pending binding when the session ends. Otherwise, a late response could bind the WeChat identity to the
// account of the next user.
onSessionReset(() => {
  if (inDesktopApp.read()?.intent === 'bind') inDesktopApp.remove();
});

export const isDesktopWechatState = (state: string): boolean => state.startsWith('desktop');

/** Returns the link that sends the code from the system browser to the desktop application. */
export const buildDesktopWechatLink = (code: string, state: string): string =>
  `vorlane://wechat?${new URLSearchParams({ code, state })}`;

/**
 * Returns the purpose and code of a link if its state matches the pending request. Any website can open such a link,
 * for example to sign the user in to an attacker's account.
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

/**
 * Returns the address of WeChat's authorization page, which then redirects to the callback page on `redirectOrigin`.
 */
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
