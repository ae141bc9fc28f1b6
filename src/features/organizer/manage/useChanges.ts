import { useTranslation } from '#i18n/texts.ts';
import { errorCode, isOutdatedError } from '#transport/failures/errors.ts';
import { useKeyedSaving } from '../useKeyedSaving.ts';

/** Makes a change under the key of its button, and tells whether it was made. */
export type Change = (key: string, work: () => Promise<unknown>) => Promise<boolean>;

/**
 * What an organizer changes of a conference, one thing at a time: what is asked for meanwhile is dropped. After each
 * change, and after one that failed, the conference is read anew.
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
          // It may have been made though its answer was lost. Nobody waits for a service that is away.
          else void readAgain();
          throw failure;
        }
        await readAgain();
      },
      (failure) => {
        if (isOutdatedError(failure)) return t('conference.manage.conflict');
        // Somebody has just planned a session there.
        const isUsed = errorCode(failure) === 'CONFERENCE_VENUE_IN_USE';
        return isUsed ? t('conference.manage.venueInUse') : undefined;
      },
    );
  return { pending, change };
}
