import type { OpenStream } from './openStream.ts';

/** The last piece that each video has loaded. After a reconnect, playback waits for a newer piece. */
const lastPieces = new WeakMap<HTMLVideoElement, string>();

export const playsHlsNatively = (video: HTMLVideoElement): boolean =>
  video.canPlayType('application/vnd.apple.mpegurl') !== '';

function unload(video: HTMLVideoElement): void {
  video.removeAttribute('src');
  video.load();
}

export const openHls: OpenStream = async (video, { url, signal, onFailure }) => {
  const { default: Hls } = await import('hls.js');
  if (signal.aborted) return true;
  // Prefer hls.js to the browser's own HLS player, which stops at the end of the first playlist or lags far behind.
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
    // This controller would load pieces although buffering is paused below.
    interstitialsController: undefined,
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
  let isHeldBack = lastPieces.has(video);
  player.on(Hls.Events.LEVEL_LOADING, () => isHeldBack && player.pauseBuffering());
  player.on(Hls.Events.LEVEL_LOADED, (_event, { details }) => {
    const last = details.fragments.at(-1)?.url ?? '';
    const isNew = last !== lastPieces.get(video);
    lastPieces.set(video, last);
    if (!isHeldBack || !isNew) return;
    isHeldBack = false;
    // Load the playlist again, because the sender may have restarted the stream.
    player.loadSource(url);
  });
  player.loadSource(url);
  player.attachMedia(video);
  return true;
};
