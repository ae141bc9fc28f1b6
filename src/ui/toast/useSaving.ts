import { useCallback, useRef } from 'react';
import type { createSerialQueue } from '#base/createSerialQueue.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { type RunAlone, useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useErrorToast } from './useErrorToast.ts';

/**
 * Runs `work` and resolves to true if that succeeded and the same user is still signed in. `message` replaces the
 * message of an error.
 */
export type Save = (
  work: () => Promise<unknown>,
  message?: string | ((failure: unknown) => string | undefined),
) => Promise<boolean>;

/** Returns a function that saves with `run`, and shows an error in a toast. */
function useSaveWith(run: RunAlone): Save {
  const report = useErrorToast();
  const dismissFailure = useRef<() => void>(undefined);
  return useCallback<Save>(
    async (work, message) => {
      const isSameSession = sessionGuard();
      // Close the toast of an earlier failure, because the message may soon be wrong.
      dismissFailure.current?.();
      const saved = await run(async () => {
        // The user may have signed out while this save was waiting for an earlier one.
        if (!isSameSession()) return false;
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
}

/**
 * Returns whether a save is running, and a function that starts one. Only one save runs at a time, and an error is
 * shown in a toast.
 */
export function useSaving(): { saving: boolean; save: Save } {
  const [saving, run] = useOneAtATime();
  return { saving, save: useSaveWith(run) };
}

/**
 * Returns a function that saves the changes to a list one after the other. Unlike with `useSaving`, a change waits for
 * the one before it.
 */
export const useSavingInTurn = ({ inTurn }: ReturnType<typeof createSerialQueue>): Save =>
  useSaveWith(inTurn);
