import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { isOutdatedError, isRetryableError } from '#transport/failures/errors.ts';
import type { KeyedSave } from '../useKeyedSaving.ts';

/**
 * Saves what an editor holds, and notes whether somebody else was faster. `readAgain` shows what it is about as it is
 * now, below what the user has changed, and `etag` tells which version that is.
 */
export function useEditorSaving(save: KeyedSave, readAgain: () => Promise<unknown>, etag?: string) {
  const { t } = useTranslation();
  /** The version that is outdated. */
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
        // It may be saved though its answer was lost, which must not look like the work of somebody else.
        if (isRetryableError(failure)) readAgain().catch(() => {});
        return isStale ? t('conference.manage.conflict') : message;
      },
    );
  const reload = () => run('reload', t('common.loadFailed'), readAgain);
  return { isConflict: outdated !== undefined && outdated.etag === etag, run, reload };
}
