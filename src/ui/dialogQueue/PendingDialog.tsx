import { useEffectEvent, useLayoutEffect } from 'react';
import { registerPendingDialog } from './registerPendingDialog.ts';

interface PendingDialogProps {
  open?: boolean;
  onClose: () => void;
  /** Why it will not come for now. */
  failure?: unknown;
  /** What is typed meanwhile goes into it: only where nobody asks for a window but to type into it. */
  takesKeys?: boolean;
}

/** Stands for a window or a menu until its code has loaded: it counts as open. */
export function PendingDialog({
  open = true,
  onClose,
  failure,
  takesKeys = false,
}: PendingDialogProps): null {
  const isComing = open && failure === undefined;
  const close = useEffectEvent(onClose);
  useLayoutEffect(
    () => (isComing ? registerPendingDialog(() => close(), takesKeys) : undefined),
    [isComing, takesKeys],
  );
  return null;
}
