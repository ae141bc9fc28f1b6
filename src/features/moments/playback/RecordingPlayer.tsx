import '#base/unbuilt.ts';
import { type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import { cn } from '#ui/base/cn.ts';
import type { MomentRecording } from '../recording.ts';

export interface RecordingPlayerHandle {
  seekTo: (milliseconds: number, options?: { play?: boolean }) => void;
}

interface RecordingPlayerProps {
  ref?: Ref<RecordingPlayerHandle>;
  momentId: number;
  recording?: MomentRecording;
  /** Where it starts, in milliseconds. */
  initialPositionMs?: number;
  /** A new number moves it there again. */
  positionRequestId?: number;
  className?: string;
}

/** Plays the recording of a moment. */
export function RecordingPlayer({
  ref,
  recording,
  initialPositionMs = 0,
  positionRequestId = 0,
  className,
}: RecordingPlayerProps) {
  const audio = useRef<HTMLAudioElement>(null);
  useImperativeHandle(ref, () => ({
    seekTo(milliseconds, { play = false } = {}) {
      audio.current!.currentTime = milliseconds / 1000;
      if (play) void audio.current!.play();
    },
  }));
  useEffect(() => {
    audio.current!.currentTime = initialPositionMs / 1000;
  }, [initialPositionMs, positionRequestId]);
  return (
    // oxlint-disable-next-line jsx-a11y/media-has-caption -- the transcript stands beside it
    <audio
      ref={audio}
      controls
      src={recording?.download_url}
      className={cn('h-10 w-full', className)}
    />
  );
}
