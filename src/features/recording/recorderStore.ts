import '#base/unbuilt.ts';
import { emptyLiveSummary } from '#features/live/summary/model.ts';
import {
  loadSummaryDetailLevel,
  saveSummaryDetailLevel,
  type SummaryDetailLevel,
} from '#features/summary/detailLevel.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import type { RecorderState } from './core/state.ts';

const firstState = (): RecorderState => ({
  starting: false,
  recording: false,
  paused: false,
  pausing: false,
  resuming: false,
  stopping: false,
  saving: false,
  localCommitPending: false,
  recordingProtocolVersion: 0,
  elapsed: 0,
  waveformLevels: [],
  recoveryAmbiguous: false,
  transcribeStatus: 'idle',
  transcribeReconnecting: false,
  transcribeAudioDropped: false,
  segments: [],
  transcriptLanguage: '',
  liveSummary: emptyLiveSummary,
  conferenceAttachStatus: 'idle',
  source: 'microphone',
  transcriptionMode: 'diarized',
  transcriptOutputLanguages: [],
  summaryDetailLevel: loadSummaryDetailLevel(),
  summaryExecutionMode: 'auto',
  minimized: false,
});

/**
 * The recording on this device. Everybody reads it here; the steps that change it (start, control, finish) load with
 * the first recording, and import this file, never the other way round.
 */
export const useRecorderStore = createSessionStore(firstState, (set) => ({
  startRecording: async (): Promise<void> => undefined,
  stopRecording: (): void => undefined,
  pauseRecording: (): void => undefined,
  resumeRecording: async (): Promise<void> => undefined,
  /** Fails with a message for the user. */
  setTranscriptLanguage: async (transcriptLanguage: string): Promise<void> =>
    set({ transcriptLanguage }),
  returnToLive: () => set({ minimized: false }),
  setSummaryDetailLevel(summaryDetailLevel: SummaryDetailLevel) {
    saveSummaryDetailLevel(summaryDetailLevel);
    set({ summaryDetailLevel });
  },
}));
