import { sessionGuard } from '#transport/session/generation.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useProfileStore } from '../../profileStore.ts';

/** Waits for a change of the profile store, and tells the user with this message if it was not saved. */
export function useToldChange(): (change: Promise<boolean>, message: string) => Promise<boolean> {
  const report = useErrorToast();
  return async (change, message) => {
    const isSameSession = sessionGuard();
    const isSaved = await change;
    if (!isSaved && isSameSession())
      report(useProfileStore.getState().goalActionError, undefined, { message });
    return isSaved;
  };
}
