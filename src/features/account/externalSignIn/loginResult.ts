import type { OAuthLoginResponse } from '#schema/vorlane/identity/v1/oauth_pb.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { requireTokenSet, type TokenSet } from '#transport/session/tokenSet.ts';

/**
 * Result of a sign-in through a provider such as WeChat: the tokens of a session, or a ticket for creating a new
 * account.
 */
export type LoginResult =
  | { kind: 'tokens'; tokens: TokenSet }
  | {
      kind: 'binding';
      bindingTicket: string;
      /** Provider that the new account must also bind, such as "phone". Empty if none is required. */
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
