import { useCallback } from 'react';
import { t } from '#texts/texts.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useProfileStore } from './profileStore.ts';

/** Tells why the last change of a goal or a person was not saved; with this message where nothing closer is known. */
export function useChangeFailure(): (message: string) => void {
  const report = useErrorToast();
  return useCallback(
    (message) => {
      const failure = useProfileStore.getState().goalActionError;
      const told = isStaleEditError(failure) ? t('profile.resourceConflict') : message;
      report(failure, { message: told });
    },
    [report],
  );
}
