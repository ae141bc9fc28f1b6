import { useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { isNotFoundError, isStaleEditError } from '#transport/failures/errors.ts';
import type { KeyedSave } from '../useKeyedSaving.ts';

/** Saves what an editor holds, and notes whether somebody else was faster. */
export function useEditorSaving(save: KeyedSave) {
  const { t } = useTranslation();
  const [isConflict, setConflict] = useState(false);
  const run = (key: string, message: string, work: () => Promise<unknown>) =>
    save(
      key,
      async () => {
        setConflict(false);
        await work();
      },
      (failure) => {
        // Somebody may also have deleted it.
        const isStale = isStaleEditError(failure) || isNotFoundError(failure);
        setConflict(isStale);
        return isStale ? t('conference.manage.conflict') : message;
      },
    );
  return { isConflict, run };
}
