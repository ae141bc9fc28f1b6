import { useCallback } from 'react';

/** Lets the visitor type at once, unless something else has the focus. */
export const useFirstFieldFocus = () =>
  useCallback((form: HTMLFormElement | null) => {
    if (document.activeElement === document.body)
      form?.querySelector<HTMLElement>('input:not([type=checkbox])')?.focus();
  }, []);
