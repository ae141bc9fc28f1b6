import { create } from 'zustand';
import { t } from '#i18n/texts.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { noteDeletion } from '#transport/session/deletions.ts';
import { leaveSession } from '#transport/session/leaveSession.ts';
import { forgetExpiredRecords, forgetOwnRecords } from '#transport/session/userStorage.ts';
import {
  clearTokens,
  hasAccessToken,
  hasRestorableSession,
  windowUserId,
} from '#transport/session/tokens.ts';
import { accountActions } from './accountActions.ts';
import { type AuthStoreHandle, type AuthState, signedOut } from './authState.ts';
import { sessionBootstrap } from './bootstrap.ts';
import { signInCompletion } from './completeSignIn.ts';
import { onboardingActions } from '../user/onboardingActions.ts';
import { signInActions } from './signInActions.ts';
import { onSignOutElsewhere } from './signOutElsewhere.ts';
import { userActions } from '../user/userActions.ts';

function authActions(access: AuthStoreHandle) {
  const { reloadUser, ...ofUser } = userActions(access);
  return {
    ...ofUser,
    ...accountActions(access, ofUser.loadMe),
    ...onboardingActions(access),
    ...signInActions(signInCompletion(access, ofUser.setUser, reloadUser)),
    bootstrap: sessionBootstrap(access, ofUser.loadMe, reloadUser),
  };
}

/**
 * Who is signed in, and everything that starts, changes or ends a session. Its actions outlast the session that they
 * end, which those of a session store do not.
 */
export const useAuthStore = create<AuthState & ReturnType<typeof authActions>>()((set, get) => ({
  ...signedOut,
  ...authActions({ set, get }),
}));
onSessionReset(() => useAuthStore.setState(signedOut));

useAuthStore.setState({ authed: hasAccessToken(), bootstrapping: hasRestorableSession() });
onSignOutElsewhere((end) => {
  const { authed, bootstrapping } = useAuthStore.getState();
  const userId = windowUserId()!;
  // A tab that was put away or on another site meanwhile starts signed out, and still has its words.
  if (!authed && !bootstrapping) return forgetOwnRecords(userId, 'window');
  const reason = end === 'accountDeleted' ? t('errors.accountDeleted') : undefined;
  clearTokens();
  leaveSession({ userId, forget: 'window', reason });
  // This window may have a recording under way, which it keeps only now.
  if (end === 'accountDeleted') noteDeletion(userId);
});
forgetExpiredRecords();

/** As decimal text; nothing while nobody is signed in or the account is not loaded. */
export function getSignedInUserId(): string | undefined {
  const { authed, user } = useAuthStore.getState();
  return authed && user ? String(user.id) : undefined;
}
