import { create } from 'zustand';
import { holdReloads, loadWithChunkReload } from '#base/chunkReload.ts';
import { storedText } from '#base/stored.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import {
  getSummaryExecutionMode,
  setSummaryExecutionMode,
  type SummaryExecutionMode,
} from '#records/summary/summaryExecutionMode.ts';
import {
  loadSummaryDetailLevel,
  saveSummaryDetailLevel,
  type SummaryDetailLevel,
} from '#records/summary/detailLevel.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import type { RecordingControl } from '#schema/vorlane/recording/v1/control_pb.ts';
import { isSystemAudioCaptureAvailable } from './systemAudioAvailability.ts';
import type { ConferenceRecordingTarget } from '#records/conferences/target.ts';
import { emptyRecording, idleRecorder } from './emptyRecorder.ts';
import type { RecorderPauseReason } from './pauseReasons.ts';
import {
  loadRecorderSteps,
  type ProgramStream,
  type RecorderSteps,
  type StopOptions,
} from './steps.ts';
import { realtimeOutputLanguages } from './outputLanguages.ts';
import type { RecorderState, RecordingSource, TranscriptionModeChoice } from './state.ts';
import { openPermissionSettings } from './microphone/permissions.ts';
import { isCapturing, isRecorderBusy, isRecordingUnderWay } from './recorderActivity.ts';

const storedSource = storedText('vorlane.recording-source');

const canCapture = (source: RecordingSource): boolean =>
  source === 'microphone' || isSystemAudioCaptureAvailable();

function readSource(): RecordingSource {
  const source = storedSource.read();
  const isKnown = source === 'system' || source === 'mixed';
  return isKnown && canCapture(source) ? source : 'microphone';
}

const firstState = (): RecorderState => ({
  ...idleRecorder(),
  localCommitPending: false,
  source: readSource(),
  transcriptionMode: 'diarized',
  transcriptOutputLanguages: [],
  summaryDetailLevel: loadSummaryDetailLevel(),
  summaryExecutionMode: getSummaryExecutionMode(),
  minimized: false,
});

/** Absent until somebody wants to record: what acts on a running recording has nothing to do until then. */
let steps: RecorderSteps | undefined;

/** Loads all that a recording needs, ahead of the click that starts it. */
export const prepareRecorder = async (): Promise<RecorderSteps> =>
  (steps ??= await loadRecorderSteps());

const loadSteps = () => loadWithChunkReload('recorder', prepareRecorder);

const set = (change: Partial<RecorderState>) => useRecorderStore.setState(change);
const get = (): RecorderState => useRecorderStore.getState();

const actions = {
  /** `startNew`: even if an earlier recording could be continued. */
  async startRecording(startNew = false): Promise<void> {
    try {
      await loadSteps();
    } catch (failure) {
      set({ error: errorMessage(failure) });
    }
    await steps?.start({ startNew });
  },
  /** Transcribes the programme of the chosen conference session. Fails where `startRecording` shows an error. */
  async startConferenceProgramTranscription(programStream: ProgramStream): Promise<void> {
    if (isRecordingUnderWay(get())) return;
    if (!get().conferenceTarget) throw new Error('Conference transcription target is unavailable');
    await (await loadSteps()).start({ programStream });
  },
  /** Without a reason it was the user. `pending`: the pause that the service has already begun. */
  pauseRecording: (reason?: RecorderPauseReason, pending?: RecordingControl): void =>
    steps?.pause(reason, pending),
  resumeRecording: async (): Promise<void> => steps?.resume(),
  stopRecording: (options: StopOptions = {}): void => steps?.stop(options),
  /** Tells the service again of a pause, or its end, that it has not heard of. */
  retryPendingCaptureIntent: (options: { immediate?: boolean } = {}): void =>
    steps?.retryCaptureIntent(options),

  setSource(source: RecordingSource): void {
    if (isCapturing(get()) || !canCapture(source)) return;
    storedSource.write(source);
    set({ source });
  },
  setTranscriptionMode(transcriptionMode: TranscriptionModeChoice): void {
    if (!isRecordingUnderWay(get())) set({ transcriptionMode });
  },
  setTranscriptOutputLanguages(languages: string[]): void {
    const chosen = realtimeOutputLanguages(languages);
    const { transcriptOutputLanguages: current } = get();
    const isSame = chosen.join() === current.join();
    if (!isSame && !isRecordingUnderWay(get())) set({ transcriptOutputLanguages: chosen });
  },
  /** Empty: as spoken. Fails with a message for the user. */
  setTranscriptLanguage: async (language: string): Promise<void> =>
    (await loadSteps()).setTranscriptLanguage(language),
  setSummaryDetailLevel(summaryDetailLevel: SummaryDetailLevel): void {
    saveSummaryDetailLevel(summaryDetailLevel);
    set({ summaryDetailLevel });
  },
  setSummaryExecutionMode(summaryExecutionMode: SummaryExecutionMode): void {
    setSummaryExecutionMode(summaryExecutionMode);
    set({ summaryExecutionMode });
  },

  /** The session that the next recording belongs to. A running one keeps its own. */
  setConferenceTarget(conferenceTarget?: ConferenceRecordingTarget): void {
    if (isRecordingUnderWay(get())) return;
    set({
      conferenceTarget,
      conferenceAttachStatus: 'idle',
      conferenceAttachError: undefined,
    });
  },
  retryConferenceAttachment: (): void => steps?.retryConferenceAttachment(),
  retryRealtimeTranscription: (): void => steps?.retryTranscription(),

  openPermissionSettings(): void {
    const { permissionIssue } = get();
    if (permissionIssue) void openPermissionSettings(permissionIssue);
  },
  clearError: (): void =>
    set({ error: undefined, permissionIssue: undefined, recoveryAmbiguous: false }),
  clearFinishError: (): void => set({ finishError: undefined }),
  minimize: (): void => set({ minimized: true }),
  returnToLive: (): void => set({ minimized: false }),
  /** Empties the live view once nothing is left to do. */
  resetIdle(): void {
    if (isRecorderBusy(get())) return;
    steps?.forgetRecording();
    set({ ...emptyRecording(), minimized: false });
  },
};

/**
 * The recording on this device. Everybody reads it here, and asks here for what is to happen to it. How that happens
 * is told in `recording`, which loads with the first recording.
 */
export const useRecorderStore = create<RecorderState & typeof actions>()(() => ({
  ...firstState(),
  ...actions,
}));

const untilFree = (): Promise<void> =>
  new Promise((resolve) => {
    const check = (recorder: RecorderState) => {
      if (isRecorderBusy(recorder)) return;
      unsubscribe();
      resolve();
    };
    const unsubscribe = useRecorderStore.subscribe(check);
    check(get());
  });

holdReloads(untilFree);

/** What the user prefers stays on the device, and so does the warning about audio that is not safe yet. */
onSessionReset(() => set(idleRecorder()));
