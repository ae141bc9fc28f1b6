import { abortableDelay } from '#base/abortable.ts';
import { retry } from '#base/retry.ts';
import { untilSeen } from '#base/untilSeen.ts';
import { summaryRunsApi } from '#features/summary/runs/api.ts';
import { isSettled, type Moment } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { SummaryRun } from '#models/summary/run.ts';
import { errorStatus, isRetryableError } from '#transport/failures/errors.ts';
import { readDetailAgain } from '../store/readDetail.ts';
import { type MissingPart, missingPart } from './missingPart.ts';
import { openProgressStream, type ProgressStream, type StreamListener } from './momentStream.ts';
import { pollDelay } from './pollDelay.ts';

/** Polling is slower while the service also streams the progress. */
const pollDelaysMs = { alone: 2000, besideStream: 5000 };
const longestRetryDelayMs = 10_000;
/** After this many failed attempts to load the run, only the status of the moment is used. */
const maxRunAttempts = 5;

/** What a poll has found out about a moment. */
export interface MomentUpdate {
  detail: MomentDetail;
  run?: SummaryRun;
  missing?: MissingPart;
}

interface Follower extends StreamListener {
  signal: AbortSignal;
  /** Returns the moment as the page shows it, or undefined if it isn't open. */
  shown?: () => MomentDetail | undefined;
}

/** Whether to repeat the request. After a server error, too, the service may still be processing the moment. */
const isTemporary = (failure: unknown): boolean =>
  isRetryableError(failure) || (errorStatus(failure) ?? 0) >= 500;

const readWithRetries = <Result>(
  read: () => Promise<Result>,
  signal: AbortSignal,
  maxAttempts = Infinity,
): Promise<Result> =>
  retry(
    read,
    (failure, attempt) =>
      isTemporary(failure) && attempt + 1 < maxAttempts
        ? Math.min(longestRetryDelayMs, pollDelaysMs.alone * 2 ** attempt)
        : undefined,
    signal,
  );

async function readRun(
  { summary_run_id: runId }: Moment,
  signal: AbortSignal,
): Promise<SummaryRun | undefined> {
  if (!runId) return undefined;
  const read = () => summaryRunsApi.getSummaryRun(runId);
  return readWithRetries(read, signal, maxRunAttempts).catch(() => undefined);
}

/** Whether nothing is happening to the moment, so that the next polls can be less frequent. */
function isIdle({ moment, live_summary_markdown }: MomentDetail, before?: MomentDetail): boolean {
  if (moment.status !== before?.moment.status) return false;
  return moment.status === 'pending'
    ? live_summary_markdown === before.live_summary_markdown
    : isSettled(moment);
}

/** Waits until the next poll is due, or until the stream ends. `activeAt` is the time of the last change. */
function untilNextPoll(
  activeAt: number,
  stream: ProgressStream | undefined,
  signal: AbortSignal,
): Promise<void> {
  const shortestMs = stream?.isOpen ? pollDelaysMs.besideStream : pollDelaysMs.alone;
  // While the page is hidden, wait until the user comes back.
  const nextPoll = abortableDelay(pollDelay(activeAt, shortestMs), signal).then(() =>
    untilSeen(signal),
  );
  return stream?.isOpen ? Promise.race([stream.end, nextPoll]) : nextPoll;
}

/** Polls a moment while the service processes it, until the caller stops. Throws if the moment has been deleted. */
export async function* followMoment(
  momentId: number,
  { signal, shown, ...listener }: Follower,
): AsyncGenerator<MomentUpdate, never> {
  // The caller can stop by its signal, or by leaving its loop.
  const stopped = new AbortController();
  const stop = () => stopped.abort();
  signal.addEventListener('abort', stop);

  let stream: ProgressStream | undefined;
  let activeAt = performance.now();
  let detail = shown?.();
  const poll = () => readDetailAgain(momentId, () => shown?.() ?? detail);

  try {
    for (let pollsSinceEnd = 0; ; await untilNextPoll(activeAt, stream, signal)) {
      const next = await readWithRetries(poll, signal);
      const { moment } = next;
      // Ignore a response that is older than the previous one.
      if (detail && moment.processing_generation < detail.moment.processing_generation) continue;
      const hasNews = !isIdle(next, detail);
      if (hasNews) activeAt = performance.now();
      detail = next;
      stream ??= openProgressStream(moment, listener, stopped.signal);
      // Show a new moment before its run is loaded, because users wait for the moment after a recording.
      if (hasNews && moment.status === 'pending') yield { detail, missing: 'summary' };
      // Only the run says whether a recording is paused. The stream reports only the processing after it.
      const isStreamed = stream?.isOpen && moment.status === 'processing';
      const run = isStreamed ? undefined : await readRun(moment, signal);
      const missing = missingPart({ detail, run, pollsSinceEnd });
      pollsSinceEnd = missing === 'summary' ? 0 : pollsSinceEnd + 1;
      signal.throwIfAborted();
      yield { detail, run, missing };
    }
  } finally {
    signal.removeEventListener('abort', stop);
    stop();
  }
}
