import { useCallback } from 'react';

/** Nobody has gone further than the page's heading, or they came here by a button of a toast, which goes. */
function isFocusFree(): boolean {
  const focused = document.activeElement;
  return focused === document.body || focused?.closest('h1, .vl-toast') != null;
}

/** Lets the visitor go on typing at once, where the form is still empty. */
export const useFirstFieldFocus = () =>
  useCallback((form: HTMLElement | null) => {
    if (!form || !isFocusFree()) return;
    form.querySelector<HTMLElement>('input:placeholder-shown')?.focus();
  }, []);
