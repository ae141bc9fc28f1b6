/*
 * Prepares a session that isn't streaming for the reading workspace: minutes, transcript, replay
 * and the callbacks that link them. The replay player fills the `player` ref, and `playFrom` seeks
 * through it, so a jump to a source and the workspace's own seeking take the same path. A single
 * decision on whether the session is over picks the text shown in place of a replay and tells the
 * workspace whether the session is upcoming.
 */
import { type RefObject, useCallback, useMemo, useRef } from 'react';
import { useSourceJump } from '#features/moments/playback/useSourceJump.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import ConferenceFinalWorkspace from '../reading/ConferenceFinalWorkspace.tsx';
import { ConferenceReplayPlayer } from '../replay/ConferenceReplayPlayer.tsx';
import { isReplayPlayable } from '../replay/replayMode.ts';
import type { ReplaySeekHandle } from '../replay/timeline.ts';
import { conferenceSessionPhase, type ScheduledSession } from '../schedule.ts';
import { conferenceSpeakerLabel } from '../speakerLabel.ts';
import { ConferenceViewerIdle } from './ConferenceViewerIdle.tsx';
import type { SessionPartProps } from './LiveSession.tsx';
import { replayLoaders } from './replayLoaders.ts';
import { shownMinutes } from './shownMinutes.ts';
import type { LoadedSession } from './useConferenceSession.ts';

/** How long guests wait for a talk that hasn't begun by its planned end. */
const patienceMs = 60 * 60_000;

/**
 * Moves the clock back instead of the schedule: at 10:30 the phase is computed for 9:30, so a talk
 * planned until 10:00 isn't over yet, while at 11:05 it is.
 */
const isLongOver = (session: ScheduledSession): boolean =>
  conferenceSessionPhase(session, Date.now() - patienceMs) === 'ended';

interface SessionMediaProps {
  session: LoadedSession;
  hasEnded: boolean;
  player: RefObject<ReplaySeekHandle | null>;
}

/** Shows the replay of a session, or why there is none. */
function SessionMedia({ session, hasEnded, player }: SessionMediaProps) {
  const { slug, sessionId, currentBroadcastId, detail } = session;
  // Details may lack a broadcast, and a broadcast may lack a replay. The empty object then leaves
  // both recordings undefined, which leads to the idle view.
  const { audio, video } = detail.broadcast?.replay ?? {};
  const loaders = useMemo(
    () => replayLoaders(slug, sessionId, currentBroadcastId),
    [slug, sessionId, currentBroadcastId],
  );
  if (!audio && !video) return <ConferenceViewerIdle ended={hasEnded} />;
  return (
    <ConferenceReplayPlayer
      key={currentBroadcastId}
      ref={player}
      {...loaders}
      audioStatus={audio?.status}
      videoStatus={video?.status}
      videoReadyPartCount={video?.ready_part_count}
      onRefresh={session.refresh}
    />
  );
}

/** Shows a session that hasn't begun or is over. */
export function SessionOffAir({ session, mediaInfo, schedule }: SessionPartProps) {
  const { t } = useTranslation();
  const { detail, currentBroadcastId, documentLanguage, chooseTab } = session;
  const { askAbout } = session.assistant;
  const { transcript, speaker_bindings } = detail;
  const { speakers } = detail.session;
  const minutes = shownMinutes(detail, documentLanguage);
  // Any one of these signs is enough. A talk that was never broadcast and has no minutes counts as
  // upcoming until the hour of patience has passed.
  const hasEnded = isLongOver(detail.session) || currentBroadcastId > 0 || minutes !== null;

  const hint = t('conference.speakerTentative');
  const labelSpeaker = useCallback(
    (segment: EditableTranscriptSegment) =>
      conferenceSpeakerLabel(segment, { session: { speakers }, speaker_bindings }, hint),
    [speakers, speaker_bindings, hint],
  );
  // Gaps become neutral values: no duration gives 0 and no speaker label gives an empty name. The
  // sequence is `0n` for each line, while LiveSession sends the segment's own.
  const askAboutLine = useCallback(
    (segment: EditableTranscriptSegment) =>
      askAbout({
        segment_id: segment.segment_id,
        event_sequence: 0n,
        start_ms: segment.start_ms,
        duration_ms: segment.duration_ms ?? 0,
        speaker: labelSpeaker(segment)?.text ?? '',
        excerpt: segment.text,
      }),
    [askAbout, labelSpeaker],
  );

  const player = useRef<ReplaySeekHandle>(null);
  // Reads the ref at call time, so the callback needs no dependencies. It does nothing while no
  // player is mounted.
  const playFrom = useCallback((time: number) => player.current?.seekTo(time, { play: true }), []);
  const jumpToSource = useSourceJump({
    enabled: Boolean(transcript?.segments.length),
    ready: true,
    reveal: () => chooseTab('transcript'),
    onResolved({ dataset: { startMs } }) {
      // `startMs` is the text of a data attribute. "0" isn't an empty string, so a jump to the
      // very beginning works, while a missing or non-numeric value plays nothing.
      if (startMs && Number.isFinite(Number(startMs))) playFrom(Number(startMs));
    },
  });
  const { audio, video } = detail.broadcast?.replay ?? {};
  // One playable recording is enough; with none, the workspace gets no seek callback.
  const canPlay = isReplayPlayable(audio?.status) || isReplayPlayable(video?.status);
  return (
    <ConferenceFinalWorkspace
      document={minutes}
      documentLanguages={detail.available_languages}
      documentLanguage={documentLanguage}
      onDocumentLanguageChange={session.setDocumentLanguage}
      loading={session.loading}
      upcoming={!hasEnded}
      pending={session.pending}
      pendingTimedOut={session.timedOut}
      transcript={transcript}
      speakerLabel={labelSpeaker}
      onSeekRecording={canPlay ? playFrom : undefined}
      onAskAI={currentBroadcastId > 0 ? askAboutLine : undefined}
      jumpToSource={jumpToSource}
      media={<SessionMedia session={session} hasEnded={hasEnded} player={player} />}
      mediaInfo={mediaInfo}
      schedule={schedule}
      sidebarTab={session.tab}
      onSidebarTabChange={chooseTab}
    />
  );
}
