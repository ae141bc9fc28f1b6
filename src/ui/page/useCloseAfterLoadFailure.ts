import { useEffect, useEffectEvent } from 'react';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import type { StandInProps } from './lazyPart.tsx';

interface OpenedPart extends StandInProps {
  /** Whether the user has opened the part. */
  open?: boolean;
  onClose?: () => void;
}

/**
 * Closes a part whose code can't be loaded, and says why. Otherwise, the page would wait for an invisible form. When the
 * user opens the part again, its code is requested again.
 */
export function useCloseAfterLoadFailure({
  open = false,
  failure,
  onRetry,
  onClose,
}: OpenedPart): void {
  const report = useErrorToast();
  const isMissed = open && failure !== undefined;
  const retry = useEffectEvent(() => {
    if (isMissed) void onRetry();
  });
  const close = useEffectEvent(() => {
    if (!isMissed) return;
    report(failure);
    onClose?.();
  });
  useEffect(() => retry(), [open]);
  useEffect(() => close(), [failure]);
}
