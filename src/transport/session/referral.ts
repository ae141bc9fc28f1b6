/** Who brought a new user here: a referral code, or the token of a shared page. One of the two. */
export interface ReferralAttribution {
  referral_code?: string;
  referral_source_token?: string;
}

/** The referral in any value, such as a stored record or a page's query. A valid code wins over a token. */
export function readReferralPayload(value: unknown): ReferralAttribution | undefined {
  const { referral_code: code, referral_source_token: token } = Object(value) as Record<
    string,
    unknown
  >;
  if (typeof code === 'string' && /^[\w-]{1,64}$/.test(code)) return { referral_code: code };
  if (typeof token === 'string' && token.length >= 1 && token.length <= 256)
    return { referral_source_token: token };
  return undefined;
}

export const readReferralAttribution = (query: URLSearchParams): ReferralAttribution | undefined =>
  readReferralPayload(Object.fromEntries(query));
