import { useRef } from 'react';
import { useChangeFailure } from './useChangeFailure.ts';

/**
 * Returns a function that waits for a change in the profile store. If the change wasn't saved, a toast shows the
 * reason, or `message` if the reason is unknown.
 */
export function useChangeWithErrorToast(): (
  change: Promise<boolean>,
  message: string,
) => Promise<boolean> {
  const showFailure = useChangeFailure();
  const dismissFailure = useRef<() => void>(undefined);
  return async (change, message) => {
    dismissFailure.current?.();
    const isSaved = await change;
    if (!isSaved) dismissFailure.current = showFailure(message);
    return isSaved;
  };
}
