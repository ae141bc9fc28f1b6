/*
 * Signs the user in through the Apple and WeChat plugins of the mobile shell. Both paths find the
 * plugin, ask whether it is available and only then authorize, which ends in a code, null for a
 * cancellation or an error with translated text.
 */
import { getMobilePlugin, type MobilePlugins } from '#hosts/mobile.ts';
import { t } from '#i18n/texts.ts';

type NativeSignIn = MobilePlugins['AppleSignIn'];

const findPlugin = (name: 'AppleSignIn' | 'WechatAuth'): NativeSignIn | undefined =>
  getMobilePlugin(name, ['isAvailable', 'authorize']);

/**
 * A missing plugin, a failed call and any answer other than true all count as unavailable, so this
 * never rejects.
 */
async function isAvailable(plugin: NativeSignIn | undefined): Promise<boolean> {
  try {
    return (await plugin?.isAvailable())?.available === true;
  } catch {
    return false;
  }
}

/** Returns the code with which the service identifies the user, or null if the user cancels. */
async function authorize(plugin: NativeSignIn, failureText: string): Promise<string | null> {
  const answer = await plugin.authorize().catch(() => undefined);
  // Test for a cancellation before the code, because a cancelled answer may have no code and would
  // otherwise be reported as a failure.
  if (answer?.cancelled) return null;
  if (!answer?.code) throw new Error(failureText);
  return answer.code;
}

export const isAppleSignInAvailable = (): Promise<boolean> =>
  isAvailable(findPlugin('AppleSignIn'));

export async function authorizeAppleSignIn(): Promise<string | null> {
  const plugin = findPlugin('AppleSignIn');
  if (!plugin || !(await isAvailable(plugin))) throw new Error(t('appleSignIn.unavailable'));
  return authorize(plugin, t('appleSignIn.failed'));
}

export const hasWechatAuthPlugin = (): boolean => findPlugin('WechatAuth') !== undefined;

export const isWechatAuthAvailable = (): Promise<boolean> => isAvailable(findPlugin('WechatAuth'));

export async function authorizeWechat(): Promise<string | null> {
  const plugin = findPlugin('WechatAuth');
  // A missing plugin and an unavailable WeChat app get different messages, so the two checks stay
  // separate.
  if (!plugin) throw new Error(t('login.wechatUnavailable'));
  if (!(await isAvailable(plugin))) throw new Error(t('login.wechatNotInstalled'));
  return authorize(plugin, t('login.wechatAuthorizationFailed'));
}
