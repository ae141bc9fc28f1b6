import { abortableDelay } from '#base/abortable.ts';
import { retry } from '#base/retry.ts';
import { untilSeen } from '#base/untilSeen.ts';
import { summaryRunsApi } from '#features/summary/runs/api.ts';
import type { SpeakerReviewPrompt } from '#features/speakers/review/prompt.ts';
import { isSettled, type Moment } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { SummaryRun } from '#models/summary/run.ts';
import { errorStatus, isRetryableError } from '#transport/failures/errors.ts';
import { readDetailAgain } from '../store/readDetail.ts';
import { pollDelay } from './pollDelay.ts';
import type { SummaryJobProgress } from './jobProgress.ts';
import { type MissingPart, missingPart } from './missingPart.ts';
import { streamMomentProgress } from './momentStream.ts';

/** Polling is slower while the service also streams the progress. */
const pollDelaysMs = { alone: 2000, besideStream: 5000 };
const longestPauseMs = 10_000;
/** After this many failed attempts to load the run, only the status of the moment is used. */
const triesOfRun = 5;

export interface MomentNews {
  detail: MomentDetail;
  run?: SummaryRun;
  missing?: MissingPart;
}

interface Follower {
  signal: AbortSignal;
  /** Returns the moment as the page shows it, or undefined if it isn't open. */
  shown?: () => MomentDetail | undefined;
  onProgress?: (progress: SummaryJobProgress) => void;
  onReview?: (review: SpeakerReviewPrompt) => void;
}

/** Whether to repeat the request. After a server error, too, the service may still be processing the moment. */
const isTemporary = (failure: unknown): boolean =>
  isRetryableError(failure) || (errorStatus(failure) ?? 0) >= 500;

/** Polls a moment while the service processes it, until the caller stops. Throws if the moment has been deleted. */
export async function* followMoment(
  momentId: number,
  { signal, shown, onProgress, onReview }: Follower,
): AsyncGenerator<MomentNews, never> {
  const listening = new AbortController();
  const leave = () => listening.abort();
  signal.addEventListener('abort', leave);
  let stream: Promise<void> | undefined;
  let isStreaming = false;

  function listen(moment: Moment) {
    const { summary_run_id: runId, processing_generation: generation } = moment;
    if (stream || isSettled(moment) || (!runId && generation === 0)) return;
    isStreaming = true;
    const progress = (news: SummaryJobProgress) => onProgress?.(news);
    stream = streamMomentProgress(momentId, progress, listening.signal, { runId, generation })
      .then((end) => {
        if (end.status === 'completed' && end.speaker_review) onReview?.(end.speaker_review);
      })
      // Without the stream, polling finds out how the processing ends.
      .catch(() => {})
      .finally(() => (isStreaming = false));
  }

  const untilRead = <Result>(read: () => Promise<Result>, tries = Infinity): Promise<Result> =>
    retry(
      read,
      (failure, attempt) =>
        isTemporary(failure) && attempt + 1 < tries
          ? Math.min(longestPauseMs, pollDelaysMs.alone * 2 ** attempt)
          : undefined,
      signal,
    );

  async function readRun({ summary_run_id: runId }: Moment): Promise<SummaryRun | undefined> {
    if (!runId) return undefined;
    return untilRead(() => summaryRunsApi.getSummaryRun(runId), triesOfRun).catch(() => undefined);
  }

  let changedAt = performance.now();
  function pause(): Promise<void> {
    const shortest = isStreaming ? pollDelaysMs.besideStream : pollDelaysMs.alone;
    // While the page is hidden, wait until the user comes back.
    const delay = abortableDelay(pollDelay(changedAt, shortest), signal);
    const nextLook = delay.then(() => untilSeen(signal));
    return isStreaming ? Promise.race([stream, nextLook]) : nextLook;
  }

  let detail = shown?.();
  const poll = () => untilRead(() => readDetailAgain(momentId, () => shown?.() ?? detail));

  try {
    for (let pollsSinceEnd = 0; ; await pause()) {
      const next = await poll();
      const { moment } = next;
      // Ignore a response that is older than the previous one.
      if (detail && moment.processing_generation < detail.moment.processing_generation) continue;
      const isSame =
        moment.status === 'pending'
          ? detail?.live_summary_markdown === next.live_summary_markdown
          : isSettled(moment);
      const isIdle = isSame && moment.status === detail?.moment.status;
      if (!isIdle) changedAt = performance.now();
      detail = next;
      listen(moment);
      // Show a new moment before its run is loaded, because users wait for the moment after a recording.
      if (!isIdle && moment.status === 'pending') yield { detail, missing: 'summary' };
      // Only the run says whether a recording is paused. The stream reports only the processing after it.
      const isStreamed = isStreaming && moment.status === 'processing';
      const run = isStreamed ? undefined : await readRun(moment);
      const missing = missingPart({ detail, run, pollsSinceEnd });
      pollsSinceEnd = missing === 'summary' ? 0 : pollsSinceEnd + 1;
      signal.throwIfAborted();
      yield { detail, run, missing };
    }
  } finally {
    signal.removeEventListener('abort', leave);
    leave();
  }
}
