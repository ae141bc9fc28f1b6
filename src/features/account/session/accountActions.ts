import { t } from '#i18n/texts.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { accountApi } from '#features/account/api.ts';
import type { Leave } from '#transport/appCallbacks.ts';
import { dropDeletion, noteDeletion } from '#transport/session/deletions.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { isImpersonating } from '#transport/session/impersonation.ts';
import { leaveSession } from '#transport/session/leaveSession.ts';
import { refreshAccessToken } from '#transport/session/refresh.ts';
import { clearImpersonation } from '#transport/session/storedImpersonation.ts';
import type { TokenSet } from '#transport/session/tokenSet.ts';
import {
  accessTokenUserId,
  clearTokens,
  getRefreshToken,
  storeTokens,
} from '#transport/session/tokens.ts';
import { type SessionEnd, sessionEnd } from '#transport/session/sessionEnd.ts';
import { stopUploadRecoveries } from './uploadRecoveries.ts';
import type { AuthStoreHandle } from './authState.ts';
import { signOutAtService } from './pendingSignOuts.ts';
import type { User } from '../user/user.ts';

/** The user leaves this device, in all of their windows. */
function leaveDevice(end: SessionEnd, leave: Omit<Leave, 'forget'>): void {
  const userId = accessTokenUserId();
  clearTokens();
  leaveSession({ userId, forget: 'device', ...leave });
  if (userId === undefined) return;
  sessionEnd(userId).write(end);
  if (end === 'accountDeleted') noteDeletion(userId);
  else dropDeletion(userId);
}

/** Nobody waits longer for a service that does not answer to a farewell. */
const farewellTimeMs = 2000;

/** Changing the signed-in account, and leaving it. */
export function accountActions({ set }: AuthStoreHandle, loadMe: () => Promise<void>) {
  /** Runs a change that the user waits for. Its outcome counts only in the session that asked for it. */
  async function change<Result>(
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

  /** A binding shows its own progress and failure; the store only takes over the user. */
  const bindBy =
    <Inputs extends unknown[]>(call: (...inputs: Inputs) => Promise<User>) =>
    async (...inputs: Inputs): Promise<void> => {
      const isSameSession = sessionGuard();
      try {
        const user = await call(...inputs);
        if (isSameSession()) set({ user });
      } catch (failure) {
        // Only the answer may have got lost: then the account shows what has come of it.
        if (isSameSession()) void loadMe();
        throw failure;
      }
    };

  function goOnWith(tokens: TokenSet): void {
    // They belong to the user as whom an administrator acts, whose own session goes on.
    if (isImpersonating()) return;
    storeTokens(tokens);
    set({ authed: true });
  }

  return {
    setPassword: (input: { newPassword: string }) =>
      change(accountApi.setPassword(input), goOnWith),
    changePassword: (input: { currentPassword: string; newPassword: string }) =>
      change(accountApi.changePassword(input), goOnWith),
    updateAvatar: (picture: Blob) =>
      change(accountApi.updateMyAvatar(picture), (user) => set({ user })),

    bindEmail: bindBy(accountApi.bindEmail),
    bindPhone: bindBy(accountApi.bindPhone),
    bindWechat: bindBy(accountApi.bindWechat),
    bindOAuthIdentity: bindBy(accountApi.bindOAuthIdentity),
    unbindOAuthIdentity: bindBy(accountApi.unbindOAuthIdentity),

    async signOut(returnTo?: string): Promise<void> {
      // Who acts as another user signs out as themselves.
      clearImpersonation();
      // The service must hear of it while the tokens are still there.
      const { deleted, ended } = signOutAtService();
      const stopped = stopUploadRecoveries();
      leaveDevice('signedOut', {
        returnTo,
        until: Promise.all([stopped, withSoftTimeout(deleted, farewellTimeMs)]),
      });
      await Promise.all([ended, stopped]);
    },

    async deleteMe(): Promise<void> {
      // Only the owner of an account deletes it.
      if (isImpersonating()) throw new Error('The account belongs to another user');
      const isSameSession = sessionGuard();
      const requestDeletion = async (): Promise<void> => {
        // A renewal on the way would prove that the account is still there.
        await refreshAccessToken();
        const userId = accessTokenUserId();
        if (userId !== undefined) noteDeletion(userId, { token: getRefreshToken() });
        await accountApi.deleteMe().catch(async (failure: unknown) => {
          // Only the answer may have got lost: the service says so when the account is gone.
          if (isSameSession()) await refreshAccessToken().catch(() => {});
          if (isSameSession()) throw failure;
        });
      };
      await change(requestDeletion(), () =>
        leaveDevice('accountDeleted', { reason: t('errors.accountDeleted') }),
      );
    },
  };
}
