import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { noteCaret } from './caretPlace.ts';
import { useFormChanges } from './formChanges.ts';
import { useOthersWords } from './useKeptWords.tsx';
import { mergeForms, type OwnWays } from './mergeForms.ts';

/**
 * A form for something that others may change meanwhile. A newer version of it takes nothing from what was typed, and
 * what others have written in the same place is shown to the user. Without an `etag` it is new, or gone, and the form
 * stays as it is.
 */
export function useSharedForm<Form extends object>(
  latest: Form,
  etag = '',
  ownWays?: OwnWays<Form>,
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
  if (etag && known.etag !== etag && !isSent)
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
