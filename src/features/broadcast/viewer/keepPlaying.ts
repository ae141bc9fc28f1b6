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
  /** The failure from which on the viewer is told. */
  toldFailure: number;
  /** Takes over after the second failure, or where the browser cannot play the stream. */
  handOver?: () => void;
  report: (status: LivePlayerStatus) => void;
}

/** How long a stream may stand still. A player follows one that was begun anew only from its start. */
const longestStallMs = 4000;

/** A new address is asked for after each third failure. */
const renewalPeriod = 3;

/** Plays a live stream for as long as a session lasts, whatever fails meanwhile. */
export function keepPlaying(
  video: HTMLVideoElement,
  { source: first, open, play, refreshSource, toldFailure, handOver, report }: LivePlayback,
) {
  let source = first;
  let failures = 0;
  let run = new AbortController();
  let renewal: ReturnType<typeof setTimeout> | undefined;

  function begin(): void {
    run.abort();
    run = new AbortController();
    const { signal } = run;
    let hasFailed = false;

    async function fail(): Promise<void> {
      if (hasFailed || signal.aborted) return;
      hasFailed = true;
      failures += 1;
      if (handOver && failures >= 2) return handOver();
      report(failures >= toldFailure ? 'error' : 'loading');
      await abortableDelay(liveRetryDelay(failures), signal);
      await untilOnline(signal);
      if (failures % renewalPeriod === 0) await renew(signal);
      if (!signal.aborted) begin();
    }
    // An ended run fails in its delay.
    const onFailure = () => void fail().catch(() => {});

    const listening = { signal };
    let hasPlayed = false;
    let stall: ReturnType<typeof setTimeout> | undefined;
    const endStall = () => clearTimeout(stall);
    video.addEventListener(
      'waiting',
      () => {
        endStall();
        // What has not begun yet may just be slow.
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

  /** An address that could not be renewed is used as long as it works. */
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
      run.abort();
      clearTimeout(renewal);
    },
  };
}
