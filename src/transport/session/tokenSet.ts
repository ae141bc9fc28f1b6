import type { RefreshTokenResponse } from '#schema/vorlane/identity/v1/tokens_pb.ts';
import { type PlainReply, readPlainReply } from '#transport/calls/plainReply.ts';
import { invalidReply } from '#transport/calls/replyChecks.ts';

export interface TokenSet {
  access_token: string;
  refresh_token: string;
  /** The lifetime of the access token in seconds. */
  expires_in: number;
}

/** Returns the tokens from the response to a sign-in or refresh. Throws if they are incomplete. */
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
 * Reads the response to a refresh without the protobuf library, because the new tokens would be lost if the library
 * failed to load.
 */
export function readTokenReply(body: unknown): TokenSet {
  const { tokens }: PlainReply<RefreshTokenResponse> = readPlainReply(body);
  return requireTokenSet(tokens && { ...tokens, expiresIn: Number(tokens.expiresIn) });
}
