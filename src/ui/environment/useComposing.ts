import { useSyncExternalStore } from 'react';

let isComposing = false;

function subscribe(changed: () => void): () => void {
  const listening = new AbortController();
  const options = { capture: true, signal: listening.signal };
  const note = ({ type }: Event) => {
    isComposing = type === 'compositionstart';
    changed();
  };
  // A field that goes away in the middle of a word ends nothing but its focus, and in some browsers not even that.
  for (const type of ['compositionstart', 'compositionend', 'focusout', 'focusin'])
    document.addEventListener(type, note, options);
  return () => listening.abort();
}

/** Whether an input method is in the middle of a word: it would be torn where somebody else changes its text. */
export const useComposing = (): boolean => useSyncExternalStore(subscribe, () => isComposing);
