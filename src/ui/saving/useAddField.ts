import { useState } from 'react';
import { sessionGuard } from '#transport/session/generation.ts';
import { useIsMounted } from '#ui/base/useIsMounted.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useUnloadWarning } from '#ui/page/useUnloadWarning.ts';
import { otherPlace, storeDraft } from './storedDraft.ts';
import { useUnsavedText } from './useUnsavedText.ts';
import { useUnsavedTextToast } from './useUnsavedTextToast.tsx';

/**
 * Manages a text field that adds items to a list. `submit` empties the field at once, so that the user can write the
 * next item while the last one is being saved.
 */
export function useAddField(add: (text: string) => Promise<boolean>) {
  const [field, setField] = useState({ value: '' });
  const [pending, setPending] = useState(0);
  const latestField = useLatest(field);
  const isMounted = useIsMounted();
  const offer = useUnsavedTextToast();
  const text = field.value.trim();
  useUnsavedText(text);
  useUnloadWarning(pending > 0);

  /** Resolves to whether the text was saved. If not, the text returns to the field, or is offered in a toast. */
  async function submit(): Promise<boolean> {
    if (!text) return false;
    const isSameSession = sessionGuard();
    const emptied = { value: '' };
    setField(emptied);
    setPending((count) => count + 1);
    const { remove } = storeDraft(text, otherPlace);
    const isAdded = await add(text);
    setPending((count) => count - 1);
    if (isAdded) {
      remove();
      return true;
    }
    if (!isSameSession()) return false;
    // If the user has written something since, the field would join the two texts.
    const isFree = isMounted() && latestField.current === emptied;
    if (isFree) {
      remove();
      setField({ value: text });
    } else offer(text, remove);
    return false;
  }

  return {
    value: field.value,
    change: (value: string) => setField({ value }),
    isBlank: text === '',
    submit,
  };
}
