/*
 * Opens a live FLV stream with mpegts.js, which is imported on demand. The player belongs to the
 * signal: its abort unloads, detaches and destroys it.
 */
import type { OpenStream } from './openStream.ts';

/** Runs all steps, even if one of them fails. */
function runAll(steps: readonly (() => void)[]): void {
  for (const step of steps) {
    try {
      step();
    } catch {
      // A player that has failed may not close properly.
    }
  }
}

export const openFlv: OpenStream = async (video, { url, signal, onFailure }) => {
  const { default: flv } = await import('mpegts.js');
  // The signal may have been aborted during the import, and a listener added now would not be
  // called. The result is still `true`, because `false` means that the browser can't play the
  // format.
  if (signal.aborted) return true;
  if (!flv.getFeatureList().mseLivePlayback) return false;
  const player = flv.createPlayer(
    { type: 'flv', isLive: true, cors: true, url },
    {
      enableWorker: true,
      enableStashBuffer: false,
      lazyLoad: false,
      liveBufferLatencyChasing: true,
      liveBufferLatencyMaxLatency: 1.5,
      liveBufferLatencyMinRemain: 0.3,
      liveSync: true,
      liveSyncMaxLatency: 1.2,
      liveSyncTargetLatency: 0.8,
    },
  );
  signal.addEventListener(
    'abort',
    () =>
      runAll([() => player.unload(), () => player.detachMediaElement(), () => player.destroy()]),
    { once: true },
  );
  // Registered before `load`, so that an early error also reaches the caller.
  player.on(flv.Events.ERROR, onFailure);
  player.attachMediaElement(video);
  player.load();
  return true;
};
