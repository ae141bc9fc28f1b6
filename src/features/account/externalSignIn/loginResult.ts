import type { OAuthLoginResponse } from '#schema/vorlane/identity/v1/oauth_pb.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { requireTokenSet, type TokenSet } from '#transport/session/tokenSet.ts';

/** The answer to a sign-in with an account elsewhere: a session, or a ticket for an account that is new here. */
export type LoginResult =
  | { kind: 'tokens'; tokens: TokenSet }
  | {
      kind: 'binding';
      bindingTicket: string;
      /** What the new account must bind, "phone" for example; empty when nothing. */
      requiredBindingProvider: string;
      inviteRequired: boolean;
      expiresInSeconds: number;
    };

export function toLoginResult({ result }: OAuthLoginResponse): LoginResult {
  if (result.case === 'tokens') return { kind: 'tokens', tokens: requireTokenSet(result.value) };
  const onboarding = result.value?.ticket ? result.value : undefined;
  const { ticket, requiredBindingProvider, inviteRequired, expiresInSeconds } = requirePart(
    onboarding,
    'wechat login result',
  );
  return {
    kind: 'binding',
    bindingTicket: ticket,
    requiredBindingProvider,
    inviteRequired,
    expiresInSeconds,
  };
}
