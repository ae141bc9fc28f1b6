import { useTranslation } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { NotOrganizerError } from './ownConference.ts';

/** Explains why a conference can't be managed. Users who don't organize the conference get no retry button. */
export function OrganizerLoadFailed({
  cause,
  onRetry,
}: {
  cause: unknown;
  onRetry: () => unknown;
}) {
  const { t } = useTranslation();
  // The service answers 404 if the user no longer organizes the conference.
  return cause instanceof NotOrganizerError || isNotFoundError(cause) ? (
    <LoadFailedView art="locked" message={t('conference.manage.notOrganizer')} />
  ) : (
    <LoadFailedView message={errorMessage(cause)} cause={cause} onRetry={onRetry} />
  );
}
