import { abortError } from '#base/abortable.ts';
import { summaryRunsApi } from '#features/summary/runs/api.ts';
import type { SummaryRun } from '#models/summary/run.ts';
import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import { t } from '#i18n/texts.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isPlaceholderTitle } from '#models/moments/momentTitle.ts';
import type { Moment } from '#models/moments/moment.ts';
import type { MomentStoreHandle } from '../store/storeHandle.ts';
import { readDetail } from '../store/readDetail.ts';
import { knownMoment } from '../store/state.ts';
import { applyMomentDetail } from '../store/applyMomentDetail.ts';
import { showProcessingFailure } from './failureDiagnostics.ts';
import { isRunning } from './missingPart.ts';
import { processingErrorToError } from './processingErrorToError.ts';
import { followProcessing, followShownMoment } from './followProcessing.ts';

function expectSuccess({ status, error }: SummaryRun): void {
  if (status === 'failed' || status === 'cancelled')
    throw processingErrorToError(error, t('errors.summaryFailed'));
}

/** Whether the moment doesn't show the new run yet. */
const isAsBefore = (moment: Moment, before: Moment | undefined, begun: SummaryRun): boolean =>
  moment.summary_run_id !== begun.run_id &&
  moment.summary_run_id === before?.summary_run_id &&
  moment.processing_generation === before?.processing_generation;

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
  store: MomentStoreHandle,
  momentId: number,
  before: Moment | undefined,
  begun: SummaryRun,
  signal: AbortSignal,
): Promise<MomentDetail> {
  for await (const { detail, run, missing } of followShownMoment(store, momentId, signal)) {
    const { moment } = detail;
    // Load the run itself, because the moment refers to the new run only after a delay.
    const isNamedLate =
      moment.summary_run_id !== begun.run_id && moment.summary_run_id === before?.summary_run_id;
    const writing = isNamedLate
      ? await summaryRunsApi.getSummaryRun(begun.run_id).catch(() => undefined)
      : run;
    if (writing) expectSuccess(writing);
    if (isAsBefore(moment, before, begun)) continue;
    if (moment.status === 'failed')
      throw processingErrorToError(moment.processing_error, t('errors.summaryFailed'));
    if (missing !== 'summary' && !(writing && isRunning(writing))) return detail;
    store.set((state) => applyMomentDetail(state, detail));
  }
  throw abortError(signal);
}

async function process(
  store: MomentStoreHandle,
  momentId: number,
  request: () => Promise<SummaryRun>,
  signal: AbortSignal,
): Promise<boolean> {
  const before = knownMoment(store.get(), momentId);
  const begun = await request();
  if (signal.aborted) return false;
  store.jobs.mark(momentId, begun.run_id);
  expectSuccess(begun);
  const summedUp = await followToSummary(store, momentId, before, begun, signal);
  const detail = await withSummaryTitle(store, summedUp);
  if (signal.aborted) return false;
  store.set((state) => applyMomentDetail(state, detail));
  return true;
}

/** Whether the service has started to process the moment again. */
export const hasNewRun = ({ moment }: MomentDetail, before?: Moment): boolean =>
  before !== undefined &&
  (moment.summary_run_id !== before.summary_run_id ||
    moment.processing_generation > before.processing_generation);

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
  const { get, set, work, jobs } = store;
  const before = knownMoment(get(), momentId);

  async function showFailure(failure: unknown, signal: AbortSignal): Promise<boolean> {
    let detail = await readDetail(momentId).catch(() => undefined);
    if (signal.aborted) return false;
    const isAnew = detail !== undefined && hasNewRun(detail, before);
    // The service is still processing the moment, although this request has failed. So wait for the result.
    if (isAnew && detail!.moment.status === 'processing')
      detail = await followProcessing(store, momentId, signal);
    const isOvertaken =
      isAnew && detail?.moment.status === 'done' && detail.summary_document !== null;
    set((state) => {
      const read = detail ? applyMomentDetail(state, detail) : {};
      return isOvertaken
        ? read
        : { ...read, ...showProcessingFailure({ ...state, ...read }, momentId, failure) };
    });
    if (!isOvertaken) throw failure;
    return true;
  }

  const hasResult = await work.during(momentId, control, async (signal) => {
    jobs.takeOver(momentId);
    const endJob = jobs.begin(momentId);
    try {
      return await process(store, momentId, request, signal);
    } catch (failure) {
      return !signal.aborted && (await showFailure(failure, signal));
    } finally {
      endJob();
    }
  });
  return hasResult ?? false;
}
