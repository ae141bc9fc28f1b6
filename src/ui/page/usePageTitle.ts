import { useEffect } from 'react';
import { create } from 'zustand';

/** What the page that is shown calls itself. */
export const usePageNameStore = create<{ name: string }>(() => ({ name: '' }));

/** Names the page after what it shows, where its record can only say what kind of page it is. */
export function usePageTitle(name = ''): void {
  useEffect(() => {
    usePageNameStore.setState({ name });
    return () => usePageNameStore.setState({ name: '' });
  }, [name]);
}
