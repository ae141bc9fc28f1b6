/*
 * Connects the live state of a broadcast to the live workspace: the transcript, the video, the
 * sidebar tab and questions to the assistant. State that must outlast this component, such as
 * `watching` and the chosen tab, comes in through props, because SessionContent swaps it for the
 * off-air part when streaming stops.
 */
import { type ReactNode, useCallback, useRef } from 'react';
import { ConferenceLiveViewer } from '#features/broadcast/viewer/ConferenceLiveViewer.tsx';
import { useTranscriptJump } from '#features/live/session/useTranscriptJump.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { ConferenceLiveWorkspace } from '../layout/ConferenceLiveWorkspace.tsx';
import type { LoadedSession } from './useConferenceSession.ts';

/**
 * SessionOffAir takes the same props, so SessionContent can render either part through one
 * variable. The off-air part ignores `watching` and `onWatch`.
 */
export interface SessionPartProps {
  session: LoadedSession;
  mediaInfo: ReactNode;
  schedule: ReactNode;
  /** Set when the user has started the live video. The video of the next broadcast then starts by itself. */
  watching: boolean;
  onWatch: () => void;
}

/** Shows a session during its broadcast. */
export function LiveSession({ session, mediaInfo, schedule, watching, onWatch }: SessionPartProps) {
  const { slug, sessionId, detail, currentBroadcastId, chooseTab } = session;
  const { askAbout } = session.assistant;
  const { live, connection } = session.broadcast;
  const scrollRef = useRef<HTMLDivElement>(null);
  // The second argument is true only while there is neither a segment nor partial text.
  const scrollFollow = useScrollFollow(scrollRef, live.segments.length === 0 && !live.partial);
  const [transcript, jumpToSegment] = useTranscriptJump(
    useCallback(() => chooseTab('transcript'), [chooseTab]),
  );
  const askAboutLine = useCallback(
    ({
      segment_id,
      event_sequence,
      start_ms = 0,
      duration_ms = 0,
      speaker = '',
      text,
    }: LiveTranscriptSegment) => {
      // The sequence is compared with `undefined`, so that a sequence of 0 still passes. Lines
      // without an id or a sequence can't be quoted, and asking about them does nothing.
      if (!segment_id || event_sequence === undefined) return;
      const sequence = BigInt(event_sequence);
      askAbout({
        segment_id,
        event_sequence: sequence,
        start_ms,
        duration_ms,
        speaker,
        excerpt: text,
      });
    },
    [askAbout],
  );
  // Only an explicit `false` hides the video; details without a broadcast still show the viewer.
  // Its key remounts it for each new broadcast, and an id of 0 is passed on as undefined.
  const isShown = detail.broadcast?.current !== false;
  return (
    <ConferenceLiveWorkspace
      state={live}
      live
      firstLanguage={session.documentLanguage}
      onLanguageChange={session.setDocumentLanguage}
      transcriptPaneRef={transcript}
      transcriptScrollRef={scrollRef}
      transcriptFollow={scrollFollow}
      onJumpToSegment={jumpToSegment}
      onAskAI={currentBroadcastId > 0 ? askAboutLine : undefined}
      media={
        isShown && (
          <ConferenceLiveViewer
            key={currentBroadcastId}
            slug={slug}
            sessionId={sessionId}
            venueId={detail.session.venue_id}
            broadcastId={currentBroadcastId || undefined}
            hasEnded={connection === 'ended'}
            watching={watching}
            onWatch={onWatch}
          />
        )
      }
      mediaInfo={mediaInfo}
      schedule={schedule}
      sidebarTab={session.tab}
      onSidebarTabChange={chooseTab}
    />
  );
}
