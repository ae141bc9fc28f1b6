import { useEffect } from 'react';
import { singleFlight } from '#base/singleFlight.ts';
import { adminAccessApi } from '#models/admin/api.ts';
import type { AdminAccessRecord } from '#models/admin/access.ts';
import { isForbiddenError } from '#transport/failures/errors.ts';
import { readImpersonationSession } from '#transport/session/impersonation.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';

interface AdminAccessState {
  /** What the user may administer; null when that is nothing, or not known. */
  access: AdminAccessRecord | null;
  loading: boolean;
  loaded: boolean;
  failed: boolean;
}

/** What the organizer of a broadcast may do as an administrator. */
export const useBroadcastAdminAccessStore = createSessionStore(
  (): AdminAccessState => ({ access: null, loading: false, loaded: false, failed: false }),
  (set) => {
    const ask = singleFlight(async (): Promise<void> => {
      set({ loading: true, failed: false });
      try {
        set({ access: await adminAccessApi.getMyAdminAccess() });
      } catch (failure) {
        set({ failed: true });
        // Any other failure says nothing about what the user may do.
        if (isForbiddenError(failure)) set({ access: null });
      }
      set({ loading: false, loaded: true });
    });

    return {
      async load(): Promise<void> {
        // Whoever acts as somebody else has no rights beyond theirs.
        if (readImpersonationSession()) set({ access: null, loaded: true });
        else await ask();
      },
    };
  },
);

/** Whether the signed-in user holds a permission of administrators. Another one may take it away meanwhile. */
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
