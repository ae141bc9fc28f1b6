import { useEffect } from 'react';
import { warnBeforeUnload } from '#base/warnBeforeUnload.ts';

/** Warns a user who closes the page while something is unsaved. */
export function useUnloadWarning(isUnsaved: boolean): void {
  useEffect(() => {
    if (!isUnsaved) return undefined;
    const asking = new AbortController();
    warnBeforeUnload(asking.signal);
    return () => asking.abort();
  }, [isUnsaved]);
}
