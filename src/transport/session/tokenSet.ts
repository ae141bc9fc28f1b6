import type { RefreshTokenResponse } from '#schema/vorlane/identity/v1/tokens_pb.ts';
import { type PlainReply, readPlainReply } from '#transport/calls/plainReply.ts';
import { invalidReply } from '#transport/calls/replyChecks.ts';

export interface TokenSet {
  access_token: string;
  refresh_token: string;
  /** Lifetime of the access token in seconds. */
  expires_in: number;
}

/** The tokens of a sign-in or refresh reply, which must be complete. */
export function requireTokenSet(
  tokens: { accessToken?: string; refreshToken?: string; expiresIn?: number } | undefined,
): TokenSet {
  const { accessToken, refreshToken, expiresIn = 0 } = tokens ?? {};
  if (!accessToken || !refreshToken || !(expiresIn > 0))
    throw invalidReply('tokens (access/refresh/expires_in) is required');
  return {
    access_token: accessToken,
    refresh_token: refreshToken,
    expires_in: expiresIn,
  };
}

/**
 * Reads the reply to a refresh, by hand: the old token is spent, so the new ones must not hang on a part of the client
 * that may fail to load.
 */
export function readTokenReply(body: unknown): TokenSet {
  const { tokens }: PlainReply<RefreshTokenResponse> = readPlainReply(body);
  return requireTokenSet(tokens && { ...tokens, expiresIn: Number(tokens.expiresIn) });
}
