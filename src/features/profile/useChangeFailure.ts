import { useCallback } from 'react';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { conflictMessage } from './changeFailure.ts';
import { useProfileStore } from './profileStore.ts';

/**
 * Tells why the last change of a goal or a person was not saved; with this message where nothing closer is known.
 * Returns what dismisses it.
 */
export function useChangeFailure(): (message: string) => () => void {
  const report = useErrorToast();
  return useCallback(
    (message) => {
      const failure = useProfileStore.getState().goalActionError;
      return report(failure, { message: conflictMessage(failure) ?? message });
    },
    [report],
  );
}
