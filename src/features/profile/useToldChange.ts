import { sessionGuard } from '#transport/session/generation.ts';
import { useChangeFailure } from './useChangeFailure.ts';

/** Waits for a change of the profile store, and tells the user with this message if it was not saved. */
export function useToldChange(): (change: Promise<boolean>, message: string) => Promise<boolean> {
  const tellFailure = useChangeFailure();
  return async (change, message) => {
    const isSameSession = sessionGuard();
    const isSaved = await change;
    if (!isSaved && isSameSession()) tellFailure(message);
    return isSaved;
  };
}
