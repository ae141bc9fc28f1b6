import { useEffect } from 'react';
import { askToStay } from '#base/askToStay.ts';

/** Asks whoever closes the page with something unsaved to stay. */
export function useUnsavedQuestion(isUnsaved: boolean): void {
  useEffect(() => {
    if (!isUnsaved) return undefined;
    const asking = new AbortController();
    askToStay(asking.signal);
    return () => asking.abort();
  }, [isUnsaved]);
}
