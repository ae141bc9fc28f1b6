import { appRoutes } from '#routing/paths.ts';
import { storedText } from '#base/stored.ts';

const memberOf = (state: unknown, name: string): unknown =>
  (Object(state) as Record<string, unknown>)[name];

/** One slash only, and nothing that browsers turn into a second: else the path would name another site. */
export const isInAppPath = (path: unknown): path is string =>
  typeof path === 'string' && /^\/(?!\/)[^\\\p{Cc}]*$/u.test(path);

/** Where a sign-in leads: the `returnTo` of a navigation state if it is a page of this application, else home. */
export function readReturnTo(state: unknown): string {
  const path = memberOf(state, 'returnTo');
  return isInAppPath(path) ? path : appRoutes.home;
}

/** What the sign-in page is to tell on arrival. */
export function readLoginNotice(state: unknown): string | undefined {
  const notice = memberOf(state, 'loginNotice');
  return typeof notice === 'string' && notice ? notice : undefined;
}

const wechatReturnTo = storedText('vorlane.wechat.return_to');

/** Keeps the path while the browser is away at WeChat. */
export const rememberWechatReturnTo = (path: string): void => wechatReturnTo.write(path);

/** Good for one return. */
export function takeWechatReturnTo(): string | undefined {
  const path = wechatReturnTo.read();
  wechatReturnTo.remove();
  return isInAppPath(path) ? path : undefined;
}
