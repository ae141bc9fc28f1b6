import { useState, type ReactNode } from 'react';
import { Toaster } from './Toaster.tsx';
import { createToasts } from './toasts.ts';
import { ToastContext } from './useToast.ts';

/** Gives everything below it toasts of its own, which never replace those of the page behind. */
export function ToastProvider({ children }: { children: ReactNode }) {
  const [toasts] = useState(createToasts);
  return (
    <ToastContext value={toasts.show}>
      {children}
      <Toaster toasts={toasts} />
    </ToastContext>
  );
}
