import type { StoreApi, UseBoundStore } from 'zustand';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import type { SpeakerReviewPrompt } from '#features/speakers/review/prompt.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { onNewMoment } from '#models/moments/newMoments.ts';
import { onMomentUpdate } from '#models/moments/momentChanges.ts';
import { createStoreHandle } from './store/storeHandle.ts';
import { momentLists } from './store/lists.ts';
import { momentEdits } from './store/momentEdits.ts';
import { openMoment } from './store/openMoment.ts';
import { firstMomentState, knownMoment } from './store/state.ts';
import { showSummary } from './store/showSummary.ts';
import { updateSummaryTask } from './store/summaryTasks.ts';
import { takeNewDetail } from './store/applyMomentDetail.ts';
import { summaryTranslations } from './store/translations.ts';

const store = createSessionStore(firstMomentState, (write, read, session) => {
  const access = createStoreHandle(write, read, session);
  const { get, set } = access;
  const opening = openMoment(access);

  return {
    ...momentLists(access),
    ...opening,
    ...momentEdits(access, opening.cancelMomentLoad),
    updateSummaryTask: updateSummaryTask(access, opening.refreshMoment),
    showSummary: showSummary(access),
    loadSummaryTranslations: summaryTranslations(access),

    /**
     * Has a moment written down and summed up, and tells whether there is a new summary: there is none yet while its
     * recording is on its way. Fails with what the service could not do.
     */
    async processMoment(momentId: number): Promise<boolean> {
      const { processMoment } = await import('./processing/processMoment.ts');
      return processMoment(access, momentId);
    },

    /** Sums a moment up anew, from its transcript as it is now. */
    async regenerateMomentSummary(momentId: number, transcriptRevision: number): Promise<boolean> {
      const { regenerateMomentSummary } = await import('./processing/processMoment.ts');
      return regenerateMomentSummary(access, momentId, transcriptRevision);
    },

    /** Follows a moment that was recorded just now, and shows what was heard until there is a summary. */
    async watchRecordedMoment(
      momentId: number,
      preview: string,
    ): Promise<MomentDetail | undefined> {
      const { watchRecordedMoment } = await import('./processing/watchRecordedMoment.ts');
      return watchRecordedMoment(access, momentId, preview);
    },

    /** Takes a moment as another part of the application has read it, unless a newer one is known. */
    acceptObservedMoment(detail: MomentDetail): void {
      const { id, processing_generation: generation } = detail.moment;
      set((state) => {
        const row = state.moments.find((moment) => moment.id === id);
        const isOlder = [row, knownMoment(state, id)].some(
          (known) => known && known.processing_generation > generation,
        );
        if (isOlder) return {};
        const { [id]: _ended, ...recordingRuns } = state.recordingRuns;
        return { ...takeNewDetail(state, detail), recordingRuns };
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

/** The moments of the signed-in account. Only the actions write here. */
export const useMomentStore: UseBoundStore<
  Pick<StoreApi<MomentStore>, 'getState' | 'getInitialState' | 'subscribe'>
> = store;

onNewMoment(() => void store.getState().loadMoments());
onMomentUpdate((moment) => store.getState().showUpdatedMoment(moment));
