import { storedText } from '#base/stored.ts';
import { appRoutes } from '#routing/paths.ts';

const memberOf = (state: unknown, name: string): unknown =>
  (Object(state) as Record<string, unknown>)[name];

/** Whether the path belongs to this application. A path that begins with `//` or `/\` would lead to another site. */
export const isInAppPath = (path: unknown): path is string =>
  typeof path === 'string' && /^\/(?!\/)[^\\\p{Cc}]*$/u.test(path);

/**
 * Returns the path to open after the sign-in: the `returnTo` of a navigation state, or the home page if `returnTo` is
 * missing or leads to another site.
 */
export function readReturnTo(state: unknown): string {
  const path = memberOf(state, 'returnTo');
  return isInAppPath(path) ? path : appRoutes.home;
}

/** Returns the message that the sign-in page shows when it opens. */
export function readLoginNotice(state: unknown): string | undefined {
  const notice = memberOf(state, 'loginNotice');
  return typeof notice === 'string' && notice ? notice : undefined;
}

const wechatReturnTo = storedText('vorlane.wechat.return_to');

/** Stores the path to open after the sign-in while the browser is on WeChat's page. */
export const rememberWechatReturnTo = (path: string): void => wechatReturnTo.write(path);

/** Returns the stored path and removes it, so that the path is used only once. */
export function takeWechatReturnTo(): string | undefined {
  const path = wechatReturnTo.read();
  wechatReturnTo.remove();
  return isInAppPath(path) ? path : undefined;
}
