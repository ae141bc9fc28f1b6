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

interface FormVersions<Form> {
  /** The newest version that is merged into `form`. */
  etag: string;
  /** The fields as the service has stored them. */
  stored: Form;
  /** The fields as the user sees them. */
  form: Form;
  /** Text of other users that the last merge has replaced with the user's own. */
  replacedText: string;
  /** Restores the position of the caret after the last merge. */
  putCaretBack: () => void;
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
  const showReplacedText = useReplacedTextsToast();
  const [versions, setVersions] = useState<FormVersions<Form>>({
    etag,
    stored: latest,
    form: latest,
    replacedText: '',
    putCaretBack: () => {},
  });
  const { stored, form, replacedText, putCaretBack } = versions;
  const [isSaving, setSaving] = useState(false);
  const isComposing = useComposing();
  const isNewVersion = etag !== '' && etag !== versions.etag;
  // Merge while rendering. After an effect, a save could already have sent the new etag with the old fields.
  if (isNewVersion && !isSaving && !isComposing)
    setVersions({
      etag,
      stored: latest,
      ...mergeForms(stored, form, latest, fieldMergers),
      putCaretBack: rememberCaret(),
    });
  useLayoutEffect(() => putCaretBack(), [putCaretBack]);

  const isChanged = useFormChanges(form, stored);

  const showReplaced = useEffectEvent(() => {
    if (replacedText) showReplacedText(replacedText);
  });
  useEffect(() => showReplaced(), [versions.etag]);

  return {
    form,
    stored,
    isChanged,
    change: (changes: Partial<Form>) =>
      setVersions((before) => ({ ...before, form: { ...before.form, ...changes } })),
    /**
     * Runs a save of the form, and resolves to whether it was successful. The sent fields then count as stored.
     */
    async submit(save: (etagFor: EtagFor<Form>) => Promise<boolean>): Promise<boolean> {
      setSaving(true);
      const isSaved = await save((newest, newestEtag) =>
        isSameValue(newest, stored) ? newestEtag : versions.etag,
      );
      if (isSaved) setVersions((before) => ({ ...before, stored: form }));
      setSaving(false);
      return isSaved;
    },
  };
}
