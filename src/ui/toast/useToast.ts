import { createContext, useContext, type ReactNode } from 'react';

export type ToastKind = 'success' | 'error' | 'info' | 'warning' | 'loading';

export interface ToastAction {
  label: string;
  icon?: ReactNode;
  /** If this function returns a promise, the toast stays until the promise has settled. */
  onClick: () => unknown;
}

export interface ToastOptions {
  /** Keeps the toast until the user closes it. Later toasts don't replace a persistent one. */
  persistent?: boolean;
  /** Shows a persistent toast in front of the others, because the user needs this message to continue. */
  urgent?: boolean;
  action?: ToastAction;
  /**
   * Called when the toast closes, except when the function returned by `ShowToast` has closed it, or when a later toast
   * replaces it.
   */
  onClose?: () => void;
  /** Details about an error, which the user can copy into a report. */
  diagnostics?: string;
  className?: string;
}

/** Shows a toast. Returns a function that closes the toast. */
export type ShowToast = (message: ReactNode, kind: ToastKind, options?: ToastOptions) => () => void;

export const ToastContext = createContext<ShowToast>((message, kind) => {
  console.warn(`[toast] no provider shows this ${kind}:`, message);
  return () => {};
});

export const useToast = (): ShowToast => useContext(ToastContext);
