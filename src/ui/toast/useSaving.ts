import { useCallback, useRef } from 'react';
import { sessionGuard } from '#transport/session/generation.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useErrorToast } from './useErrorToast.ts';

/**
 * Tells whether it has been saved, for whoever is still signed in. A `message` takes the place of what is known of a
 * failure.
 */
export type Save = (
  work: () => Promise<unknown>,
  message?: string | ((failure: unknown) => string | undefined),
) => Promise<boolean>;

/** For a button that saves: it is busy meanwhile, never saves twice at once, and a toast tells of a failure. */
export function useSaving(): { saving: boolean; save: Save } {
  const report = useErrorToast();
  const [saving, run] = useOneAtATime();
  const dismissFailure = useRef<() => void>(undefined);
  const save = useCallback<Save>(
    async (work, message) => {
      const isSameSession = sessionGuard();
      const saved = await run(async () => {
        // Else it would still be said beside what is saved by now.
        dismissFailure.current?.();
        try {
          await work();
          return isSameSession();
        } catch (failure) {
          const told = typeof message === 'function' ? message(failure) : message;
          if (isSameSession()) dismissFailure.current = report(failure, { message: told });
          return false;
        }
      });
      return saved ?? false;
    },
    [report, run],
  );
  return { saving, save };
}
