/*
 * Lays out a loaded session: heading, notices, workspace, tools and assistant. `streaming` picks
 * the live or the off-air workspace, and state that must survive the change between them is held
 * here, above both. The off-air workspace, the tools and the assistant are loaded on demand;
 * tools, programme and assistant also wait until the transcript has loaded. When the connection
 * reports the end, the off-air part is fetched ahead of the switch.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { PersonToneProvider } from '#ui/environment/PersonToneProvider.tsx';
import { lazyPart, type StandInProps } from '#ui/page/lazyPart.tsx';
import { Announcement } from '#ui/status/Announcement.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { ConferenceRecordingNotice } from '../tools/ConferenceRecordingNotice.tsx';
import { ConferencePersonalPromo } from './ConferencePersonalPromo.tsx';
import { isConnectionLost } from './followBroadcast.ts';
import { LiveSession } from './LiveSession.tsx';
import { SessionHeading } from './SessionHeading.tsx';
import { SessionProgramme } from './SessionProgramme.tsx';
import { SessionSkeleton } from './SessionSkeleton.tsx';
import { shownMinutes } from './shownMinutes.ts';
import type { LoadedSession } from './useConferenceSession.ts';
import { useHasTranscriptLoaded } from './useHasTranscriptLoaded.ts';
import { useReversePortal } from './useReversePortal.tsx';

/** Announces the beginning and the end of the broadcast to screen readers. */
function SessionAnnouncer({ streaming }: { streaming: boolean }) {
  const { t } = useTranslation();
  return <Announcement text={t(`conference.phase.${streaming ? 'begun' : 'ended'}`)} />;
}

/**
 * Without a failure the part is still loading. With one, `onRetry` lets the user try again.
 */
function FinalSessionStandIn({ failure, onRetry }: StandInProps) {
  if (failure === undefined) return <SessionSkeleton />;
  return <LoadFailedView cause={failure} onRetry={onRetry} />;
}

const FinalSession = lazyPart(
  'conference-final-session',
  async () => (await import('./SessionOffAir.tsx')).SessionOffAir,
  FinalSessionStandIn,
);

const SessionAssistant = lazyPart(
  'conference-session-assistant',
  async () => (await import('./SessionAssistant.tsx')).SessionAssistant,
);
const SessionTools = lazyPart(
  'conference-session-tools',
  async () => (await import('./SessionTools.tsx')).SessionTools,
);

/** Reports that the connection to the live transcript was lost, with a button to retry. */
function LostConnection({ session: { streaming, broadcast } }: { session: LoadedSession }) {
  const { t } = useTranslation();
  const { connection, failure, retry } = broadcast;
  // A lost connection matters only during the broadcast; off air this shows nothing, whatever the
  // state of the connection.
  if (!streaming || !isConnectionLost(broadcast)) return null;
  // In the state `failed` the message comes from the failure itself; any other loss gets a general
  // text.
  const message =
    connection === 'failed' ? errorMessage(failure) : t('conference.liveDisconnected');
  return <ErrorNotice message={message} onRetry={retry} />;
}

interface SessionContentProps {
  session: LoadedSession;
  /** Whether there is room for columns side by side. */
  hasColumns: boolean;
}

/** Shows a session before, during or after its broadcast. */
export function SessionContent({ session, hasColumns }: SessionContentProps) {
  const { detail, streaming, error, reload } = session;
  const { live, connection } = session.broadcast;
  const hasEnded = connection === 'ended';
  // The two values are different component types, so React unmounts one and mounts the other when
  // `streaming` changes, and their local state is lost.
  const Workspace = streaming ? LiveSession : FinalSession;
  const isTranscriptLoaded = useHasTranscriptLoaded(session);
  // The tools are rendered here through `tools.part` and appear in the workspace at `tools.place`.
  // They can therefore stay mounted when the workspace is swapped.
  const tools = useReversePortal(isTranscriptLoaded && <SessionTools session={session} />);
  // Kept here so that it outlives the viewer, which is remounted for each broadcast. Nothing sets
  // it back to false.
  const [isWatching, setWatching] = useState(false);
  useEffect(() => {
    // Load this component early, because it will soon replace the live session.
    if (hasEnded) void FinalSession.preload();
  }, [hasEnded]);
  return (
    <PersonToneProvider names={detail.session.speakers.map(({ name }) => name)}>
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
        {streaming && <ConferenceRecordingNotice recording={live.recording} />}
        <LostConnection session={session} />
        {error !== undefined && <ErrorNotice message={errorMessage(error)} onRetry={reload} />}
      </div>
      <Workspace
        session={session}
        mediaInfo={tools.place}
        schedule={isTranscriptLoaded ? <SessionProgramme session={session} /> : <></>}
        watching={isWatching}
        onWatch={() => setWatching(true)}
      />
      {!hasColumns && <ConferencePersonalPromo />}
      {tools.part}
      {isTranscriptLoaded && <SessionAssistant session={session} />}
    </PersonToneProvider>
  );
}
