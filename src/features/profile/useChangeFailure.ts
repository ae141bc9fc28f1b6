import { useCallback } from 'react';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { conflictMessage } from './changeFailure.ts';
import { useProfileStore } from './profileStore.ts';

/**
 * Returns a function that shows why the last change to a goal or a person wasn't saved. Calling its result closes the
 * toast.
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
