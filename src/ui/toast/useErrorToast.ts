import { useCallback } from 'react';
import { toErrorInfo } from '#transport/failures/errorInfo.ts';
import { useToast, type ToastAction } from './useToast.ts';

/** Shows a failure and gives back what dismisses the toast. A given `message` is shown as it is. */
export type ReportFailure = (
  failure: unknown,
  fallback?: string,
  options?: { message?: string; action?: ToastAction },
) => () => void;

export function useErrorToast(): ReportFailure {
  const show = useToast();
  return useCallback(
    (failure, fallback, { message, action } = {}) => {
      const info = toErrorInfo(failure, fallback);
      const diagnostics = failure === undefined ? undefined : info.diagnostics;
      return show(message ?? info.message, 'error', { action, diagnostics });
    },
    [show],
  );
}
