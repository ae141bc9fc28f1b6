import { useTranslation } from '#i18n/texts.ts';
import { errorCode, isOutdatedError } from '#transport/failures/errors.ts';
import { useKeyedSaving } from '../useKeyedSaving.ts';

/**
 * Runs a change of the conference. `key` names the button that was pressed. Resolves to whether the change has
 * succeeded.
 */
export type Change = (key: string, work: () => Promise<unknown>) => Promise<boolean>;

/** Lets an organizer change a conference, one change at a time. After each change, the conference is loaded again. */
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
          // Load the conference again, because the change may have been made although the response was lost.
          else void readAgain();
          throw failure;
        }
        await readAgain();
      },
      (failure) => {
        if (isOutdatedError(failure)) return t('conference.manage.conflict');
        // Somebody else has just assigned a session to this venue, so it can't be deleted.
        const isUsed = errorCode(failure) === 'CONFERENCE_VENUE_IN_USE';
        return isUsed ? t('conference.manage.venueInUse') : undefined;
      },
    );
  return { pending, change };
}
