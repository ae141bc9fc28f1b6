import { growingDelay } from '#base/growingDelay.ts';
import { abortableDelay } from '#base/abortable.ts';
import { accountApi } from '#features/account/api.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { sessionFlight } from '#transport/session/sessionFlight.ts';
import { startUploadRecoveries } from './uploadRecoveries.ts';
import type { AuthAccess } from './authState.ts';
import type { DeclaredProfile, User } from './user.ts';

const reloads = 5;

/** Loading the signed-in user, and changing it. */
export function userActions({ set, get }: AuthAccess) {
  /** Changes when an update begins and when it ends: a user loaded before or during it must not replace its result. */
  let updates = 0;

  function setUser(user: User | null): void {
    set({ user });
    if (user) startUploadRecoveries(user.id);
  }

  const loadMe = sessionFlight(async (): Promise<void> => {
    const isSameSession = sessionGuard();
    const updatesBefore = updates;
    const isCurrent = () => isSameSession() && updates === updatesBefore;
    set({ loading: true, error: undefined });
    try {
      const user = await accountApi.getMe();
      if (!isCurrent()) return;
      set({ authed: true, loading: false });
      setUser(user);
    } catch (failure) {
      if (isCurrent()) set({ loading: false, error: failure });
    }
  });

  /** Loads the user again a few times, ever more patiently, while the session has none. */
  async function reloadUser(): Promise<void> {
    const isSameSession = sessionGuard();
    for (let reload = 0; reload < reloads; reload += 1) {
      await abortableDelay(growingDelay(reload, 3000));
      if (!isSameSession() || !get().authed || get().user) return;
      await loadMe();
    }
  }

  async function updateMe(changes: {
    username?: string;
    declared_profile?: DeclaredProfile;
  }): Promise<void> {
    updates += 1;
    const update = updates;
    const isSameSession = sessionGuard();
    const isNewest = () => isSameSession() && updates === update;
    set({ loading: true });
    try {
      const user = await accountApi.updateMe(changes);
      if (isNewest()) set({ user });
    } finally {
      if (isNewest()) set({ loading: false });
      if (updates === update) updates += 1;
    }
  }

  return { setUser, loadMe, reloadUser, updateMe };
}
