import { useEffect } from 'react';
import { create } from 'zustand';

interface PageName {
  /** What the page that is shown calls itself. */
  name: string;
  /** What goes on whichever page is shown, and is to be seen from other tabs. */
  activity: string;
}

export const usePageNameStore = create<PageName>(() => ({ name: '', activity: '' }));

/** Names the page after what it shows, where its record can only say what kind of page it is. */
export function usePageTitle(name = ''): void {
  useEffect(() => {
    usePageNameStore.setState({ name });
    return () => usePageNameStore.setState({ name: '' });
  }, [name]);
}
