import { SignInResponseSchema } from '#schema/vorlane/identity/v1/tokens_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import { requireTokenSet, type TokenSet } from '#transport/session/tokenSet.ts';

/** Sends a request whose response contains the tokens of a session. */
export const requestSignInTokens = (path: string, body: object): Promise<TokenSet> =>
  apiCall('POST', path, {
    body,
    reply: SignInResponseSchema,
    read: ({ tokens }) => requireTokenSet(tokens),
  });
