import { storedRecord } from '#base/stored.ts';
import { staySignedIn } from './staySignedIn.ts';

/** Who brought a new user here: a referral code, or the token of a shared page. One of the two. */
export interface ReferralAttribution {
  referral_code?: string;
  referral_source_token?: string;
}

/** The referral in any value, such as a stored record. A valid code wins over a token. */
export function readReferralPayload(value: unknown): ReferralAttribution | undefined {
  const members = Object(value) as Record<string, unknown>;
  const { referral_code: code, referral_source_token: token } = members;
  if (typeof code === 'string' && /^[\w-]{1,64}$/.test(code)) return { referral_code: code };
  if (typeof token === 'string' && token.length >= 1 && token.length <= 256)
    return { referral_source_token: token };
  return undefined;
}

export const readReferralAttribution = (query: URLSearchParams): ReferralAttribution | undefined =>
  readReferralPayload(Object.fromEntries(query));

const wechatReferral = storedRecord('vorlane.wechat.referral', readReferralPayload);

/** Keeps the referral while the browser is away at WeChat: the address that it comes back to has none. */
export const rememberWechatReferral = (referral: ReferralAttribution): void =>
  wechatReferral.write(referral);

export const readWechatReferral = (): ReferralAttribution | undefined => wechatReferral.read();

/** Forgets what counts for one sign-in only. Every sign-in page calls this after the sign-in, before it navigates. */
export function afterSignInHandoff(): void {
  wechatReferral.remove();
  staySignedIn.remove();
}
