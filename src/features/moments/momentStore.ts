import type { StoreApi, UseBoundStore } from 'zustand';
import type { SpeakerReviewPrompt } from '#features/speakers/review/prompt.ts';
import { onMomentUpdate } from '#models/moments/momentChanges.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { onNewMoment } from '#models/moments/newMoments.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { takeNewDetail } from './store/applyMomentDetail.ts';
import { momentLists } from './store/lists.ts';
import { momentEdits } from './store/momentEdits.ts';
import { openMoment } from './store/openMoment.ts';
import { showSummary } from './store/showSummary.ts';
import { firstMomentState, knownMoment } from './store/state.ts';
import { createStoreHandle } from './store/storeHandle.ts';
import { updateSummaryTask } from './store/summaryTasks.ts';
import { summaryTranslations } from './store/translations.ts';

const store = createSessionStore(firstMomentState, (write, read, session) => {
  const access = createStoreHandle(write, read, session);
  const { get, set, jobs } = access;
  const opening = openMoment(access);

  /**
   * Loads the code for the processing, and calls `start` with it. While the code is loading, the moment is already shown
   * as being processed.
   */
  async function loadProcessing(
    momentId: number,
    start: (code: typeof import('./processing/processMoment.ts')) => Promise<boolean>,
  ): Promise<boolean> {
    const endLoading = jobs.begin(momentId);
    try {
      const code = await import('./processing/processMoment.ts');
      // Don't wait for the result, because the processing shows its own progress from here on.
      return start(code);
    } finally {
      endLoading();
    }
  }

  return {
    ...momentLists(access),
    ...opening,
    ...momentEdits(access, opening.cancelMomentLoad),
    updateSummaryTask: updateSummaryTask(access, opening.refreshMoment),
    showSummary: showSummary(access),
    loadSummaryTranslations: summaryTranslations(access),

    /**
     * Lets the service transcribe and summarise a moment. Resolves to false if there is no new summary yet, and rejects
     * if the processing has failed.
     */
    processMoment: (momentId: number): Promise<boolean> =>
      loadProcessing(momentId, ({ processMoment }) => processMoment(access, momentId)),

    /** Creates a new summary from the current transcript. */
    regenerateMomentSummary: (momentId: number, transcriptRevision: number): Promise<boolean> =>
      loadProcessing(momentId, ({ regenerateMomentSummary }) =>
        regenerateMomentSummary(access, momentId, transcriptRevision),
      ),

    /**
     * Follows the processing of a moment that has just been recorded. Until the summary is ready, the moment shows
     * `preview`, the text of the live transcription.
     */
    async watchRecordedMoment(
      momentId: number,
      preview: string,
    ): Promise<MomentDetail | undefined> {
      const { watchRecordedMoment } = await import('./processing/watchRecordedMoment.ts');
      return watchRecordedMoment(access, momentId, preview);
    },

    /** Stores a moment that another part of the client has loaded, unless a newer state of it is known. */
    acceptObservedMoment(detail: MomentDetail): void {
      const { id, processing_generation: generation } = detail.moment;
      set((state) => {
        const row = state.moments.find((moment) => moment.id === id);
        const isOlder = [row, knownMoment(state, id)].some(
          (known) => known && known.processing_generation > generation,
        );
        if (isOlder) return {};
        const { [id]: _ended, ...recordingStates } = state.recordingStates;
        return { ...takeNewDetail(state, detail), recordingStates };
      });
    },

    setSpeakerReview: (review: SpeakerReviewPrompt): void =>
      set(({ speakerReviews }) => ({
        speakerReviews: { ...speakerReviews, [review.moment_id]: review },
      })),

    dismissSpeakerReview(momentId: number): void {
      if (!(momentId in get().speakerReviews)) return;
      set(({ speakerReviews: { [momentId]: _answered, ...others } }) => ({
        speakerReviews: others,
      }));
    },
  };
});

type MomentStore = ReturnType<typeof store.getState>;

/** The moments of the signed-in user. Only the actions of this store may change its state. */
export const useMomentStore: UseBoundStore<
  Pick<StoreApi<MomentStore>, 'getState' | 'getInitialState' | 'subscribe'>
> = store;

onNewMoment(() => void store.getState().loadMoments());
onMomentUpdate((moment) => store.getState().showUpdatedMoment(moment));
