import { useSyncExternalStore } from 'react';

let isComposing = false;

function subscribe(changed: () => void): () => void {
  const listening = new AbortController();
  const options = { capture: true, signal: listening.signal };
  const noteComposition = ({ type }: Event) => {
    isComposing = type === 'compositionstart';
    changed();
  };
  // If a field is removed while the user composes a word, browsers may fire neither `compositionend` nor `focusout`. So
  // `focusin` ends the word, too.
  for (const type of ['compositionstart', 'compositionend', 'focusout', 'focusin'])
    document.addEventListener(type, noteComposition, options);
  return () => listening.abort();
}

/**
 * Whether the user is composing a word with an input method. If the text of the field changed now, the word would be
 * broken.
 */
export const useComposing = (): boolean => useSyncExternalStore(subscribe, () => isComposing);
