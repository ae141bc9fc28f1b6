import { t } from '#texts/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isForbiddenError, isNotFoundError } from '#transport/failures/errors.ts';
import { isSettled } from '#records/moments/moment.ts';
import type { MomentStoreAccess } from './access.ts';
import { linesAwaited } from '../detail/rules/content.ts';
import type { MomentDetail } from '#records/moments/momentDetail.ts';
import { readDetail, readDetailInSteps } from './readDetail.ts';
import { openDetail } from './state.ts';
import { takeDetail } from './takeDetail.ts';
import { rereadTranslations } from './translations.ts';

/** The rest of a moment that is shown already. What was changed or read anew since then stays as it is. */
function withRest(shown: MomentDetail, rest: MomentDetail): MomentDetail {
  if (!linesAwaited(shown)) return shown;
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
function mayGetMore({ moment, summary_document }: MomentDetail): boolean {
  const { status, summary_run_id } = moment;
  if (status === 'done' && summary_document) return false;
  return Boolean(summary_run_id) || status === 'pending' || status === 'processing';
}

/** The one moment that the user looks at. */
export function openMoment(store: MomentStoreAccess) {
  const { get, set, work, jobs } = store;

  async function openAndFollow(momentId: number, signal: AbortSignal): Promise<void> {
    const detail = await readDetailInSteps(momentId, signal, {
      show(first) {
        if (!signal.aborted) set({ currentDetail: first, detailLoading: false });
      },
      showBeginning(transcript_beginning) {
        const shown = openDetail(get(), momentId);
        if (shown && !signal.aborted) set({ currentDetail: { ...shown, transcript_beginning } });
      },
    });
    if (signal.aborted) return;
    set((state) => {
      const shown = openDetail(state, momentId);
      return takeDetail(state, shown ? withRest(shown, detail) : detail);
    });
    if (isSettled(detail.moment)) jobs.clearIdle(momentId);
    const isFollowed = store.watches.has(momentId) || store.processing.isRunning(momentId);
    if (isFollowed || !mayGetMore(detail)) return;
    const { showWhatComes } = await import('../processing/showWhatComes.ts');
    await showWhatComes(store, momentId, signal);
  }

  function showFailure(momentId: number, failure: unknown): void {
    const message = errorMessage(failure);
    set({ error: message });
    if (get().currentDetail) return;
    set({
      detailLoadCause: failure,
      detailLoadError: {
        momentId,
        message,
        unavailable: isNotFoundError(failure) || isForbiddenError(failure),
      },
    });
  }

  return {
    /** Opens a moment, and follows its processing to the end. What went wrong stands in the state. */
    async loadMoment(momentId: number): Promise<void> {
      if (work.isDeleted(momentId)) {
        const message = t('detail.unavailable');
        set({ detailLoadError: { momentId, message, unavailable: true } });
        return;
      }
      store.opening?.control.abort();
      const opening = { momentId, control: new AbortController() };
      store.opening = opening;
      set({
        currentDetail: undefined,
        detailLoading: true,
        detailLoadError: undefined,
        detailLoadCause: undefined,
        error: undefined,
      });
      await work.during(momentId, opening.control, (signal) =>
        openAndFollow(momentId, signal).catch((failure: unknown) => {
          if (!signal.aborted) showFailure(momentId, failure);
        }),
      );
      if (store.opening !== opening) return;
      store.opening = undefined;
      set({ detailLoading: false });
    },

    /** The user has left. What is shown stays. */
    cancelMomentLoad(): void {
      store.opening?.control.abort();
      store.opening = undefined;
      set({ detailLoading: false });
    },

    /** Reads a moment again, wherever it is shown. Fails as the reading does. */
    async refreshMoment(momentId: number): Promise<void> {
      const shown = openDetail(get(), momentId);
      const [detail, translations] = await Promise.all([
        readDetail(momentId),
        rereadTranslations(shown),
      ]);
      const isSameRun = detail.moment.summary_run_id === shown?.moment.summary_run_id;
      const summary_documents = isSameRun ? translations : [];
      set((state) => takeDetail(state, { ...detail, summary_documents }));
    },
  };
}
