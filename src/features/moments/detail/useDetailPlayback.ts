import { type RefObject, useCallback, useRef, useState } from 'react';
import { activeSegmentAt } from '../playback/activeSegment.ts';
import type { RecordingPlayerHandle } from '../playback/RecordingPlayer.tsx';
import { usePlaybackFollow } from '../playback/usePlaybackFollow.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';

interface DetailPlayback {
  segments: readonly EditableTranscriptSegment[];
  /** In milliseconds. */
  initialPosition: number;
  transcriptShown: boolean;
  /** The transcript stands still while the user writes in it. */
  editing: boolean;
  scopeRef: RefObject<HTMLElement | null>;
}

/** Keeps the player and the transcript together. */
export function useDetailPlayback({
  segments,
  initialPosition,
  transcriptShown,
  editing,
  scopeRef,
}: DetailPlayback) {
  const recordingPlayerRef = useRef<RecordingPlayerHandle>(null);
  const [recordingPosition, setRecordingPosition] = useState({ ms: initialPosition, requestId: 0 });
  const [playbackMs, setPlaybackTime] = useState(initialPosition);
  const [recordingPlaying, setPlaying] = useState(false);
  const [followPlayback, setFollowPlayback] = useState(true);
  const [followForceKey, setFollowForceKey] = useState(0);

  // The place that a link names is known only once the transcript has arrived.
  const [begunAt, setBegunAt] = useState(initialPosition);
  if (begunAt !== initialPosition) {
    setBegunAt(initialPosition);
    setRecordingPosition({ ms: initialPosition, requestId: 0 });
    setPlaybackTime(initialPosition);
    setPlaying(false);
    setFollowPlayback(true);
  }

  const activePlaybackSegmentId = transcriptShown
    ? activeSegmentAt(segments, playbackMs)
    : undefined;
  usePlaybackFollow({
    activeSegmentId: activePlaybackSegmentId,
    following: followPlayback && !editing,
    enabled: transcriptShown,
    playing: recordingPlaying,
    forceKey: followForceKey,
    onStop: () => setFollowPlayback(false),
    scopeRef,
  });

  const resumePlaybackFollow = useCallback(() => {
    setFollowPlayback(true);
    setFollowForceKey((key) => key + 1);
  }, []);

  return {
    recordingPlayerRef,
    recordingPosition,
    recordingPlaying,
    followPlayback,
    activePlaybackSegmentId,
    resumePlaybackFollow,
    /** The page is drawn again only when somebody else speaks. */
    setPlaybackMs: (time: number) =>
      setPlaybackTime((kept) =>
        activeSegmentAt(segments, time) === activeSegmentAt(segments, kept) ? kept : time,
      ),
    setRecordingPlaying(playing: boolean) {
      setPlaying(playing);
      if (playing) setFollowPlayback(true);
    },
    seekRecordingFromTranscript: useCallback(
      (time: number) => {
        resumePlaybackFollow();
        recordingPlayerRef.current?.seekTo(time, { play: true });
      },
      [resumePlaybackFollow],
    ),
    /** Moves the player to what the user was led to, without playing it. */
    moveRecordingTo(time: number) {
      setRecordingPosition(({ requestId }) => ({ ms: time, requestId: requestId + 1 }));
      setFollowPlayback(true);
    },
  };
}
