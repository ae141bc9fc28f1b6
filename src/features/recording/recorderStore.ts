import '#base/unbuilt.ts';
import { emptyLiveSummary, type LiveSummaryModel } from '#features/live/summary/model.ts';
import type { LiveTranscriptSegment } from '#features/realtime/events/liveTranscriptSegment.ts';
import {
  loadSummaryDetailLevel,
  saveSummaryDetailLevel,
  type SummaryDetailLevel,
} from '#features/summary/detailLevel.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import type { RecorderPauseReason } from './controls/pauseReasons.ts';

/** "degraded": the recording goes on, but its live transcription was given up. */
export type TranscribeStatus = 'idle' | 'connecting' | 'live' | 'reconnecting' | 'degraded';

/** The recording on this device. */
export interface RecorderState {
  recording: boolean;
  paused: boolean;
  /** None for a pause by the user. */
  pauseReason?: RecorderPauseReason;
  pausing: boolean;
  resuming: boolean;
  starting: boolean;
  stopping: boolean;
  saving: boolean;
  /** Some of what was recorded is not safe on this device yet. */
  localCommitPending: boolean;
  /** In whole seconds, without the pauses. */
  elapsed: number;
  segments: LiveTranscriptSegment[];
  /** The line that is being recognised. */
  partialSegment?: LiveTranscriptSegment;
  /** What the live transcript is shown in; empty for the language that is spoken. */
  transcriptLanguage: string;
  /** The moment of the running recording, once the service has made it. */
  activeMomentId?: number;
  transcribeStatus: TranscribeStatus;
  transcribeReconnecting: boolean;
  transcribeAudioDropped: boolean;
  liveSummary: LiveSummaryModel;
  /** On a phone, the user left the live view for another page. */
  minimized: boolean;
  /** Of the summaries of recordings to come. */
  summaryDetailLevel: SummaryDetailLevel;
}

export const useRecorderStore = createSessionStore(
  (): RecorderState => ({
    recording: false,
    paused: false,
    pauseReason: undefined,
    pausing: false,
    resuming: false,
    starting: false,
    stopping: false,
    saving: false,
    localCommitPending: false,
    elapsed: 0,
    segments: [],
    partialSegment: undefined,
    transcriptLanguage: '',
    activeMomentId: undefined,
    transcribeStatus: 'idle',
    transcribeReconnecting: false,
    transcribeAudioDropped: false,
    liveSummary: emptyLiveSummary,
    minimized: false,
    summaryDetailLevel: loadSummaryDetailLevel(),
  }),
  (set) => ({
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
  }),
);
