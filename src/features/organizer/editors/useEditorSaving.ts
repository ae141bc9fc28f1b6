import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { isOutdatedError, isRetryableError } from '#transport/failures/errors.ts';
import type { KeyedSave } from '../useKeyedSaving.ts';

/**
 * Saves the values of an editor, and detects conflicts with changes by others. `readAgain` loads the latest version
 * into the form.
 */
export function useEditorSaving(save: KeyedSave, readAgain: () => Promise<unknown>, etag?: string) {
  const { t } = useTranslation();
  /** The version of the form when the last conflict was found. */
  const [outdated, setOutdated] = useState<{ etag?: string }>();
  const run = (key: string, message: string, work: () => Promise<unknown>) =>
    save(
      key,
      async () => {
        setOutdated(undefined);
        await work();
      },
      (failure) => {
        const isStale = isOutdatedError(failure);
        if (isStale) setOutdated({ etag });
        // Load the latest version, because the change may have been saved although the response was lost.
        if (isRetryableError(failure)) readAgain().catch(() => {});
        return isStale ? t('conference.manage.conflict') : message;
      },
    );
  const reload = () => run('reload', t('common.loadFailed'), readAgain);
  return { isConflict: outdated !== undefined && outdated.etag === etag, run, reload };
}
