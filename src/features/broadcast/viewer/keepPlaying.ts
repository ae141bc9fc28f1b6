import { abortableDelay } from '#base/abortable.ts';
import { untilOnline } from '#base/untilSeen.ts';
import {
  liveRetryDelay,
  type PlaybackSource,
  type RefreshSource,
  sourceRefreshDelay,
} from './liveSource.ts';
import type { OpenStream } from './openStream.ts';
import { watchPlayback } from './watchPlayback.ts';

export type LivePlayerStatus = 'loading' | 'playing' | 'error';

interface LivePlayback {
  source: PlaybackSource;
  open: OpenStream;
  play: (video: HTMLVideoElement) => void;
  refreshSource: RefreshSource;
  /** The number of failures in a row at which the viewer sees an error. */
  failuresUntilError: number;
  /** Plays the stream in another format. Called at the second failure, or if the browser can't play this format. */
  handOver?: () => void;
  report: (status: LivePlayerStatus) => void;
}

/** After every third failure, the service is asked for a new address. */
const renewalPeriod = 3;

/** Plays a live stream. After a failure, the stream is opened again, until `stop` is called. */
export function keepPlaying(
  video: HTMLVideoElement,
  { source: first, open, play, refreshSource, failuresUntilError, handOver, report }: LivePlayback,
) {
  const ended = new AbortController();
  let source = first;
  /** The number of failures since the stream last played. */
  let failures = 0;
  /** Aborted when the stream is opened again. */
  let current = new AbortController();
  let renewal: ReturnType<typeof setTimeout> | undefined;

  /** Opens the stream, in place of the current one. */
  function openStream(): void {
    current.abort();
    current = new AbortController();
    const { signal } = current;
    let hasFailed = false;
    function onFailure(): void {
      if (hasFailed || signal.aborted) return;
      hasFailed = true;
      // Rejects if the stream is closed during the delay.
      recover(signal).catch(() => {});
    }
    function onPlaying(): void {
      failures = 0;
      report('playing');
    }
    watchPlayback(video, { signal, onPlaying, onFailure });
    open(video, { url: source.url, signal, onFailure }).then((canPlay) => {
      if (signal.aborted) return;
      if (canPlay) play(video);
      else if (handOver) handOver();
      else report('error');
    }, onFailure);
  }

  /** Opens a failed stream again after a delay, or plays it in another format. */
  async function recover(signal: AbortSignal): Promise<void> {
    failures += 1;
    if (handOver && failures >= 2) return handOver();
    report(failures >= failuresUntilError ? 'error' : 'loading');
    await abortableDelay(liveRetryDelay(failures), signal);
    await untilOnline(signal);
    if (failures % renewalPeriod === 0) await renewAddress(signal);
    if (!signal.aborted) openStream();
  }

  /** Gets a new address from the service. If that fails, the old address stays in use. */
  async function renewAddress(signal: AbortSignal): Promise<void> {
    const renewed = await refreshSource().catch(() => undefined);
    if (!renewed || signal.aborted) return;
    source = renewed;
    renewBeforeExpiry();
  }

  function renewBeforeExpiry(): void {
    clearTimeout(renewal);
    const delay = sourceRefreshDelay(source.expiresAt, Date.now());
    if (delay === undefined) return;
    renewal = setTimeout(async () => {
      const { url } = source;
      await renewAddress(ended.signal);
      if (!ended.signal.aborted && source.url !== url) openStream();
    }, delay);
  }

  openStream();
  renewBeforeExpiry();
  return {
    retry(): void {
      report('loading');
      openStream();
    },
    stop(): void {
      ended.abort();
      current.abort();
      clearTimeout(renewal);
    },
  };
}
