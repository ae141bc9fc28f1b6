import { create, type UseBoundStore } from 'zustand';
import { holdReloads, loadWithChunkReload } from '#base/chunkReload.ts';
import { isStillWanted } from '#base/isStillWanted.ts';
import { storedText } from '#base/stored.ts';
import { t } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import {
  getSummaryExecutionMode,
  setSummaryExecutionMode,
  type SummaryExecutionMode,
} from '#models/summary/summaryExecutionMode.ts';
import {
  followSummaryDetailLevel,
  loadSummaryDetailLevel,
  saveSummaryDetailLevel,
  type SummaryDetailLevel,
} from '#models/summary/detailLevel.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { isSystemAudioCaptureAvailable } from '#features/microphone/sources/systemAudioAvailability.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { emptyRecording, idleRecorder } from './emptyRecorder.ts';
import type { RecorderPauseReason } from './pauseReasons.ts';
import {
  preparedRecorder,
  prepareRecorder,
  type ProgramStream,
  type RecorderActions,
  type StartRequest,
  type StopCause,
} from './actions.ts';
import { realtimeOutputLanguages } from './outputLanguages.ts';
import type { RecordingSource } from '#features/microphone/captureShapes.ts';
import { useMicrophoneUse } from '#features/microphone/inUse.ts';
import type { RecorderState, TranscriptionModeChoice } from './state.ts';
import { keepSavedRecording } from './savedBeforeReload.ts';
import { openPermissionSettings } from '#features/microphone/devices/permissions.ts';
import { isCapturing, isRecorderBusy, isRecordingUnderWay } from './phase.ts';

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

/** Whoever cannot record because the client is out of date gets the new one. */
const prepare = (): Promise<RecorderActions> => loadWithChunkReload('recorder', prepareRecorder);

const get = (): RecorderState => useRecorderStore.getState();

