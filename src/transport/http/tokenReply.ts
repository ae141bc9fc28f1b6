import { requireResponseBody, requireTokenSet, type TokenSet } from './replyChecks.ts';

/** Reads the reply to a refresh. */
export const readTokenReply = (body: unknown): TokenSet => {
  const { tokens } = requireResponseBody(body) as { tokens?: never };
  return requireTokenSet(tokens);
};
