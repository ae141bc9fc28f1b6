/*
 * Trades the login code and the verifier for session tokens in one POST request, and converts the
 * reply to the snake_case fields of `TokenSet`.
 */
import {
  ExchangeWechatMiniProgramLoginRequestSchema,
  ExchangeWechatMiniProgramLoginResponseSchema,
} from '#schema/vorlane/identity/v1/mini_program_pb.ts';
import { apiCall, messageBody } from '#transport/calls/apiCall.ts';
import { bareClient } from '#transport/calls/clients.ts';
import type { TokenSet } from '#transport/session/tokenSet.ts';

/** Exchanges the code from the mini program for tokens. The verifier proves that this client started the sign-in. */
export const exchangeWechatMiniProgramLogin = (
  loginCode: string,
  codeVerifier: string,
): Promise<TokenSet> =>
  apiCall('POST', '/auth/wechat/miniprogram/exchange', {
    client: bareClient,
    body: messageBody(ExchangeWechatMiniProgramLoginRequestSchema, { loginCode, codeVerifier }),
    reply: ExchangeWechatMiniProgramLoginResponseSchema,
    // A reply without tokens, with an empty token or with a lifetime of zero or less is rejected
    // here, so the caller gets either a complete token set or an error.
    read({ tokens }) {
      if (!tokens?.accessToken || !tokens.refreshToken || tokens.expiresIn <= 0)
        throw new Error('Incomplete login response');
      return {
        access_token: tokens.accessToken,
        refresh_token: tokens.refreshToken,
        expires_in: tokens.expiresIn,
      };
    },
  });
