import { useCallback } from 'react';
import { toErrorInfo } from '#transport/failures/errorInfo.ts';
import { useToast, type ToastAction } from './useToast.ts';

interface TellingFailure {
  /** Shown where nothing closer is known of the failure. */
  fallback?: string;
  /** Shown whatever is known of it. */
  message?: string;
  action?: ToastAction;
  /** Stays until it is dismissed. */
  persistent?: boolean;
}

/** Shows a failure and returns what dismisses the toast. */
export type ReportFailure = (failure: unknown, options?: TellingFailure) => () => void;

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
