import { useEffect, useId, useMemo, type ReactNode } from 'react';
import { Toaster } from './Toaster.tsx';
import { createToasts } from './toasts.tsx';
import { ToastContext } from './useToast.ts';

/** Gives everything below it toasts of its own, which never replace those of the page behind. */
export function ToastProvider({ children }: { children: ReactNode }) {
  const id = useId();
  const toasts = useMemo(() => createToasts(id), [id]);
  useEffect(() => toasts.dismissAll, [toasts]);
  return (
    <ToastContext value={toasts.show}>
      {children}
      <Toaster id={id} />
    </ToastContext>
  );
}
