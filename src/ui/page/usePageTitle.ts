import { useEffect } from 'react';

/** Names the window after the page while it is shown. */
export function usePageTitle(title: string): void {
  useEffect(() => {
    const before = document.title;
    document.title = `${title} - Vorlane`;
    return () => {
      document.title = before;
    };
  }, [title]);
}
