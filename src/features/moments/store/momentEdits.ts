import { momentsApi } from '#models/moments/api.ts';
import type { CreateMomentInput } from '#models/moments/calls.ts';
import type { Moment } from '#models/moments/moment.ts';
import { deleteMoment, updateMoment } from '#models/moments/momentChanges.ts';
import { transcriptsApi } from '#models/transcripts/api.ts';
import type {
  EditableTranscript,
  TranscriptEditInput,
} from '#models/transcripts/editableTranscript.ts';
import { attachTranscript } from '#models/transcripts/withMomentTranscript.ts';
import type { MomentStoreHandle } from './storeHandle.ts';
import { openDetail } from './state.ts';
import { putMoment, replaceMoment } from './applyMomentDetail.ts';

/** What the user changes in moments. All of it fails as the call does. */
export function momentEdits(store: MomentStoreHandle, cancelMomentLoad: () => void) {
  const { set, work, jobs, processing } = store;

  const showTranscript = (momentId: number, transcript: EditableTranscript): void =>
    set((state) => {
      const open = openDetail(state, momentId);
      if (!open) return {};
      const currentDetail = attachTranscript(open, transcript);
      return { currentDetail, moments: replaceMoment(state.moments, currentDetail.moment) };
    });

  /** Shows a moment as the user has renamed or filed it. */
  const showUpdatedMoment = (moment: Moment): void =>
    set((state) => {
      const open = openDetail(state, moment.id);
      return {
        moments: replaceMoment(state.moments, moment),
        ...(open && { currentDetail: { ...open, moment } }),
      };
    });

  return {
    async createMoment(input: CreateMomentInput): Promise<Moment> {
      // It is processed next, and whoever makes it may close the page as soon as it is saved.
      import('../processing/processMoment.ts').catch(() => {});
      import('../processing/calls.ts').catch(() => {});
      const moment = await momentsApi.createMoment(input);
      set((state) => ({ moments: putMoment(state, moment) }));
      return moment;
    },

    updateMoment,

    showUpdatedMoment,

    /** Shows a moment as a correction has left it: it may begin with the words that were corrected. */
    async rereadMoment(momentId: number): Promise<void> {
      showUpdatedMoment((await momentsApi.getMoment(momentId)).moment);
    },

    async updateMomentTranscript(
      momentId: number,
      edits: readonly TranscriptEditInput[],
      expectedRevision: number,
      key?: string,
    ): Promise<EditableTranscript> {
      const transcript = await transcriptsApi.updateMomentTranscript(
        momentId,
        edits,
        expectedRevision,
        key,
      );
      processing.savedTranscript(momentId, expectedRevision);
      showTranscript(momentId, transcript);
      return transcript;
    },

    /** Reads a transcript that others may have changed. */
    async refreshTranscript(
      momentId: number,
      signal?: AbortSignal,
    ): Promise<EditableTranscript | null> {
      const transcript = await transcriptsApi.getMomentTranscript(momentId, { signal });
      if (transcript) showTranscript(momentId, transcript);
      return transcript;
    },

    /** Deletes a moment for good, with all that was under way for it and what waits on this device to be sent to it. */
    async deleteMoment(momentId: number): Promise<void> {
      await deleteMoment(momentId);
      if (store.session.aborted) return;
      work.endFor(momentId);
      jobs.takeOver(momentId);
      if (store.opening?.momentId === momentId) cancelMomentLoad();
      // Written anew, the whole state is without the moment.
      set((state) => {
        const isOpened = state.opening.momentId === momentId;
        return isOpened ? { ...state, opening: { loading: false } } : state;
      });
      // A copy that stays is found again, and can be deleted by hand.
      await import('#features/upload/sending/forgetRecording.ts')
        .then(({ forgetRecordingsOfMoment }) => forgetRecordingsOfMoment(momentId))
        .catch(() => {});
    },
  };
}
