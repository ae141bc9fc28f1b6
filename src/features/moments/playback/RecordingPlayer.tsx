import type { Ref } from 'react';
import { cn } from '#ui/base/cn.ts';
import { RecordingPlayerControls } from './RecordingPlayerControls.tsx';
import { usePlayerHandle } from './usePlayerHandle.ts';
import { type RecordingPlayerInput, useRecordingPlayer } from './useRecordingPlayer.ts';
import './player.css';

export interface RecordingPlayerHandle {
  seekTo: (milliseconds: number, options?: { play?: boolean }) => void;
}

interface RecordingPlayerProps extends RecordingPlayerInput {
  ref?: Ref<RecordingPlayerHandle>;
  /** Whether all controls are in one line, for use in a toolbar. */
  toolbar?: boolean;
  className?: string;
}

/** Plays the recording of a moment. Renders nothing if there is none. */
export function RecordingPlayer({
  ref,
  toolbar = false,
  className,
  ...input
}: RecordingPlayerProps) {
  const { attach, source, events, controls, seekTo } = useRecordingPlayer(input);
  const toggleRef = usePlayerHandle(ref, seekTo);
  if (!source) return null;
  return (
    <div className={cn('vl-card', toolbar && 'vl-recording-player--toolbar', className)}>
      <audio ref={attach} hidden preload="metadata" src={source.url} {...events} />
      <RecordingPlayerControls {...controls} toggleRef={toggleRef} toolbar={toolbar} />
    </div>
  );
}
