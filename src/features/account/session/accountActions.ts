import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { accountApi } from '#features/account/api.ts';
import { t } from '#i18n/texts.ts';
import type { Leave } from '#transport/appCallbacks.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { leaveSession } from '#transport/session/leaveSession.ts';
import { sessionEnd } from '#transport/session/sessionEnd.ts';
import { accessTokenUserId, clearTokens, storeTokens } from '#transport/session/tokens.ts';
import type { TokenSet } from '#transport/session/tokenSet.ts';
import type { User } from '../user/user.ts';
import type { AuthStoreHandle } from './authState.ts';
import { addDeletedAccount } from './deletedAccounts.ts';
import { signOutAtService } from './signOutAtService.ts';
import { stopUploadRecoveries } from './uploadRecoveries.ts';

/** Ends the user's session in all windows on this device. */
function leaveDevice(leave: Omit<Leave, 'forget'>): void {
  // Read the id first, because it is part of the access token.
  const userId = accessTokenUserId();
  clearTokens();
  leaveSession({ userId, forget: true, ...leave });
  if (userId !== undefined) sessionEnd(userId).write('signedOut');
}

/** How long the page waits for the service after a sign-out before it reloads. */
const signOutWaitMs = 2000;

/** Returns the actions that change the signed-in account, sign out or delete the account. */
export function accountActions({ set }: AuthStoreHandle, loadMe: () => Promise<void>) {
  /** Sets `loading`, and applies the response when it arrives, unless the session has changed since then. */
  async function changeAccount<Result>(
    request: Promise<Result>,
    apply: (result: Result) => unknown,
  ): Promise<void> {
    const isSameSession = sessionGuard();
    set({ loading: true });
    try {
      const result = await request;
      if (isSameSession()) await apply(result);
    } finally {
      if (isSameSession()) set({ loading: false });
    }
  }

  /** Returns an action that binds or unbinds a sign-in method. */
  const bindingAction =
    <Inputs extends unknown[]>(call: (...inputs: Inputs) => Promise<User>) =>
    async (...inputs: Inputs): Promise<void> => {
      const isSameSession = sessionGuard();
      try {
        const user = await call(...inputs);
        if (isSameSession()) set({ user });
      } catch (failure) {
        // The change may have succeeded although its response was lost, so load the account again.
        if (isSameSession()) void loadMe();
        throw failure;
      }
    };

  function storeNewTokens(tokens: TokenSet): void {
    storeTokens(tokens);
    set({ authed: true });
  }

  return {
    setPassword: (input: { newPassword: string }) =>
      changeAccount(accountApi.setPassword(input), storeNewTokens),
    changePassword: (input: { currentPassword: string; newPassword: string }) =>
      changeAccount(accountApi.changePassword(input), storeNewTokens),
    updateAvatar: (picture: Blob) =>
      changeAccount(accountApi.updateMyAvatar(picture), (user) => set({ user })),

    bindEmail: bindingAction(accountApi.bindEmail),
    bindPhone: bindingAction(accountApi.bindPhone),
    bindWechat: bindingAction(accountApi.bindWechat),
    bindOAuthIdentity: bindingAction(accountApi.bindOAuthIdentity),
    unbindOAuthIdentity: bindingAction(accountApi.unbindOAuthIdentity),

    async signOut(returnTo?: string): Promise<void> {
      // Send the request while the tokens still exist.
      const ended = signOutAtService();
      const stopped = stopUploadRecoveries();
      leaveDevice({
        returnTo,
        until: Promise.all([stopped, withSoftTimeout(ended, signOutWaitMs)]),
      });
      await Promise.all([ended, stopped]);
    },

    async deleteMe(): Promise<void> {
      const userId = accessTokenUserId();
      const deletion = accountApi.deleteMe().then(() => {
        if (userId !== undefined) addDeletedAccount(userId);
      });
      await changeAccount(deletion, () => leaveDevice({ reason: t('errors.accountDeleted') }));
    },
  };
}
