import { useEffect } from 'react';
import { singleFlight } from '#base/singleFlight.ts';
import type { AdminAccessRecord } from '#models/admin/access.ts';
import { adminAccessApi } from '#models/admin/api.ts';
import { isForbiddenError } from '#transport/failures/errors.ts';
import { readImpersonationSession } from '#transport/session/impersonation.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';

interface AdminAccessState {
  /** Null if the user has no administrator rights, or if the rights haven't been loaded. */
  access: AdminAccessRecord | null;
  loading: boolean;
  loaded: boolean;
  failed: boolean;
}

/** The administrator rights of the user who organizes the broadcast. */
export const useBroadcastAdminAccessStore = createSessionStore(
  (): AdminAccessState => ({ access: null, loading: false, loaded: false, failed: false }),
  (set) => {
    const ask = singleFlight(async (): Promise<void> => {
      set({ loading: true, failed: false });
      try {
        set({ access: await adminAccessApi.getMyAdminAccess() });
      } catch (failure) {
        set({ failed: true });
        // Keep the rights after other errors, such as a lost connection.
        if (isForbiddenError(failure)) set({ access: null });
      }
      set({ loading: false, loaded: true });
    });

    return {
      async load(): Promise<void> {
        // An administrator who acts as another user has only the rights of that user.
        if (readImpersonationSession()) set({ access: null, loaded: true });
        else await ask();
      },
    };
  },
);

/** Whether the signed-in user has the administrator permission `code`. */
export function useBroadcastAdminPermission(code: string, userId?: number): boolean {
  const access = useBroadcastAdminAccessStore((store) => store.access);
  const load = useBroadcastAdminAccessStore((store) => store.load);
  useEffect(() => {
    if (userId === undefined) return undefined;
    void load();
    window.addEventListener('vorlane:permissions-stale', load);
    return () => window.removeEventListener('vorlane:permissions-stale', load);
  }, [userId, load]);
  return Boolean(
    access?.canAccess &&
    !access.suspended &&
    (access.superAdmin || access.permissions.includes(code)),
  );
}
