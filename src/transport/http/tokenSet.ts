import { requireResponseBody } from './replyChecks.ts';

export interface TokenSet {
  access_token: string;
  refresh_token: string;
  /** Lifetime of the access token in seconds. */
  expires_in: number;
}

/** The tokens of a sign-in or refresh reply, which must be complete. */
export function requireTokenSet(
  tokens: { accessToken: string; refreshToken: string; expiresIn: number } | undefined,
): TokenSet {
  const { accessToken, refreshToken, expiresIn = 0 } = tokens ?? {};
  if (!accessToken || !refreshToken || !(expiresIn > 0))
    throw new Error('Invalid API response: tokens (access/refresh/expires_in) is required');
  return {
    access_token: accessToken,
    refresh_token: refreshToken,
    expires_in: expiresIn,
  };
}

interface TokenReply {
  tokens?: null | {
    accessToken?: string;
    access_token?: string;
    refreshToken?: string;
    refresh_token?: string;
    expiresIn?: number;
    expires_in?: number;
  };
}

/**
 * Reads the reply to a refresh, by hand: the old token is spent, so the new ones must not hang on a part of the client
 * that may fail to load.
 */
export function readTokenReply(body: unknown): TokenSet {
  const tokens = (requireResponseBody(body) as TokenReply).tokens ?? {};
  return requireTokenSet({
    accessToken: tokens.accessToken ?? tokens.access_token ?? '',
    refreshToken: tokens.refreshToken ?? tokens.refresh_token ?? '',
    expiresIn: Number(tokens.expiresIn ?? tokens.expires_in),
  });
}
