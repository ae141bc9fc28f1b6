/*
 * Shows a recording's length as a running clock, calculated from the last frame and the time since
 * then, with a tone for its connection or pause.
 */
import { useEffect, useState } from 'react';
import { RecordingClock } from '#features/recording/dock/RecordingClock.tsx';
import type { TranscriptFrame } from '#hosts/desktop/transcriptFrame.ts';

/** Goes on counting between two frames, in seconds. */
function useElapsed(frame?: TranscriptFrame): number {
  const [now, setNow] = useState(() => Date.now());
  const isRunning = frame?.phase === 'recording' && !frame.paused;
  // The timer exists only while the recording runs, and the cleanup stops it on a pause or when
  // the clock is removed.
  useEffect(() => {
    if (!isRunning) return undefined;
    const timer = setInterval(() => setNow(Date.now()), 250);
    return () => clearInterval(timer);
  }, [isRunning]);
  if (!frame) return 0;
  // With `elapsed` 61 and a frame from 2500 ms ago the result is 63.5. A new frame can be later
  // than the last tick, and `Math.max` then keeps the difference from being negative.
  const since = isRunning ? Math.max(0, now - frame.elapsedUpdatedAtMs) : 0;
  return Math.max(0, frame.elapsed + since / 1000);
}

function toneOf({ paused, connectionState }: TranscriptFrame): 'live' | 'paused' | 'warning' {
  // Checked first, so a paused recording looks paused even while the connection is lost.
  if (paused) return 'paused';
  return connectionState === 'reconnecting' || connectionState === 'disconnected'
    ? 'warning'
    : 'live';
}

interface FrameClockProps {
  frame?: TranscriptFrame;
  statusLabel: string;
}

/** Ticks by itself, so that nothing around it is drawn four times a second. */
export const FrameClock = ({ frame, statusLabel }: FrameClockProps) => (
  <RecordingClock
    elapsed={useElapsed(frame)}
    tone={frame ? toneOf(frame) : 'live'}
    statusLabel={statusLabel}
  />
);
