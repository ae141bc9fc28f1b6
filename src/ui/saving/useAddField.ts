import { useState } from 'react';
import { withUnloadWarning } from '#base/warnBeforeUnload.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useIsMounted } from '#ui/base/useIsMounted.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useUnsavedText } from './useUnsavedText.ts';
import { useUnsavedTextToast } from './useUnsavedTextToast.tsx';

/**
 * Manages a text field that adds items to a list. `submit` empties the field at once, so that the user can write the
 * next item while the last one is being saved.
 */
export function useAddField(add: (text: string) => Promise<boolean>) {
  const [value, change] = useState('');
  const latestValue = useLatest(value);
  const isMounted = useIsMounted();
  const offer = useUnsavedTextToast();
  const text = value.trim();
  useUnsavedText(text);

  /** Resolves to whether the text was saved. If not, the text returns to the field, or is offered in a toast. */
  async function submit(): Promise<boolean> {
    if (!text) return false;
    const isSameSession = sessionGuard();
    change('');
    // Several items may be waiting for an earlier one, and would be lost with the page.
    const isAdded = await withUnloadWarning(() => add(text));
    // After a sign-out, the next user must not see the text.
    if (isAdded || !isSameSession()) return isAdded;
    if (isMounted() && latestValue.current === '') change(text);
    else offer(text);
    return false;
  }

  return { value, change, isBlank: text === '', submit };
}