const actions = {
  async startRecording({
    askedAt = Date.now(),
    ...request
  }: Pick<StartRequest, 'startNew' | 'continuedId' | 'askedAt'> = {}): Promise<void> {
    // The click itself opens the microphone where all is loaded: each wait would let the page be drawn first.
    if (!preparedRecorder()) {
      try {
        await prepare();
      } catch (failure) {
        return writeRecorder({ error: errorMessage(failure) });
      }
    }
    if (isStillWanted('begin', askedAt))
      await preparedRecorder()?.startRecording({ ...request, askedAt });
    else writeRecorder({ error: t('errors.askedLongAgo') });
  },
  /**
   * Transcribes the programme of the chosen conference session, which may be some milliseconds behind the microphone. Fails
   * where `startRecording` shows an error.
   */
  async startConferenceProgramTranscription(
    programStream: ProgramStream,
    programBehindMs = 0,
  ): Promise<void> {
    if (isRecordingUnderWay(get())) return;
    if (!get().conferenceTarget) throw new Error('Conference transcription target is unavailable');
    await (await prepare()).startRecording({ programStream, programBehindMs });
  },
  pauseRecording: (reason?: RecorderPauseReason): void =>
    preparedRecorder()?.pauseRecording(reason),
  resumeRecording: async (): Promise<void> => preparedRecorder()?.resumeRecording(),
  interruptRecording: (reason?: RecorderPauseReason): void =>
    preparedRecorder()?.interruptRecording(reason),
  stopRecording: (cause?: StopCause): void => preparedRecorder()?.stopRecording(cause),

  setSource(source: RecordingSource): void {
    if (isCapturing(get()) || !canCapture(source)) return;
    storedSource.write(source);
    writeRecorder({ source });
  },
  setTranscriptionMode(transcriptionMode: TranscriptionModeChoice): void {
    if (!isRecordingUnderWay(get())) writeRecorder({ transcriptionMode });
  },
  setTranscriptOutputLanguages(languages: string[]): void {
    const chosen = realtimeOutputLanguages(languages);
    const { transcriptOutputLanguages: current } = get();
    const isSame = chosen.join() === current.join();
    if (!isSame && !isRecordingUnderWay(get()))
      writeRecorder({ transcriptOutputLanguages: chosen });
  },
  /** Empty: as spoken. Fails with a message for the user. */
  setTranscriptLanguage: async (language: string): Promise<void> =>
    (await prepare()).setTranscriptLanguage(language),
  setSummaryDetailLevel(summaryDetailLevel: SummaryDetailLevel): void {
    saveSummaryDetailLevel(summaryDetailLevel);
    writeRecorder({ summaryDetailLevel });
  },
  setSummaryExecutionMode(summaryExecutionMode: SummaryExecutionMode): void {
    setSummaryExecutionMode(summaryExecutionMode);
    writeRecorder({ summaryExecutionMode });
  },

  /** The session that the next recording belongs to. A running one keeps its own. */
  setConferenceTarget(conferenceTarget?: ConferenceRecordingTarget): void {
    if (isRecordingUnderWay(get())) return;
    writeRecorder({
      // They were chosen for its audience.
      ...(!conferenceTarget && { transcriptionMode: 'diarized', transcriptOutputLanguages: [] }),
      conferenceTarget,
      conferenceAttachStatus: 'idle',
      conferenceAttachError: undefined,
    });
  },
  retryConferenceAttachment: (): void => void preparedRecorder()?.retryConferenceAttachment(),
  retryRealtimeTranscription: (): void => preparedRecorder()?.retryRealtimeTranscription(),

  openPermissionSettings(): void {
    const { permissionIssue } = get();
    if (permissionIssue) void openPermissionSettings(permissionIssue);
  },
  clearError: (): void => writeRecorder({ error: undefined, permissionIssue: undefined }),
  clearFinishError: (): void => writeRecorder({ finishError: undefined }),
  minimize: (): void => writeRecorder({ minimized: true }),
  returnToLive: (): void => writeRecorder({ minimized: false }),
  /** Empties the live view once nothing is left to do. Why the last start has failed may still have to be read. */
  resetIdle(): void {
    const { error, permissionIssue } = get();
    if (isRecorderBusy(get())) return;
    writeRecorder({ ...emptyRecording(), error, permissionIssue, minimized: false });
  },
};

/**
 * The recording on this device. Everybody reads it here, and asks here for what is to happen to it. How that happens
 * is told in `recording/recorderActions.ts`, which loads with the first recording.
 */
const store = create<RecorderState & typeof actions>()(() => ({ ...firstState(), ...actions }));
export const useRecorderStore: UseBoundStore<Omit<typeof store, 'setState'>> = store;

/** What several places change, or what changes by a rule, stands in `changes.ts`. */
export const writeRecorder = (change: Partial<RecorderState & typeof actions>): void =>
  store.setState(change);

async function untilFree(): Promise<void> {
  if (!isRecorderBusy(get())) return;
  await new Promise<void>((resolve) => {
    const unsubscribe = useRecorderStore.subscribe((recorder) => {
      if (isRecorderBusy(recorder)) return;
      unsubscribe();
      resolve();
    });
  });
}

/** Levels and words change many times a second, the microphone hardly ever. */
useRecorderStore.subscribe((recorder) => {
  const { microphone } = recorder;
  const busy = isRecordingUnderWay(recorder);
  const told = useMicrophoneUse.getState();
  if (told.busy !== busy || told.microphone !== microphone)
    useMicrophoneUse.setState({ busy, microphone });
});

holdReloads({
  isNeeded: () => isRecorderBusy(get()),
  untilFree: () => untilFree().then(() => keepSavedRecording(get())),
  reason: 'recording',
});

followSummaryDetailLevel((summaryDetailLevel) => writeRecorder({ summaryDetailLevel }));
// A running recording still names what it hears.
storedSource.follow(() => void untilFree().then(() => writeRecorder({ source: readSource() })));

/** What the user prefers stays on the device, and so does the warning about audio that is not safe yet. */
onSessionReset(() => writeRecorder(idleRecorder()));
