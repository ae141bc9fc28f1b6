import { useEffect, useEffectEvent, useState } from 'react';
import { isSameJson } from '#base/isSameJson.ts';
import { useFormChanges } from './formChanges.ts';
import { missingWords } from './missingWords.ts';
import { useReplacedTextsToast } from './useUnsavedTextToast.tsx';

interface FormState<Form> {
  /** The version of `stored`. */
  etag?: string;
  /** The fields as the service has stored them. */
  stored: Form;
  /** The fields as the user sees them. */
  form: Form;
  /** Set while the form is being saved, and until the version that the user has saved arrives. */
  save?: 'running' | 'successful';
  /** Lines by other users that the next save will replace. */
  replacedText: string;
}

/** Adds a newer version to a form. Fields that the user has changed stay as they are. */
function withLatest<Form extends object>(
  { stored, form, save }: FormState<Form>,
  latest: Form,
  etag: string,
  texts: readonly (keyof Form)[],
): FormState<Form> {
  const changes = Object.entries(form).filter(
    // Don't ignore a space at the end of a text, because the user may be about to type the next word.
    ([name, value]) => !isSameJson(value, stored[name as keyof Form]),
  );
  const merged: Form = { ...latest, ...Object.fromEntries(changes) };
  const replacedTexts = texts.map((name) =>
    missingWords([stored[name], merged[name]], String(latest[name] ?? '')),
  );
  return {
    etag,
    stored: latest,
    form: merged,
    // The service may have stored the user's own text with a different format, so it isn't a change by another user.
    replacedText: save === 'successful' ? '' : replacedTexts.filter(Boolean).join('\n'),
  };
}

/**
 * Returns the state of a form that several people may edit. A field that the user has changed keeps the user's value.
 * All other fields follow the newest version. If another user has changed the same text, a toast shows their lines
 * before a save replaces them.
 * @param etag the version of `latest`. Without it, the item is new or has been deleted, and `latest` is ignored.
 * @param texts the names of the fields that contain texts. Dates and choices are replaced without a message.
 */
export function useSharedForm<Form extends object>(
  latest: Form,
  etag: string | undefined,
  texts: readonly (keyof Form)[],
) {
  const showReplacedText = useReplacedTextsToast();
  const [state, setState] = useState<FormState<Form>>({
    etag,
    stored: latest,
    form: latest,
    replacedText: '',
  });
  const { stored, form, replacedText } = state;
  // Update the fields while rendering. After an effect, a save could already have sent the new etag with the old fields.
  if (etag && etag !== state.etag && state.save !== 'running')
    setState(withLatest(state, latest, etag, texts));

  const isChanged = useFormChanges(form, stored);

  const showReplaced = useEffectEvent(() => {
    if (replacedText) showReplacedText(replacedText);
  });
  useEffect(() => showReplaced(), [state.etag]);

  return {
    form,
    stored,
    isChanged,
    change: (changes: Partial<Form>) =>
      setState((before) => ({ ...before, form: { ...before.form, ...changes } })),
    /**
     * Runs a save of the form, and resolves to whether it was successful. The sent fields then count as stored.
     */
    async submit(save: () => Promise<boolean>): Promise<boolean> {
      setState((before) => ({ ...before, save: 'running' }));
      const isSaved = await save();
      setState((before) => ({
        ...before,
        ...(isSaved ? { stored: form, save: 'successful' } : { save: undefined }),
      }));
      return isSaved;
    },
  };
}
