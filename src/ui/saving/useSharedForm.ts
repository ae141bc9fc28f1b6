import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { useComposing } from '#ui/environment/useComposing.ts';
import { isSameValue, useFormChanges } from './formChanges.ts';
import { useReplacedTextsToast } from './useUnsavedTextToast.tsx';
import { mergeForms, type FieldMergers } from './mergeForms.ts';
import { rememberCaret } from './rememberCaret.ts';

/**
 * Returns the etag to send, if a save had to wait for other requests. `newest` and `newestEtag` are the version that is
 * known by then. If its fields have changed since the user has pressed the button, returns the older etag, so that the
 * service refuses the save. Otherwise, the save would undo a change that the user hasn't seen.
 */
export type EtagFor<Form> = (newest: Partial<Form>, newestEtag: string) => string;

/**
 * Returns the state of a form that several people may edit, and merges newer versions with the user's changes. Without
 * an `etag`, the item is new or has been deleted, and `latest` is ignored.
 */
export function useSharedForm<Form extends object>(
  latest: Form,
  etag = '',
  fieldMergers?: FieldMergers<Form>,
) {
  const showReplacedText = useReplacedTextsToast();
  const [known, setKnown] = useState({
    etag,
    stored: latest,
    form: latest,
    covered: '',
    putCaretBack: () => {},
  });
  const [isSent, setSent] = useState(false);
  const isMidWord = useComposing();
  // Merge while rendering. After an effect, a save could already have sent the new etag with the old fields.
  if (etag && known.etag !== etag && !isSent && !isMidWord)
    setKnown({
      etag,
      stored: latest,
      ...mergeForms(known.stored, known.form, latest, fieldMergers),
      putCaretBack: rememberCaret(),
    });
  const { putCaretBack } = known;
  useLayoutEffect(() => putCaretBack(), [putCaretBack]);

  const isChanged = useFormChanges(known.form, known.stored);

  const showCovered = useEffectEvent((covered: string) => showReplacedText(covered));
  useEffect(() => {
    if (known.covered) showCovered(known.covered);
  }, [known.etag, known.covered]);

  return {
    form: known.form,
    /** The version that the service has stored. */
    stored: known.stored,
    isChanged,
    change: (changes: Partial<Form>) =>
      setKnown((before) => ({ ...before, form: { ...before.form, ...changes } })),
    /**
     * Runs a save of the form, and resolves to whether it was successful. The sent fields then count as stored.
     */
    async submit(save: (etagFor: EtagFor<Form>) => Promise<boolean>): Promise<boolean> {
      setSent(true);
      const isSaved = await save((newest, newestEtag) =>
        isSameValue(newest, known.stored) ? newestEtag : known.etag,
      );
      if (isSaved) setKnown((before) => ({ ...before, stored: known.form }));
      setSent(false);
      return isSaved;
    },
  };
}
