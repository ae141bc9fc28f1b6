/** How long a stream may stall before it counts as failed. A player can't follow a stream that was restarted. */
const longestStallMs = 4000;

interface PlaybackListener {
  signal: AbortSignal;
  onPlaying: () => void;
  /** May be called several times. */
  onFailure: () => void;
}

/** Reports when a live stream plays, and when it fails or stalls. */
export function watchPlayback(
  video: HTMLVideoElement,
  { signal, onPlaying, onFailure }: PlaybackListener,
): void {
  let hasPlayed = false;
  let stall: ReturnType<typeof setTimeout> | undefined;
  const endStall = () => clearTimeout(stall);
  const listeners = {
    waiting() {
      endStall();
      // A stream that has never played may just be slow to start.
      if (hasPlayed) stall = setTimeout(onFailure, longestStallMs);
    },
    pause: endStall,
    playing() {
      endStall();
      hasPlayed = true;
      onPlaying();
    },
    error: onFailure,
  };
  for (const [event, listener] of Object.entries(listeners))
    video.addEventListener(event, listener, { signal });
  signal.addEventListener('abort', endStall);
}
