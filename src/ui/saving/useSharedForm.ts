import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { commonLines } from '#base/commonLines.ts';
import { useComposing } from '#ui/environment/useComposing.ts';
import { useFormChanges } from './formChanges.ts';
import { useOthersWords } from './useUnsavedTextToast.tsx';
import { mergeForms, type FieldMergers } from './mergeForms.ts';

/** Where a place in a text is after others have changed the lines around it. */
function placeAfter(before: string, after: string, place: number): number {
  const above = before.slice(0, place).split('\n');
  const lines = after.split('\n');
  const kept = commonLines(before.split('\n'), lines).find(([old]) => old === above.length - 1);
  if (!kept) return Math.min(place, after.length);
  return [...lines.slice(0, kept[1]), above.at(-1)].join('\n').length;
}

/** Notes where somebody writes. What it returns puts them back there, once the text has changed around them. */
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
 * A form for something that others may change meanwhile. A newer version of it takes nothing from what was typed, and
 * what others have written in the same place is shown to the user. Without an `etag` it is new, or gone, and the form
 * stays as it is.
 */
export function useSharedForm<Form extends object>(
  latest: Form,
  etag = '',
  ownWays?: FieldMergers<Form>,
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
      ...mergeForms(known.opened, known.form, latest, ownWays),
      putCaretBack: noteCaret(),
    });
  const { putCaretBack } = known;
  useLayoutEffect(() => putCaretBack(), [putCaretBack]);

  const isChanged = useFormChanges(known.form, known.opened);

  const tellCovered = useEffectEvent((covered: string) => showOthers(covered));
  useEffect(() => {
    if (known.covered) tellCovered(known.covered);
  }, [known.etag, known.covered]);

  return {
    form: known.form,
    /** As others know it. */
    opened: known.opened,
    isChanged,
    /**
     * Takes whether it is saved, and gives it back. What was sent is known to others then, in whatever way the service
     * writes it.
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
