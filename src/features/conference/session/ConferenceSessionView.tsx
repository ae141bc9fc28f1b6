/*
 * Decides what the page of a session shows from the state in its `session` prop: the session
 * itself, a skeleton, a not-found page, a failure with a retry button, or a redirect. The checks
 * in `content` run in order, so a missing broadcast leads to the redirect even when details are
 * already loaded. The shell is rendered around each of these results, and gets the conference name
 * and the organizer action once details exist.
 */
import { Activity, type ReactNode } from 'react';
import { Navigate, useLocation } from 'react-router';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { ConferenceNotFound } from '../frame/ConferenceNotFound.tsx';
import { ConferenceOrganizerAction } from '../frame/ConferenceOrganizerAction.tsx';
import { ConferenceShell } from '../frame/ConferenceShell.tsx';
import { SessionContent } from './SessionContent.tsx';
import { SessionSkeleton } from './SessionSkeleton.tsx';
import type { ConferenceSession } from './useConferenceSession.ts';

/** Redirects from a deleted broadcast to the page of its session. */
function RedirectToSession() {
  const { search, state } = useLocation();
  const query = new URLSearchParams(search);
  // Other parameters and the location state survive: `?broadcast=7&tab=x` becomes `?tab=x`.
  // `replace` drops the old entry from the history, so Back doesn't lead to the deleted broadcast
  // again.
  query.delete('broadcast');
  return <Navigate to={{ search: query.toString() }} state={state} replace />;
}

/** Shows the page of a session, or why it can't be shown. */
export function ConferenceSessionView({ session }: { session: ConferenceSession }) {
  const { detail, broadcastId, isGone, error, reload } = session;
  const hasColumns = useMediaQuery('(min-width: 64rem)');
  const isMissing = isGone || isNotFoundError(error);
  usePageTitle(isMissing ? undefined : detail?.session.title);

  function content(): ReactNode {
    if (isMissing && broadcastId) return <RedirectToSession />;
    // Loaded details stay on screen when a later reload fails; SessionContent then reports the
    // error itself. Spreading `detail` into the session gives that component a value that is known
    // to be set.
    if (detail)
      return (
        <>
          {isMissing && <ConferenceNotFound />}
          {/* The session may be published again, so hide it without unmounting. Users then keep their unsent text. */}
          <Activity mode={isMissing ? 'hidden' : 'visible'}>
            <SessionContent session={{ ...session, detail }} hasColumns={hasColumns} />
          </Activity>
        </>
      );
    if (isMissing) return <ConferenceNotFound />;
    if (error === undefined) return <SessionSkeleton />;
    return <LoadFailedView cause={error} message={errorMessage(error)} onRetry={reload} />;
  }

  return (
    <ConferenceShell
      sessionWorkspace
      scrollsAsWhole={!hasColumns}
      kicker={detail?.conference.name}
      actions={
        detail && (
          <ConferenceOrganizerAction
            conferenceId={detail.conference.conference_id}
            slug={detail.conference.slug}
          />
        )
      }
    >
      <PageFrame width="wide" className="vl-session-page">
        {content()}
      </PageFrame>
    </ConferenceShell>
  );
}
