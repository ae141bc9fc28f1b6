import type { SummaryRun } from '#records/summary/run.ts';
import { inDocumentTurn } from '#ui/saving/documentTurns.ts';
import { t } from '#texts/texts.ts';
import { momentsApi } from '#records/moments/api.ts';
import type { MomentDetail } from '#records/moments/momentDetail.ts';
import { isPlaceholderTitle } from '../momentTitle.ts';
import type { Moment } from '#records/moments/moment.ts';
import type { MomentStoreAccess } from '../store/access.ts';
import { readDetail } from '../store/readDetail.ts';
import { knownMoment, openDetail } from '../store/state.ts';
import { takeDetail } from '../store/takeDetail.ts';
import { watchRecordingArrival, watchTranscriptArrival } from './arrivals.ts';
import { showProcessingFailure } from './failureDiagnostics.ts';
import { followByReading, followByStream } from './followProcessing.ts';
import { processingErrorToError } from './processingErrorToError.ts';
import { progressFromRun } from './runProgress.ts';

function expectSuccess({ status, error }: SummaryRun): void {
  if (status === 'failed' || status === 'cancelled')
    throw processingErrorToError(error, t('errors.summaryFailed'));
}

async function followRun(
  store: MomentStoreAccess,
  momentId: number,
  begun: SummaryRun,
  signal: AbortSignal,
): Promise<SummaryRun> {
  void watchTranscriptArrival(store, momentId, signal);
  void watchRecordingArrival(store, momentId, signal);
  async function hint() {
    const { moment } = await momentsApi.getMoment(momentId);
    const { summary_run_id, processing_generation: generation } = moment;
    return { runId: summary_run_id ?? (generation ? undefined : begun.run_id), generation };
  }
  return followByStream(store, momentId, begun, hint, signal);
}

/** A moment that the client named by itself is called what its summary is called. */
const withSummaryTitle = (store: MomentStoreAccess, detail: MomentDetail): Promise<MomentDetail> =>
  inDocumentTurn(`moment:${detail.moment.id}`, async () => {
    // The user may have named it since it was read.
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

async function process(
  store: MomentStoreAccess,
  momentId: number,
  request: () => Promise<SummaryRun>,
  signal: AbortSignal,
): Promise<boolean> {
  const begun = await request();
  if (signal.aborted) return false;
  store.jobs.mark(momentId, begun.run_id);
  expectSuccess(begun);
  const run =
    begun.status === 'completed' ? begun : await followRun(store, momentId, begun, signal);
  const settled = await followByReading(store, momentId, run, signal, (ended) => {
    expectSuccess(ended);
    store.jobs.merge(momentId, progressFromRun(ended));
  });
  if (!settled) return false;
  const { status, processing_error } = settled.detail.moment;
  if (status === 'failed')
    throw processingErrorToError(processing_error, t('errors.summaryFailed'));
  const detail = await withSummaryTitle(store, await readDetail(momentId));
  if (signal.aborted) return false;
  store.set((state) => takeDetail(state, detail));
  return true;
}

/** Whether another pass over the moment has ended well in the meantime. */
const isNewResult = ({ moment, summary_document }: MomentDetail, before?: Moment): boolean =>
  before !== undefined &&
  moment.status === 'done' &&
  summary_document !== null &&
  (moment.summary_run_id !== before.summary_run_id ||
    moment.processing_generation > before.processing_generation);

/**
 * Has the service process a moment, and shows how far it is and what comes of it. Fails as the processing does. False
 * when nothing came of it, because nobody needs it any more.
 */
export async function runProcessing(
  store: MomentStoreAccess,
  momentId: number,
  request: () => Promise<SummaryRun>,
  control: AbortController,
): Promise<boolean> {
  const { get, set, work, jobs } = store;
  const before = knownMoment(get(), momentId);

  async function showFailure(failure: unknown, signal: AbortSignal): Promise<boolean> {
    const detail = await readDetail(momentId).catch(() => undefined);
    if (signal.aborted) return false;
    const isOvertaken = detail !== undefined && isNewResult(detail, before);
    set((state) => {
      const read = detail ? takeDetail(state, detail) : {};
      if (!isOvertaken)
        return { ...read, ...showProcessingFailure({ ...state, ...read }, momentId, failure) };
      return openDetail(state, momentId) ? { ...read, error: undefined } : read;
    });
    if (!isOvertaken) throw failure;
    return true;
  }

  const hasResult = await work.during(momentId, control, async (signal) => {
    jobs.takeOver(momentId);
    const endJob = jobs.begin(momentId);
    if (openDetail(get(), momentId)) set({ error: undefined });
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
