import { t } from '#i18n/texts.ts';
import { isNotFoundError, ReportedFailure } from '#transport/failures/errors.ts';
import { isSettled, isUnderWay } from '#models/moments/moment.ts';
import type { MomentStoreHandle } from './storeHandle.ts';
import { hasWarning, MomentWarningCode } from '../display/warnings.ts';
import { areLinesLoading } from '../detail/rules/content.ts';
import { summaryRunsApi } from '#features/summary/runs/api.ts';
import type { ExecutiveBrief } from '#models/summary/executiveBrief.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { readDetail, readDetailInSteps } from './readDetail.ts';
import { openDetail, withoutMoment } from './state.ts';
import { applyMomentDetail } from './applyMomentDetail.ts';
import { rereadTranslations } from './translations.ts';

/** The rest of a moment that is shown already. What was changed or read anew since then stays as it is. */
function withRest(shown: MomentDetail, rest: MomentDetail): MomentDetail {
  if (!areLinesLoading(shown)) return shown;
  const { editable_transcript, transcript_load_failed } = rest;
  const { live_summary_markdown, live_summary_snapshot } = rest;
  return {
    ...shown,
    editable_transcript,
    transcript_load_failed,
    live_summary_markdown,
    live_summary_snapshot,
  };
}

/** Whether the service has begun to work on a moment and may not have finished. */
function mayGetMore({ moment, summary_document, warnings }: MomentDetail): boolean {
  const { status, summary_run_id } = moment;
  if (hasWarning(warnings, MomentWarningCode.RECORDING_INCOMPLETE)) return true;
  if (status === 'done' && summary_document) return false;
  return Boolean(summary_run_id) || isUnderWay(moment);
}

/** The one moment that the user looks at. */
export function openMoment(store: MomentStoreHandle) {
  const { get, set, work, jobs } = store;

  async function followIfAwaited(detail: MomentDetail, signal: AbortSignal): Promise<void> {
    const { id } = detail.moment;
    const isFollowed = store.watches.has(id) || store.processing.isRunning(id);
    if (isFollowed || !mayGetMore(detail)) return;
    const { followProcessing } = await import('../processing/followProcessing.ts');
    await followProcessing(store, id, signal);
  }

  /** Does something for the open moment until the user leaves it. What went wrong stands in the state. */
  async function whileOpen(
    momentId: number,
    doWork: (signal: AbortSignal) => Promise<void>,
  ): Promise<void> {
    store.opening?.control.abort();
    const opening = { momentId, control: new AbortController() };
    store.opening = opening;
    await work.during(momentId, opening.control, (signal) =>
      doWork(signal).catch((error: unknown) => {
        if (signal.aborted) return;
        if (isNotFoundError(error)) set((state) => withoutMoment(state, momentId));
        set({ opening: { momentId, loading: false, error } });
      }),
    );
  }

  /** Where the list knows a finished summary, nobody waits for the moment before its picture is asked for. */
  function askForBrief(momentId: number): void {
    const row = get().moments.find(({ id }) => id === momentId);
    if (row?.status !== 'done' || !row.summary_run_id) return;
    const answer = summaryRunsApi.getExecutiveBrief(row.summary_run_id);
    // Whoever takes it is told. The user may leave before.
    answer.catch(() => {});
    store.opening!.brief = { runId: row.summary_run_id, answer };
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
      return applyMomentDetail(state, shown ? withRest(shown, detail) : detail);
    });
    if (isSettled(detail.moment)) jobs.clearIdle(momentId);
    await followIfAwaited(detail, signal);
  }

  return {
    /** Opens a moment, and follows its processing to the end. What went wrong stands in the state. */
    async loadMoment(momentId: number): Promise<void> {
      if (work.isDeleted(momentId)) {
        const error = new ReportedFailure(t('detail.unavailable'), undefined, 404);
        set({ opening: { momentId, loading: false, error } });
        return;
      }
      set({ currentDetail: undefined, opening: { momentId, loading: true } });
      await whileOpen(momentId, (signal) => {
        askForBrief(momentId);
        return openAndFollow(momentId, signal);
      });
    },

    /** The picture of a summary. What was asked for when its moment was opened is taken once. */
    loadBrief(runId: string): Promise<ExecutiveBrief | null> {
      const { opening } = store;
      const asked = opening?.brief;
      if (asked?.runId !== runId) return summaryRunsApi.getExecutiveBrief(runId);
      opening!.brief = undefined;
      return asked.answer;
    },

    /** The user has left. What is shown stays. */
    cancelMomentLoad(): void {
      store.opening?.control.abort();
      store.opening = undefined;
      set({ opening: { loading: false } });
    },

    /** Reads a moment again, wherever it is shown, if that `isWanted` by then. Fails as the reading does. */
    async refreshMoment(
      momentId: number,
      isWanted: (detail: MomentDetail) => boolean = () => true,
    ): Promise<void> {
      const shown = openDetail(get(), momentId);
      const [detail, translations] = await Promise.all([
        readDetail(momentId),
        rereadTranslations(shown),
      ]);
      if (!isWanted(detail)) return;
      const isSameRun = detail.moment.summary_run_id === shown?.moment.summary_run_id;
      const summary_documents = isSameRun ? translations : [];
      set((state) => applyMomentDetail(state, { ...detail, summary_documents }));
      // Another device may have had it done anew.
      const { opening } = store;
      if (opening?.momentId === momentId && opening.control.signal.aborted)
        void whileOpen(momentId, (signal) => followIfAwaited(detail, signal));
    },
  };
}
