import { fromJson } from '#schema/runtime.ts';
import { RefreshTokenResponseSchema } from '#schema/vorlane/identity/v1/tokens_pb.ts';
import {
  lenientReadOptions,
  requireResponseBody,
  requireTokenSet,
  type TokenSet,
} from './replyChecks.ts';

/** Reads the reply to a refresh. */
export const readTokenReply = (body: unknown): TokenSet =>
  requireTokenSet(
    fromJson(RefreshTokenResponseSchema, requireResponseBody(body), lenientReadOptions).tokens,
  );
