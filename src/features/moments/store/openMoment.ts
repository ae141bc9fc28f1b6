import { summaryRunsApi } from '#features/summary/runs/api.ts';
import { t } from '#i18n/texts.ts';
import { isSettled, isUnderWay } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { ExecutiveBrief } from '#models/summary/executiveBrief.ts';
import { isNotFoundError, ReportedFailure } from '#transport/failures/errors.ts';
import { areLinesLoading } from '../detail/rules/content.ts';
import { hasWarning, MomentWarningCode } from '../display/warnings.ts';
import { applyMomentDetail } from './applyMomentDetail.ts';
import { readDetail, readDetailInSteps } from './readDetail.ts';
import { openDetail, withoutMoment } from './state.ts';
import type { MomentStoreHandle } from './storeHandle.ts';
import { rereadTranslations } from './translations.ts';

/** Adds the parts that have loaded later to the shown moment, unless the moment already has them. */
function withLateParts(shown: MomentDetail, complete: MomentDetail): MomentDetail {
  if (!areLinesLoading(shown)) return shown;
  const { editable_transcript, transcript_load_failed } = complete;
  const { live_summary_markdown, live_summary_snapshot } = complete;
  return {
    ...shown,
    editable_transcript,
    transcript_load_failed,
    live_summary_markdown,
    live_summary_snapshot,
  };
}

/** Whether the service may still add a part to the moment, such as its summary. */
function mayGetMore({ moment, summary_document, warnings }: MomentDetail): boolean {
  const { status, summary_run_id } = moment;
  if (hasWarning(warnings, MomentWarningCode.RECORDING_INCOMPLETE)) return true;
  if (status === 'done' && summary_document) return false;
  return Boolean(summary_run_id) || isUnderWay(moment);
}

/** Manages the moment whose page is open. */
export function openMoment(store: MomentStoreHandle) {
  const { get, set, work, jobs } = store;

  /** Follows the processing of the open moment, unless another function does, or the moment is finished. */
  async function followIfUnfinished(detail: MomentDetail, signal: AbortSignal): Promise<void> {
    const { id } = detail.moment;
    const isFollowed = store.watches.has(id) || store.processing.isRunning(id);
    if (isFollowed || !mayGetMore(detail)) return;
    const { followProcessing } = await import('../processing/followProcessing.ts');
    await followProcessing(store, id, signal);
  }

  /** Removes the moment from all lists if the error says that another device has deleted the moment. */
  function removeIfDeleted(momentId: number, error: unknown): void {
    if (isNotFoundError(error)) set((state) => withoutMoment(state, momentId));
  }

  /** Runs work for the open moment, and cancels it when the user leaves. Errors are stored in the state. */
  async function whileOpen(
    momentId: number,
    doWork: (signal: AbortSignal) => Promise<void>,
  ): Promise<void> {
    store.openPage?.control.abort();
    const control = new AbortController();
    store.openPage = { momentId, control };
    await work.during(momentId, control, (signal) =>
      doWork(signal).catch((error: unknown) => {
        if (signal.aborted) return;
        removeIfDeleted(momentId, error);
        set({ opening: { momentId, loading: false, error } });
      }),
    );
  }

  /** Requests the executive brief while the moment is still loading, to show it earlier. */
  function requestBrief(momentId: number): void {
    const row = get().moments.find(({ id }) => id === momentId);
    if (row?.status !== 'done' || !row.summary_run_id) return;
    const response = summaryRunsApi.getExecutiveBrief(row.summary_run_id);
    // Ignore the error here. The caller of `loadBrief` handles it.
    response.catch(() => {});
    store.openPage!.brief = { runId: row.summary_run_id, response };
  }

  async function openAndFollow(momentId: number, signal: AbortSignal): Promise<void> {
    const detail = await readDetailInSteps(momentId, signal, {
      show(first) {
        if (!signal.aborted) set({ currentDetail: first, opening: { loading: false } });
      },
      showBeginning(transcript_beginning) {
        const shown = openDetail(get(), momentId);
        if (shown && !signal.aborted) set({ currentDetail: { ...shown, transcript_beginning } });
      },
    });
    if (signal.aborted) return;
    set((state) => {
      const shown = openDetail(state, momentId);
      return applyMomentDetail(state, shown ? withLateParts(shown, detail) : detail);
    });
    if (isSettled(detail.moment)) jobs.clearIdle(momentId);
    await followIfUnfinished(detail, signal);
  }

  return {
    /** Opens a moment and follows its processing to the end. Errors are stored in the state. */
    async loadMoment(momentId: number): Promise<void> {
      if (work.deleted.has(momentId)) {
        const error = new ReportedFailure(t('detail.unavailable'), undefined, 404);
        set({ opening: { momentId, loading: false, error } });
        return;
      }
      set({ currentDetail: undefined, opening: { momentId, loading: true } });
      await whileOpen(momentId, (signal) => {
        requestBrief(momentId);
        return openAndFollow(momentId, signal);
      });
    },

    /**
     * Returns the executive brief of a run. If it has already been requested with the moment, no new request is sent.
     */
    loadBrief(runId: string): Promise<ExecutiveBrief | null> {
      const { openPage } = store;
      const requested = openPage?.brief;
      if (requested?.runId !== runId) return summaryRunsApi.getExecutiveBrief(runId);
      openPage!.brief = undefined;
      return requested.response;
    },

    /** Call this when the user leaves the page of a moment. The moment itself stays in the state. */
    cancelMomentLoad(): void {
      store.openPage?.control.abort();
      store.openPage = undefined;
      set({ opening: { loading: false } });
    },

    /** Loads a moment again and updates it wherever it is shown, unless `mayShow` rejects the response. */
    async refreshMoment(
      momentId: number,
      mayShow: (detail: MomentDetail) => boolean = () => true,
    ): Promise<void> {
      const shown = openDetail(get(), momentId);
      const [detail, translations] = await Promise.all([
        readDetail(momentId),
        rereadTranslations(shown),
      ]).catch((error: unknown) => {
        removeIfDeleted(momentId, error);
        throw error;
      });
      if (!mayShow(detail)) return;
      const isSameRun = detail.moment.summary_run_id === shown?.moment.summary_run_id;
      const summary_documents = isSameRun ? translations : [];
      set((state) => applyMomentDetail(state, { ...detail, summary_documents }));
      // Another device may have started the processing again, so follow it.
      const { openPage } = store;
      if (openPage?.momentId === momentId && openPage.control.signal.aborted)
        void whileOpen(momentId, (signal) => followIfUnfinished(detail, signal));
    },
  };
}
