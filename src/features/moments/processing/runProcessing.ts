import { abortError } from '#base/abortable.ts';
import { summaryRunsApi } from '#features/summary/runs/api.ts';
import { t } from '#i18n/texts.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { Moment } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isPlaceholderTitle } from '#models/moments/momentTitle.ts';
import type { SummaryRun } from '#models/summary/run.ts';
import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import { applyMomentDetail } from '../store/applyMomentDetail.ts';
import { readDetail } from '../store/readDetail.ts';
import { knownMoment } from '../store/state.ts';
import type { MomentStoreHandle } from '../store/storeHandle.ts';
import { showProcessingFailure } from './failureDiagnostics.ts';
import { followProcessing, followShownMoment } from './followProcessing.ts';
import { isRunning } from './missingPart.ts';
import { processingErrorToError } from './processingErrorToError.ts';

/** A request to process a moment. */
interface ProcessingJob {
  store: MomentStoreHandle;
  momentId: number;
  /** The moment as it was before the request. Undefined if this page didn't know it. */
  before?: Moment;
  request: () => Promise<SummaryRun>;
  signal: AbortSignal;
}

function expectSuccess({ status, error }: SummaryRun): void {
  if (status === 'failed' || status === 'cancelled')
    throw processingErrorToError(error, t('errors.summaryFailed'));
}

/** Replaces a placeholder title of the moment with the title of its summary. */
const withSummaryTitle = (store: MomentStoreHandle, detail: MomentDetail): Promise<MomentDetail> =>
  withDocumentLock(`moment:${detail.moment.id}`, async () => {
    // The user may have changed the title after the moment was loaded.
    const named = knownMoment(store.get(), detail.moment.id);
    const moment =
      named && !isPlaceholderTitle(named.title)
        ? { ...detail.moment, title: named.title }
        : detail.moment;
    const title = detail.summary_document?.title.trim();
    if (!title || title === moment.title || !isPlaceholderTitle(moment.title))
      return { ...detail, moment };
    const renamed = await momentsApi.updateMoment(moment.id, { title }).catch(() => moment);
    return { ...detail, moment: renamed };
  });

/** Resolves to the moment once the new run has created the summary. */
async function followToSummary(
  { store, momentId, before, signal }: ProcessingJob,
  newRunId: string,
): Promise<MomentDetail> {
  for await (const { detail, run, missing } of followShownMoment(store, momentId, signal)) {
    const { moment } = detail;
    const { summary_run_id: runId, processing_generation: generation } = moment;
    // The moment refers to the new run only after a delay. Until then, load the new run by its id.
    const hasOldRun = runId !== newRunId && runId === before?.summary_run_id;
    const newRun = hasOldRun
      ? await summaryRunsApi.getSummaryRun(newRunId).catch(() => undefined)
      : run;
    if (newRun) expectSuccess(newRun);
    if (hasOldRun && generation === before?.processing_generation) continue;
    if (moment.status === 'failed')
      throw processingErrorToError(moment.processing_error, t('errors.summaryFailed'));
    if (missing !== 'summary' && !(newRun && isRunning(newRun))) return detail;
    store.set((state) => applyMomentDetail(state, detail));
  }
  throw abortError(signal);
}

/** Sends the request, and resolves to the moment with its new summary. Resolves to undefined if the job was cancelled. */
async function process(job: ProcessingJob): Promise<MomentDetail | undefined> {
  const { store, momentId, request, signal } = job;
  const newRun = await request();
  if (signal.aborted) return undefined;
  store.jobs.mark(momentId, newRun.run_id);
  expectSuccess(newRun);
  return withSummaryTitle(store, await followToSummary(job, newRun.run_id));
}

/** Whether the service has started to process the moment again. */
export const hasNewRun = ({ moment }: MomentDetail, before?: Moment): boolean =>
  before !== undefined &&
  (moment.summary_run_id !== before.summary_run_id ||
    moment.processing_generation > before.processing_generation);

/**
 * Loads the moment after a failure. If the service is processing the moment all the same, waits until it has finished.
 */
async function readAfterFailure(job: ProcessingJob): Promise<MomentDetail | undefined> {
  const { store, momentId, before, signal } = job;
  const detail = await readDetail(momentId).catch(() => undefined);
  const isProcessed =
    detail !== undefined && detail.moment.status === 'processing' && hasNewRun(detail, before);
  return isProcessed && !signal.aborted ? followProcessing(store, momentId, signal) : detail;
}

/**
 * Starts the processing of a moment, and shows its progress and result. Rejects if the processing fails. Resolves to
 * false if the work was cancelled.
 */
export async function runProcessing(
  store: MomentStoreHandle,
  momentId: number,
  request: () => Promise<SummaryRun>,
  control: AbortController,
): Promise<boolean> {
  const before = knownMoment(store.get(), momentId);

  const hasResult = await store.work.during(momentId, control, async (signal) => {
    const job = { store, momentId, before, request, signal };
    store.jobs.forgetEarlier(momentId);
    const endJob = store.jobs.begin(momentId);
    try {
      const detail = await process(job);
      if (!detail || signal.aborted) return false;
      store.set((state) => applyMomentDetail(state, detail));
      return true;
    } catch (failure) {
      if (signal.aborted) return false;
      const detail = await readAfterFailure(job);
      if (signal.aborted) return false;
      if (detail) store.set((state) => applyMomentDetail(state, detail));
      // Another window or device may have requested the summary, too.
      const isDone = detail?.moment.status === 'done' && detail.summary_document !== null;
      if (isDone && hasNewRun(detail, before)) return true;
      store.set((state) => showProcessingFailure(state, momentId, failure));
      throw failure;
    } finally {
      endJob();
    }
  });
  return hasResult ?? false;
}
