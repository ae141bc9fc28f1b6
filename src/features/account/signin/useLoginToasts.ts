import { useMemo, useRef } from 'react';
import { type ReportFailure, useErrorToast } from '#ui/toast/useErrorToast.ts';
import { type ShowToast, useToast } from '#ui/toast/useToast.ts';

/**
 * Returns functions that show a toast or remove the last toast. A new attempt removes the error of the previous
 * attempt.
 */
export function useLoginToasts() {
  const show = useToast();
  const report = useErrorToast();
  const dismissLast = useRef(() => {});
  return useMemo(() => {
    const rememberDismiss = (dismiss: () => void) => (dismissLast.current = dismiss);
    const showToast: ShowToast = (...toast) => rememberDismiss(show(...toast));
    const reportFailure: ReportFailure = (...failure) => rememberDismiss(report(...failure));
    return { showToast, reportFailure, dismissToast: () => dismissLast.current() };
  }, [show, report]);
}
