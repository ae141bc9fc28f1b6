import { createContext, useContext, type ReactNode } from 'react';

export type ToastKind = 'success' | 'error' | 'info' | 'warning' | 'loading';

export interface ToastAction {
  label: string;
  icon?: ReactNode;
  /** The toast stays until the promise settles. */
  onClick: () => unknown;
}

export interface ToastOptions {
  /** Stays until it is dismissed; later toasts do not replace it. */
  persistent?: boolean;
  /** Persistent, and not to wait behind others: what the user does next depends on it. */
  urgent?: boolean;
  action?: ToastAction;
  /** The user has closed it, or its action has ended well. */
  onClose?: () => void;
  /** What the user can copy for whoever looks into a failure. */
  diagnostics?: string;
  className?: string;
}

/** Shows a toast and returns what dismisses it. */
export type ShowToast = (message: ReactNode, kind: ToastKind, options?: ToastOptions) => () => void;

export const ToastContext = createContext<ShowToast>((message, kind) => {
  console.warn(`[toast] no provider shows this ${kind}:`, message);
  return () => {};
});

export const useToast = (): ShowToast => useContext(ToastContext);
