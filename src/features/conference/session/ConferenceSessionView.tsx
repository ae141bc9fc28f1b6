import { Activity, type ReactNode, useEffect, useState } from 'react';
import { Navigate, useLocation } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { PersonToneProvider } from '#ui/environment/PersonToneProvider.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { lazyPart, type StandInProps } from '#ui/page/lazyPart.tsx';
import { Announcement } from '#ui/status/Announcement.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { ConferenceNotFound } from '../frame/ConferenceNotFound.tsx';
import { ConferenceOrganizerAction } from '../frame/ConferenceOrganizerAction.tsx';
import { ConferenceShell } from '../frame/ConferenceShell.tsx';
import { ConferenceRecordingNotice } from '../tools/ConferenceRecordingNotice.tsx';
import { ConferencePersonalPromo } from './ConferencePersonalPromo.tsx';
import { LiveSession } from './LiveSession.tsx';
import { SessionHeading } from './SessionHeading.tsx';
import { shownMinutes } from './shownMinutes.ts';
import type { ConferenceSession, LoadedSession } from './useConferenceSession.ts';
import { useReversePortal } from './useReversePortal.tsx';

/** Announces the beginning and the end of the broadcast to screen readers. */
function SessionAnnouncer({ streaming }: { streaming: boolean }) {
  const { t } = useTranslation();
  return <Announcement text={t(`conference.phase.${streaming ? 'begun' : 'ended'}`)} />;
}

function Placeholder({ failure, onRetry }: Partial<StandInProps>) {
  if (failure !== undefined) return <LoadFailedView cause={failure} onRetry={onRetry} />;
  return (
    <>
      <Skeleton className="h-24" />
      <Skeleton className="h-96" />
    </>
  );
}

const FinalSession = lazyPart(
  'conference-final-session',
  async () => (await import('./SessionOffAir.tsx')).SessionOffAir,
  Placeholder,
);

const SessionAssistant = lazyPart(
  'conference-session-assistant',
  async () => (await import('./SessionAssistant.tsx')).SessionAssistant,
);
const SessionTools = lazyPart(
  'conference-session-tools',
  async () => (await import('./SessionTools.tsx')).SessionTools,
);
const SessionProgramme = lazyPart(
  'conference-session-programme',
  async () => (await import('./SessionProgramme.tsx')).SessionProgramme,
);

/** Reports that the connection to the live transcript was lost, with a button to retry. */
function LostConnection({ session: { streaming, broadcast } }: { session: LoadedSession }) {
  const { t } = useTranslation();
  const { lost, failure, retry } = broadcast;
  if (!streaming || (!lost && failure === undefined)) return null;
  const message = failure === undefined ? t('conference.liveDisconnected') : errorMessage(failure);
  return <ErrorNotice message={message} onRetry={retry} />;
}

const wordsPatienceMs = 1000;

/** Whether the live transcript has appeared, or won't appear soon. Other parts of the page load only after that. */
function useIsReadable({ streaming, broadcast }: LoadedSession): boolean {
  const { reached, failure } = broadcast;
  const { segments, partial } = broadcast.live;
  const isAnswered = reached || failure !== undefined;
  const [isReadable, setReadable] = useState(false);
  useEffect(() => {
    if (!isAnswered) return undefined;
    const timer = setTimeout(() => setReadable(true), wordsPatienceMs);
    return () => clearTimeout(timer);
  }, [isAnswered]);
  // Never set this back to false. Otherwise the assistant would disappear with the user's unsent text.
  if (!isReadable && (!streaming || segments.length > 0 || partial)) setReadable(true);
  return isReadable;
}

interface ShownSessionProps {
  session: LoadedSession;
  isMissing: boolean;
  hasColumns: boolean;
}

function ShownSession({ session, isMissing, hasColumns }: ShownSessionProps) {
  const { detail, streaming, error, reload } = session;
  const Workspace = streaming ? LiveSession : FinalSession;
  const isReadable = useIsReadable(session);
  const tools = useReversePortal(isReadable && <SessionTools session={session} />);
  const [isWatching, setWatching] = useState(false);
  const { hasEnded } = session.broadcast;
  useEffect(() => {
    // Load this component early, because it will soon replace the live session.
    if (hasEnded) void FinalSession.preload();
  }, [hasEnded]);
  return (
    <PersonToneProvider names={detail.session.speakers.map(({ name }) => name)}>
      {isMissing && <ConferenceNotFound />}
      {/* The session may be published again, so hide the page without unmounting it. Users then keep their unsent text. */}
      <Activity mode={isMissing ? 'hidden' : 'visible'}>
        <SessionAnnouncer streaming={streaming} />
        <SessionHeading
          session={detail.session}
          venues={session.schedule.venues}
          organizerName={detail.conference.organizer_display_name}
          streaming={streaming}
          minutesReady={shownMinutes(detail, session.documentLanguage) !== null}
          hasColumns={hasColumns}
        />
        <div className="vl-session-page__notices">
          {streaming && <ConferenceRecordingNotice recording={session.broadcast.live.recording} />}
          <LostConnection session={session} />
          {error !== undefined && <ErrorNotice message={errorMessage(error)} onRetry={reload} />}
        </div>
        <Workspace
          session={session}
          mediaInfo={tools.place}
          schedule={isReadable ? <SessionProgramme session={session} /> : <></>}
          watching={isWatching}
          onWatch={() => setWatching(true)}
        />
        {!hasColumns && <ConferencePersonalPromo />}
        {tools.part}
        {isReadable && <SessionAssistant session={session} />}
      </Activity>
    </PersonToneProvider>
  );
}

/** Redirects from a deleted broadcast to the page of its session. */
function RedirectToSession() {
  const { search, state } = useLocation();
  const query = new URLSearchParams(search);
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
    if (detail) {
      const shown = { ...session, detail };
      return <ShownSession session={shown} isMissing={isMissing} hasColumns={hasColumns} />;
    }
    if (isMissing) return <ConferenceNotFound />;
    if (error === undefined) return <Placeholder />;
    return <LoadFailedView cause={error} message={errorMessage(error)} onRetry={reload} />;
  }

  return (
    <ConferenceShell
      wide
      sessionWorkspace
      flow={!hasColumns}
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
