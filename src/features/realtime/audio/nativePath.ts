/*
 * Adapts the device's own recorder to a capture path: frames go from its listener to `takeFrame`
 * until the path is detached. Late frames are also reported.
 */
import { running } from '#features/recorder/running.ts';
import type { NativeRecorderCapture } from '#features/microphone/native/nativeRecorderCapture.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { channel } from '../channel/channel.ts';
import type { CapturePath, TakeFrame } from './capturePath.ts';
import { reportRealtimeAudio } from './report.ts';

const backlogLimit = 2000;

/** Takes the frames that the device's own recorder has cut already. */
export function openNativePath(recorder: NativeRecorderCapture, takeFrame: TakeFrame): CapturePath {
  // Only `detach` clears this, so frames that arrive during a flush are still passed on.
  let take: TakeFrame | undefined = takeFrame;
  recorder.onFrame = ({ pcm, level, startMs, durationMs }) => {
    const { startedAtHighRes } = running.clock;
    // Without a start time the backlog can't be positive, so nothing is reported.
    const recordedMs = startedAtHighRes === undefined ? 0 : performance.now() - startedAtHighRes;
    const backlogMs = Math.round(recordedMs - startMs - durationMs);
    // A frame that starts at 2600 ms, lasts 200 ms and arrives at 5000 ms is 2200 ms late, so it
    // is reported.
    if (backlogMs > backlogLimit)
      reportRealtimeAudio('native_backlog_delivered', { native_backlog_ms: backlogMs });
    return take?.({ audio: pcm, level, lagMs: 0, startMs: Math.round(startMs) });
  };
  return {
    reset: () => {},
    async flush() {
      const isPausing = useRecorderStore.getState().paused || channel.capturePhase !== 'capturing';
      await (isPausing ? recorder.pause() : recorder.drain());
      return true;
    },
    // The recorder keeps its listener: the level meter may have wrapped it.
    detach: () => void (take = undefined),
  };
}
