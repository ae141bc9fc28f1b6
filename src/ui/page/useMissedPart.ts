import { useEffect, useEffectEvent } from 'react';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';

interface OpenedPart {
  /** Whether the user has opened the part. */
  open?: boolean;
  /** The error with which loading the part failed. */
  failure?: unknown;
  onClose?: () => void;
}

/** Closes a part whose code can't be loaded, and says why. Otherwise, the page would wait for an invisible form. */
export function useMissedPart({ open = false, failure, onClose }: OpenedPart): void {
  const report = useErrorToast();
  const isMissed = open && failure !== undefined;
  const close = useEffectEvent(() => {
    report(failure);
    onClose?.();
  });
  useEffect(() => {
    if (isMissed) close();
  }, [isMissed]);
}
