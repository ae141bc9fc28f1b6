import { abortableDelay } from '#base/abortable.ts';
import { untilOnline } from '#base/untilSeen.ts';
import {
  liveRetryDelay,
  type PlaybackSource,
  type RefreshSource,
  sourceRefreshDelay,
} from './liveSource.ts';
import type { OpenStream } from './openStream.ts';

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

/** How long a stream may stall before it is opened again. A player can't follow a stream that was restarted. */
const longestStallMs = 4000;

/** After every third failure, the service is asked for a new address. */
const renewalPeriod = 3;

/** Plays a live stream. After a failure, the stream is opened again, until `stop` is called. */
export function keepPlaying(
  video: HTMLVideoElement,
  { source: first, open, play, refreshSource, failuresUntilError, handOver, report }: LivePlayback,
) {
  let source = first;
  let failures = 0;
  let current = new AbortController();
  let renewal: ReturnType<typeof setTimeout> | undefined;

  function begin(): void {
    current.abort();
    current = new AbortController();
    const { signal } = current;
    let hasFailed = false;

    async function fail(): Promise<void> {
      if (hasFailed || signal.aborted) return;
      hasFailed = true;
      failures += 1;
      if (handOver && failures >= 2) return handOver();
      report(failures >= failuresUntilError ? 'error' : 'loading');
      await abortableDelay(liveRetryDelay(failures), signal);
      await untilOnline(signal);
      if (failures % renewalPeriod === 0) await renew(signal);
      if (!signal.aborted) begin();
    }
    // `fail` rejects if the stream is closed during its delay.
    const onFailure = () => void fail().catch(() => {});

    const listening = { signal };
    let hasPlayed = false;
    let stall: ReturnType<typeof setTimeout> | undefined;
    const endStall = () => clearTimeout(stall);
    video.addEventListener(
      'waiting',
      () => {
        endStall();
        // A stream that has never played may just be slow to start.
        if (hasPlayed) stall = setTimeout(onFailure, longestStallMs);
      },
      listening,
    );
    video.addEventListener('pause', endStall, listening);
    signal.addEventListener('abort', endStall);
    video.addEventListener(
      'playing',
      () => {
        endStall();
        hasPlayed = true;
        failures = 0;
        report('playing');
      },
      listening,
    );
    video.addEventListener('error', onFailure, listening);
    open(video, { url: source.url, signal, onFailure }).then((canPlay) => {
      if (signal.aborted) return;
      if (canPlay) play(video);
      else if (handOver) handOver();
      else report('error');
    }, onFailure);
  }

  /** Gets a new address from the service. If that fails, the old address stays in use. */
  async function renew(signal?: AbortSignal): Promise<void> {
    const renewed = await refreshSource().catch(() => undefined);
    if (!renewed || signal?.aborted) return;
    source = renewed;
    renewInTime();
  }

  function renewInTime(): void {
    clearTimeout(renewal);
    const delay = sourceRefreshDelay(source.expiresAt, Date.now());
    if (delay === undefined) return;
    renewal = setTimeout(async () => {
      const { url } = source;
      await renew(ended.signal);
      if (!ended.signal.aborted && source.url !== url) begin();
    }, delay);
  }

  const ended = new AbortController();
  begin();
  renewInTime();
  return {
    retry(): void {
      report('loading');
      begin();
    },
    stop(): void {
      ended.abort();
      current.abort();
      clearTimeout(renewal);
    },
  };
}
