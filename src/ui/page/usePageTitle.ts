import { useEffect } from 'react';
import { create } from 'zustand';

interface PageName {
  /** The title that the current page has set. */
  name: string;
  /**
   * What is running in the background, so that the user sees it in the title of the browser tab. The same on all pages.
   */
  activity: string;
}

export const usePageNameStore = create<PageName>(() => ({ name: '', activity: '' }));

/**
 * Sets the title of the page to the name of its content. Without a name, the title only says what kind of page this is.
 */
export function usePageTitle(name = ''): void {
  useEffect(() => {
    usePageNameStore.setState({ name });
    return () => usePageNameStore.setState({ name: '' });
  }, [name]);
}
