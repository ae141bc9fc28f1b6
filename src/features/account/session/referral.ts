import { storedRecord } from '#base/stored.ts';
import { staySignedIn } from './staySignedIn.ts';

/**
 * How a new user found the product: through a referral code or through the token of a shared page. Only one of the two
 * is set.
 */
export interface ReferralAttribution {
  referral_code?: string;
  referral_source_token?: string;
}

/** Reads the referral from any value, such as a stored record. If both members are valid, the code is used. */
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

/** Stores the referral while the browser is on WeChat's page, because the callback address doesn't contain it. */
export const rememberWechatReferral = (referral: ReferralAttribution): void =>
  wechatReferral.write(referral);

export const readWechatReferral = (): ReferralAttribution | undefined => wechatReferral.read();

/**
 * Removes the stored data of a sign-in. Every sign-in page calls this function after the sign-in, before it navigates.
 */
export function afterSignInHandoff(): void {
  wechatReferral.remove();
  staySignedIn.remove();
}
