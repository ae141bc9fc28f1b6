import { useCallback, useRef } from 'react';
import { sessionGuard } from '#transport/session/generation.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useErrorToast } from './useErrorToast.ts';

/**
 * Runs `work` and resolves to true if that succeeded and the same user is still signed in. `message` replaces the
 * message of an error.
 */
export type Save = (
  work: () => Promise<unknown>,
  message?: string | ((failure: unknown) => string | undefined),
) => Promise<boolean>;

/**
 * Returns whether a save is running, and a function that starts one. Only one save runs at a time, and an error is
 * shown in a toast.
 */
export function useSaving(): { saving: boolean; save: Save } {
  const report = useErrorToast();
  const [saving, run] = useOneAtATime();
  const dismissFailure = useRef<() => void>(undefined);
  const save = useCallback<Save>(
    async (work, message) => {
      const isSameSession = sessionGuard();
      const saved = await run(async () => {
        // Close the toast of an earlier failure, because the message may soon be wrong.
        dismissFailure.current?.();
        try {
          await work();
          return isSameSession();
        } catch (failure) {
          const shownMessage = typeof message === 'function' ? message(failure) : message;
          if (isSameSession()) dismissFailure.current = report(failure, { message: shownMessage });
          return false;
        }
      });
      return saved ?? false;
    },
    [report, run],
  );
  return { saving, save };
}
