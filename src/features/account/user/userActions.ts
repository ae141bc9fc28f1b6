import { abortableDelay } from '#base/abortable.ts';
import { backoffDelay } from '#base/backoffDelay.ts';
import { accountApi } from '#features/account/api.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { sessionFlight } from '#transport/session/sessionFlight.ts';
import type { AuthStoreHandle } from '../session/authState.ts';
import { startUploadRecoveries } from '../session/uploadRecoveries.ts';
import type { DeclaredProfile, User } from './user.ts';

const mostReloads = 5;

/** Returns the actions that load and change the signed-in user. */
export function userActions({ set, get }: AuthStoreHandle) {
  let newestUpdate = 0;

  function setUser(user: User | null): void {
    set({ user });
    if (user) startUploadRecoveries(user.id);
  }

  const loadMe = sessionFlight(async (): Promise<void> => {
    const isSameSession = sessionGuard();
    const userBefore = get().user;
    set({ loading: true, error: undefined });
    try {
      const user = await accountApi.getMe();
      if (!isSameSession()) return;
      set({ authed: true, loading: false });
      // If the user has changed during the request, this response is outdated.
      if (get().user !== userBefore) return;
      // `setUser` would resume the uploads again, so call it only for the first response.
      if (userBefore) set({ user });
      else setUser(user);
    } catch (failure) {
      if (isSameSession()) set({ loading: false, error: failure });
    }
  });

  /** Tries to load the user a few times, with growing delays, until the user is loaded. */
  async function reloadUser(): Promise<void> {
    const isSameSession = sessionGuard();
    for (let reload = 0; reload < mostReloads; reload += 1) {
      await abortableDelay(backoffDelay(reload, 3000));
      if (!isSameSession() || !get().authed || get().user) return;
      await loadMe();
    }
  }

  async function updateMe(changes: {
    username?: string;
    declared_profile?: DeclaredProfile;
  }): Promise<void> {
    newestUpdate += 1;
    const update = newestUpdate;
    const isSameSession = sessionGuard();
    const isNewest = () => isSameSession() && newestUpdate === update;
    set({ loading: true });
    try {
      const user = await accountApi.updateMe(changes);
      if (isNewest()) set({ user });
    } finally {
      if (isNewest()) set({ loading: false });
    }
  }

  return { setUser, loadMe, reloadUser, updateMe };
}
