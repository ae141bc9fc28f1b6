import { growingDelay } from '#base/growingDelay.ts';
import { abortableDelay } from '#base/abortable.ts';
import { retry } from '#base/retry.ts';
import type { SummaryRun } from '#records/summary/run.ts';
import { summaryRunsApi } from '#features/summary/runs/api.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
import { momentsApi } from '#records/moments/api.ts';
import type { MomentDetail } from '#records/moments/momentDetail.ts';

export interface FollowRunOptions {
  intervalMs?: number;
  /** Ends the following, which gives nothing then. */
  signal?: AbortSignal;
  /** Names the run to read next, where the service may have replaced it. */
  resolveRunId?: () => Promise<string | undefined>;
  onUpdate?: (run: SummaryRun) => void;
  /** The run may be older than its last news: reads it once more before anything else. */
  refreshInitial?: boolean;
  /** The moment as it is shown already. */
  initialDetail?: Pick<MomentDetail, 'moment'>;
  /** Takes the run at its end. What it throws ends the following. */
  onTerminal?: (run: SummaryRun) => void;
}

export const isTerminalRun = ({ status }: SummaryRun): boolean =>
  status === 'completed' || status === 'failed' || status === 'cancelled';

/** How long a read waits that failed so many times before. */
export const delayAfterFailures = (interval: number, failures: number): number =>
  growingDelay(Math.min(failures, 5), interval);

/** Nothing for work that was stopped. */
async function unlessStopped<Result>(
  signal: AbortSignal | undefined,
  work: () => Promise<Result>,
): Promise<Result | undefined> {
  if (signal?.aborted) return undefined;
  try {
    const result = await work();
    return signal?.aborted ? undefined : result;
  } catch (failure) {
    if (signal?.aborted) return undefined;
    throw failure;
  }
}

/** Reads again and again while the failures are passing ones. */
const readPatiently = <Result>(
  read: () => Promise<Result>,
  { intervalMs = 1500, signal }: FollowRunOptions,
): Promise<Result> =>
  retry(
    read,
    (failure, attempt) =>
      isRetryableError(failure) ? delayAfterFailures(intervalMs, attempt) : undefined,
    signal,
  );

const readRun = (runId: string, options: FollowRunOptions): Promise<SummaryRun> =>
  readPatiently(
    async () => summaryRunsApi.getSummaryRun((await options.resolveRunId?.()) ?? runId),
    options,
  );

const waitForNext = ({ intervalMs = 1500, signal }: FollowRunOptions): Promise<void> =>
  abortableDelay(intervalMs, signal);

async function readToEnd(run: SummaryRun, options: FollowRunOptions): Promise<SummaryRun> {
  for (let current = run; ; current = await readRun(current.run_id, options)) {
    options.onUpdate?.(current);
    if (isTerminalRun(current)) return current;
    await waitForNext(options);
  }
}

/** Reads a moment until it shows how its run has ended, or that of a newer one. */
async function readSettled(
  momentId: number,
  run: SummaryRun,
  options: FollowRunOptions,
): Promise<MomentDetail> {
  let newest = options.initialDetail?.moment.processing_generation ?? 0;
  let newestRun: string | undefined;
  for (;;) {
    const detail = await readPatiently(() => momentsApi.getMoment(momentId), options);
    const { summary_run_id: runId, processing_generation: generation, status } = detail.moment;
    const isOtherOfNewest =
      generation > 0 && generation === newest && newestRun !== undefined && newestRun !== runId;
    if (runId && generation >= newest && !isOtherOfNewest) {
      newest = generation;
      newestRun = runId;
      const isDone = status === 'done' && (runId !== run.run_id || run.status === 'completed');
      if (isDone || status === 'failed') return detail;
    }
    await waitForNext(options);
  }
}

/** Reads a run, however long the service cannot be reached. */
export const fetchSummaryRunWithRetry = (
  runId: string,
  options: FollowRunOptions = {},
): Promise<SummaryRun | undefined> => unlessStopped(options.signal, () => readRun(runId, options));

/** Follows a run until it has ended. */
export const pollRunUntilTerminal = (
  run: SummaryRun,
  options: FollowRunOptions = {},
): Promise<SummaryRun | undefined> => unlessStopped(options.signal, () => readToEnd(run, options));

/** Follows a run to its end, and its moment until it shows that end. */
export const followRunToDetail = (
  momentId: number,
  run: SummaryRun,
  options: FollowRunOptions = {},
): Promise<{ run: SummaryRun; detail: MomentDetail } | undefined> =>
  unlessStopped(options.signal, async () => {
    const needsNews = options.refreshInitial && !isTerminalRun(run);
    const current = needsNews ? await readRun(run.run_id, options) : run;
    const ended = await readToEnd(current, options);
    options.onTerminal?.(ended);
    return { run: ended, detail: await readSettled(momentId, ended, options) };
  });
