import type { OpenStream } from './openStream.ts';

export const playsHlsNatively = (video: HTMLVideoElement): boolean =>
  video.canPlayType('application/vnd.apple.mpegurl') !== '';

function unload(video: HTMLVideoElement): void {
  video.removeAttribute('src');
  video.load();
}

export const openHls: OpenStream = async (video, { url, signal, onFailure }) => {
  const { default: Hls } = await import('hls.js');
  if (signal.aborted) return true;
  // Where both can play it, the browser stands still as soon as its first list is over, or lags far behind.
  if (!Hls.isSupported()) {
    if (!playsHlsNatively(video)) return false;
    signal.addEventListener('abort', () => unload(video), { once: true });
    video.src = url;
    video.load();
    return true;
  }
  const retry = { maxNumRetry: 2, retryDelayMs: 1000, maxRetryDelayMs: 3000 };
  const player = new Hls({
    lowLatencyMode: true,
    liveSyncDurationCount: 1,
    liveMaxLatencyDurationCount: 3,
    maxLiveSyncPlaybackRate: 1.15,
    manifestLoadPolicy: {
      default: {
        maxTimeToFirstByteMs: Infinity,
        maxLoadTimeMs: 20_000,
        timeoutRetry: retry,
        errorRetry: retry,
      },
    },
  });
  signal.addEventListener(
    'abort',
    () => {
      player.destroy();
      unload(video);
    },
    { once: true },
  );
  player.on(Hls.Events.ERROR, (_event, { fatal }) => {
    if (fatal) onFailure();
  });
  player.loadSource(url);
  player.attachMedia(video);
  return true;
};
