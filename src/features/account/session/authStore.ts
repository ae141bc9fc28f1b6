import { create } from 'zustand';
import { onSessionReset } from '#transport/session/generation.ts';
import { leaveSession } from '#transport/session/leaveSession.ts';
import { windowToken } from '#transport/session/refreshTokens.ts';
import { sessionEnd } from '#transport/session/sessionEnd.ts';
import {
  accessTokenUserId,
  forgetTokens,
  hasAccessToken,
  hasRestorableSession,
} from '#transport/session/tokens.ts';
import { onboardingActions } from '../user/onboardingActions.ts';
import { userActions } from '../user/userActions.ts';
import { accountActions } from './accountActions.ts';
import { type AuthState, type AuthStoreHandle, signedOut } from './authState.ts';
import { sessionBootstrap } from './bootstrap.ts';
import { signInCompletion } from './completeSignIn.ts';
import { signInActions } from './signInActions.ts';

/** Runs the listener when the user of this window has signed out in another window. */
function onSignOutElsewhere(listener: (userId: number) => void): void {
  const lookUp = () => {
    const userId = accessTokenUserId();
    if (userId !== undefined && sessionEnd(userId).read()) listener(userId);
  };
  globalThis.window?.addEventListener('storage', lookUp);
  // A page in the back/forward cache gets no `storage` events, so check when the page is shown again.
  globalThis.window?.addEventListener('pageshow', lookUp);
  globalThis.document?.addEventListener('visibilitychange', lookUp);
}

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
 * Stores who is signed in, with all actions that start, change or end a session. Don't use `createSessionStore` here,
 * because it ignores what an action changes after the end of its session.
 */
export const useAuthStore = create<AuthState & ReturnType<typeof authActions>>()((set, get) => ({
  ...signedOut,
  ...authActions({ set, get }),
}));
onSessionReset(() => useAuthStore.setState(signedOut));

/** Ends the session of this window after its user has signed out in another one. */
function leaveWithOtherWindow(userId: number): void {
  // Keep the token that all windows share. This window may have been suspended, and the next user may have signed in.
  windowToken.remove();
  forgetTokens();
  leaveSession({ userId, forget: true });
}

useAuthStore.setState({ authed: hasAccessToken(), bootstrapping: hasRestorableSession() });
onSignOutElsewhere(leaveWithOtherWindow);

/**
 * Returns the user's id as a decimal string. Returns undefined if no user is signed in or the account has not been
 * loaded.
 */
export function getSignedInUserId(): string | undefined {
  const { authed, user } = useAuthStore.getState();
  return authed && user ? String(user.id) : undefined;
}
