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
import { putMoment, replaceMoment } from './applyMomentDetail.ts';
import { openDetail } from './state.ts';
import type { MomentStoreHandle } from './storeHandle.ts';

/** Changes that the user makes to moments. Each function rejects if its request fails. */
export function momentEdits(store: MomentStoreHandle, cancelMomentLoad: () => void) {
  const { set, work, jobs, processing } = store;

  const showTranscript = (momentId: number, transcript: EditableTranscript): void =>
    set((state) => {
      const open = openDetail(state, momentId);
      if (!open) return {};
      const currentDetail = attachTranscript(open, transcript);
      return { currentDetail, moments: replaceMoment(state.moments, currentDetail.moment) };
    });

  /** Shows a moment after its title or folder has changed. */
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
      // Preload this code, because the user may close the page as soon as the moment is saved.
      import('../processing/processMoment.ts').catch(() => {});
      import('../processing/calls.ts').catch(() => {});
      const moment = await momentsApi.createMoment(input);
      set((state) => ({ moments: putMoment(state, moment) }));
      return moment;
    },

    updateMoment,

    showUpdatedMoment,

    /** Loads a moment again after a correction, because its preview may contain the corrected words. */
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
      // A running job uses the old transcript. Record its revision, so that only a request with a newer one replaces it.
      processing.savedTranscript(momentId, expectedRevision);
      showTranscript(momentId, transcript);
      return transcript;
    },

    /** Loads a transcript that other users may have changed. */
    async refreshTranscript(momentId: number): Promise<EditableTranscript | null> {
      const transcript = await transcriptsApi.getMomentTranscript(momentId);
      if (transcript) showTranscript(momentId, transcript);
      return transcript;
    },

    /** Deletes a moment, cancels all work on it, and deletes recordings on this device that belong to it. */
    async deleteMoment(momentId: number): Promise<void> {
      await deleteMoment(momentId);
      if (store.session.aborted) return;
      work.endFor(momentId);
      jobs.forgetEarlier(momentId);
      if (store.openPage?.momentId === momentId) cancelMomentLoad();
      // `set` also removes the deleted moment from the state.
      set(({ opening }) => (opening.momentId === momentId ? { opening: { loading: false } } : {}));
      // If this fails, the user can still delete the recording in the list of uploads.
      await import('#features/upload/sending/deleteRecording.ts')
        .then(({ deleteRecordingsOfMoment }) => deleteRecordingsOfMoment(momentId))
        .catch(() => {});
    },
  };
}
