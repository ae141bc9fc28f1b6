import { useTranslation } from '#i18n/texts.ts';
import { errorCode, isOutdatedError } from '#transport/failures/errors.ts';
import { useKeyedSaving } from '../useKeyedSaving.ts';
import type { ChangeKey } from './workspace/manageActions.ts';

/** Runs a change of the conference. Resolves to whether the change has succeeded. */
export type Change = (key: ChangeKey, work: () => Promise<unknown>) => Promise<boolean>;

/** Lets an organizer change a conference, one change at a time. After each change, the conference is loaded again. */
export function useChanges(readAgain: () => Promise<void>): {
  pending: ChangeKey | '';
  change: Change;
} {
  const { t } = useTranslation();
  const { pending, save } = useKeyedSaving<ChangeKey>();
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
