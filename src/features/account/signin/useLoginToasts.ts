import { useMemo, useRef } from 'react';
import { type ReportFailure, useErrorToast } from '#ui/toast/useErrorToast.ts';
import { type ShowToast, useToast } from '#ui/toast/useToast.ts';

/** What the sign-in page says, and a way to take back the last of it: it no longer holds once the visitor tries again. */
export function useLoginToasts() {
  const show = useToast();
  const report = useErrorToast();
  const takeBack = useRef(() => {});
  return useMemo(() => {
    const keep = (dismiss: () => void) => (takeBack.current = dismiss);
    const showToast: ShowToast = (...said) => keep(show(...said));
    const reportFailure: ReportFailure = (...failed) => keep(report(...failed));
    return { showToast, reportFailure, takeBackToast: () => takeBack.current() };
  }, [show, report]);
}
