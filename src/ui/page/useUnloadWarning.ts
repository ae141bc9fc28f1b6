import { useEffect } from 'react';
import { warnBeforeUnload } from '#base/warnBeforeUnload.ts';

/** Asks whoever closes the page with something unsaved to stay. */
export function useUnloadWarning(isUnsaved: boolean): void {
  useEffect(() => {
    if (!isUnsaved) return undefined;
    const asking = new AbortController();
    warnBeforeUnload(asking.signal);
    return () => asking.abort();
  }, [isUnsaved]);
}
