import { useCallback } from 'react';
import { toErrorInfo } from '#transport/failures/errorInfo.ts';
import { useToast, type ToastAction } from './useToast.ts';

interface ErrorToastOptions {
  /** The message if the error gives no more precise one. */
  fallback?: string;
  /** Always replaces the message of the error. */
  message?: string;
  action?: ToastAction;
  /** Keeps the toast until the user closes it. */
  persistent?: boolean;
}

/** Shows an error in a toast. Returns a function that closes the toast. */
export type ReportFailure = (failure: unknown, options?: ErrorToastOptions) => () => void;

export function useErrorToast(): ReportFailure {
  const show = useToast();
  return useCallback(
    (failure, { fallback, message, ...options } = {}) => {
      const info = toErrorInfo(failure, fallback);
      const diagnostics = failure === undefined ? undefined : info.diagnostics;
      return show(message ?? info.message, 'error', { ...options, diagnostics });
    },
    [show],
  );
}
