import { errorMessage } from '#transport/failures/errorInfo.ts';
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
  return cause instanceof NotOrganizerError ? (
    <LoadFailedView art="locked" message={cause.message} />
  ) : (
    <LoadFailedView message={errorMessage(cause)} cause={cause} onRetry={onRetry} />
  );
}
