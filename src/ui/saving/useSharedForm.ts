import { useEffect, useEffectEvent, useState } from 'react';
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
  const [known, setKnown] = useState({ etag, opened: latest, form: latest, covered: '' });
  if (etag && known.etag !== etag)
    setKnown({ etag, opened: latest, ...mergeForms(known.opened, known.form, latest, ownWays) });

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
    change: (changes: Partial<Form>) =>
      setKnown((before) => ({ ...before, form: { ...before.form, ...changes } })),
  };
}
