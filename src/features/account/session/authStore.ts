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
 * Stores who is signed in, with all actions that start, change or end a session. Not made with `createSessionStore`,
 * because the actions must continue after the session that they end.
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
  // This tab was discarded or showed another site during the sign-out. It starts signed out, but its storage may still
  // hold drafts of the user.
  if (!authed && !bootstrapping) return forgetOwnRecords(userId, 'window');
  const reason = end === 'accountDeleted' ? t('errors.accountDeleted') : undefined;
  clearTokens();
  leaveSession({ userId, forget: 'window', reason });
  // Ending the session may have saved a recording of this window, so note the deletion again. The next start then
  // deletes that recording.
  if (end === 'accountDeleted') noteDeletion(userId);
});
forgetExpiredRecords();

/**
 * Returns the user's id as a decimal string. Returns undefined if no user is signed in or the account has not been
 * loaded.
 */
export function getSignedInUserId(): string | undefined {
  const { authed, user } = useAuthStore.getState();
  return authed && user ? String(user.id) : undefined;
}
