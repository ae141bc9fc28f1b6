import { useRef } from 'react';
import { sessionGuard } from '#transport/session/generation.ts';
import { useChangeFailure } from './useChangeFailure.ts';

/** Waits for a change of the profile store, and tells the user with this message if it was not saved. */
export function useChangeWithErrorToast(): (
  change: Promise<boolean>,
  message: string,
) => Promise<boolean> {
  const tellFailure = useChangeFailure();
  const dismissFailure = useRef<() => void>(undefined);
  return async (change, message) => {
    const isSameSession = sessionGuard();
    dismissFailure.current?.();
    const isSaved = await change;
    if (!isSaved && isSameSession()) dismissFailure.current = tellFailure(message);
    return isSaved;
  };
}
