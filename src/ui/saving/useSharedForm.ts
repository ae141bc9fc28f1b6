import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { commonLines } from '#base/commonLines.ts';
import { useComposing } from '#ui/environment/useComposing.ts';
import { useFormChanges } from './formChanges.ts';
import { useOthersWords } from './useUnsavedTextToast.tsx';
import { mergeForms, type FieldMergers } from './mergeForms.ts';

/** Returns the new index of a place in a text after another user has changed the lines around it. */
function placeAfter(before: string, after: string, place: number): number {
  const above = before.slice(0, place).split('\n');
  const lines = after.split('\n');
  const kept = commonLines(before.split('\n'), lines).find(([old]) => old === above.length - 1);
  if (!kept) return Math.min(place, after.length);
  return [...lines.slice(0, kept[1]), above.at(-1)].join('\n').length;
}

/**
 * Remembers the position of the caret. Returns a function that restores the position after the text around it has
 * changed.
 */
function noteCaret(): () => void {
  const field = document.activeElement;
  if (!(field instanceof HTMLTextAreaElement)) return () => {};
  const { value, selectionStart, selectionEnd } = field;
  return () => {
    if (field.value === value || document.activeElement !== field) return;
    const placeOf = (place: number) => placeAfter(value, field.value, place);
    field.setSelectionRange(placeOf(selectionStart), placeOf(selectionEnd));
  };
}

/**
 * Returns the state of a form that several people may edit, and merges newer versions with the user's changes. Without
 * an `etag`, the item is new or has been deleted, and `latest` is ignored.
 */
export function useSharedForm<Form extends object>(
  latest: Form,
  etag = '',
  fieldMergers?: FieldMergers<Form>,
) {
  const showOthers = useOthersWords();
  const [known, setKnown] = useState({
    etag,
    opened: latest,
    form: latest,
    covered: '',
    putCaretBack: () => {},
  });
  const [isSent, setSent] = useState(false);
  const isMidWord = useComposing();
  if (etag && known.etag !== etag && !isSent && !isMidWord)
    setKnown({
      etag,
      opened: latest,
      ...mergeForms(known.opened, known.form, latest, fieldMergers),
      putCaretBack: noteCaret(),
    });
  const { putCaretBack } = known;
  useLayoutEffect(() => putCaretBack(), [putCaretBack]);

  const isChanged = useFormChanges(known.form, known.opened);

  const showCovered = useEffectEvent((covered: string) => showOthers(covered));
  useEffect(() => {
    if (known.covered) showCovered(known.covered);
  }, [known.etag, known.covered]);

  return {
    form: known.form,
    /** The version that the service has stored. */
    opened: known.opened,
    isChanged,
    /**
     * Must be called with each save. After a successful save, the sent form counts as stored. Resolves to whether the
     * save was successful.
     */
    async follow(saved: Promise<boolean>): Promise<boolean> {
      setSent(true);
      const isSaved = await saved;
      if (isSaved) setKnown((before) => ({ ...before, opened: known.form }));
      setSent(false);
      return isSaved;
    },
    change: (changes: Partial<Form>) =>
      setKnown((before) => ({ ...before, form: { ...before.form, ...changes } })),
  };
}
