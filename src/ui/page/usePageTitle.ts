import { useEffect } from 'react';
import { create } from 'zustand';

interface PageName {
  /** The title that the current page has set. */
  name: string;
  /**
   * What is running in the background, such as "Paused" for a recording. The title of the browser tab shows this text
   * on every page.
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
