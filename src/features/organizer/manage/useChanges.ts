import { useTranslation } from '#texts/texts.ts';
import { isOutdatedError, isRetryableError } from '#transport/failures/errors.ts';
import { useKeyedSaving } from '../useKeyedSaving.ts';

/** Makes a change under the key of its button, and tells whether it was made. */
export type Change = (key: string, work: () => Promise<unknown>) => Promise<boolean>;

/**
 * What an organizer changes of a conference, one thing at a time: what is asked for meanwhile is dropped. After each
 * change, and after one that came too late, the conference is read anew.
 */
export function useChanges(readAgain: () => Promise<void>): { pending: string; change: Change } {
  const { t } = useTranslation();
  const { pending, save } = useKeyedSaving();
  const change: Change = (key, work) =>
    save(
      key,
      async () => {
        try {
          await work();
        } catch (failure) {
          if (isOutdatedError(failure)) await readAgain();
          // A change whose answer was lost may have been made. Nobody waits for a service that is away.
          else if (isRetryableError(failure)) void readAgain();
          throw failure;
        }
        await readAgain();
      },
      (failure) => (isOutdatedError(failure) ? t('conference.manage.conflict') : undefined),
    );
  return { pending, change };
}
