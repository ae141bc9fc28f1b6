import { useTranslation } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { NotOrganizerError } from './ownConference.ts';

/** Says why a conference cannot be managed: whoever doesn't organize it need not try again. */
export function OrganizerLoadFailed({
  cause,
  onRetry,
}: {
  cause: unknown;
  onRetry: () => unknown;
}) {
  const { t } = useTranslation();
  // Of a conference that somebody no longer organizes, the service says no more than that it is not there.
  return cause instanceof NotOrganizerError || isNotFoundError(cause) ? (
    <LoadFailedView art="locked" message={t('conference.manage.notOrganizer')} />
  ) : (
    <LoadFailedView message={errorMessage(cause)} cause={cause} onRetry={onRetry} />
  );
}
