import { type RefObject, useCallback, useRef, useState } from 'react';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { activeSegmentAt } from '../playback/activeSegment.ts';
import type { RecordingPlayerHandle } from '../playback/RecordingPlayer.tsx';
import { usePlaybackFollow } from '../playback/usePlaybackFollow.ts';

interface DetailPlayback {
  segments: readonly EditableTranscriptSegment[];
  /** Time in the recording in milliseconds. */
  initialPosition: number;
  transcriptShown: boolean;
  /** Whether the transcript is being edited. An edited transcript doesn't scroll with the playback. */
  editing: boolean;
  scopeRef: RefObject<HTMLElement | null>;
}

/**
 * Synchronizes the player and the transcript: the transcript follows the playback, and a click on a time moves the
 * player.
 */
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

  // Move the player when the start position changes. The position of a linked passage is known only after the
  // transcript has loaded.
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
    /** Change the state only when another segment begins, so that the page doesn't render on every time update. */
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
    /** Moves the player to a passage without starting the playback. */
    moveRecordingTo(time: number) {
      setRecordingPosition(({ requestId }) => ({ ms: time, requestId: requestId + 1 }));
      setFollowPlayback(true);
    },
  };
}
