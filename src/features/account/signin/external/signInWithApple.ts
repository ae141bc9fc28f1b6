/*
 * Signs in with Apple in up to two steps. Apple's code is exchanged first; that is enough for an
 * existing user, while a new user gets a ticket that `completeOAuthLogin` turns into an account.
 * The ticket is kept in the store, so a later attempt, for example from `AppleInvitePanel`, can go
 * straight to the second step.
 */
import { authorizeAppleSignIn } from '#features/account/externalSignIn/nativeSignIn.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { t } from '#i18n/texts.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { invitationOf } from '../invitation.ts';
import type { Login } from '../login.ts';
import { isInviteFailure, refusalTexts } from '../signInFailure.ts';
import { waitForOtherApp, openNextPage, reportSignInFailure } from '../trySignIn.ts';

/** Signs in with an Apple ID. For a new user, the service returns a ticket, with which the account is created. */
export async function signInWithApple(login: Login): Promise<void> {
  const { store, referral, isShown } = login;
  const session = useAuthStore.getState();
  try {
    const { appleTicket, newcomer } = store.getState();
    let ticket = appleTicket && appleTicket.expiresAt > Date.now() ? appleTicket.value : undefined;
    if (!ticket) {
      // The guard is made before the wait, so that Apple's code isn't used if the session has
      // changed in the meantime.
      const isSameSession = sessionGuard();
      const code = await waitForOtherApp(login, authorizeAppleSignIn);
      if (!code || !isSameSession()) return;
      const result = await session.loginWithOAuth('apple', { kind: 'authorization_code', code });
      if (!isShown()) return;
      if (result.kind === 'binding') {
        if (result.requiredBindingProvider) throw new Error(t('appleSignIn.unavailable'));
        ticket = result.bindingTicket;
        // A lifetime of 600 seconds gives a time 600,000 ms from now; from that moment on, the
        // check above ignores the ticket.
        const expiresAt = Date.now() + result.expiresInSeconds * 1000;
        // Stored before the account is created, because a refusal over the invite code must leave
        // the ticket for the next attempt.
        store.setState({ appleTicket: { value: ticket, expiresAt } });
      }
    }
    if (ticket) {
      const { inviteCode, referral: brought } = invitationOf(newcomer.inviteCode, referral);
      await session.completeOAuthLogin({ ticket, invite_code: inviteCode, referral: brought });
      store.setState({ appleTicket: undefined });
    }
    await openNextPage(login);
  } catch (failure) {
    if (!isShown()) return;
    if (isInviteFailure(failure)) store.setState({ appleNeedsInvite: true });
    // Without this, a retry would send the same invalid ticket until its stored time ran out.
    if (errorCode(failure) === 'AUTH_TICKET_INVALID') store.setState({ appleTicket: undefined });
    reportSignInFailure(login, failure, refusalTexts('appleSignIn.failed'));
  }
}
