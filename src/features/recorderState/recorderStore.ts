import { create, type UseBoundStore } from 'zustand';
import { loadWithChunkReload } from '#base/chunkReload.ts';
import { isStillWanted } from '#base/isStillWanted.ts';
import { holdReloads } from '#base/reloadHolds.ts';
import { openPermissionSettings } from '#features/microphone/devices/permissions.ts';
import { useMicrophoneUse } from '#features/microphone/inUse.ts';
import { t } from '#i18n/texts.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { followSummaryDetailLevel } from '#models/summary/detailLevel.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import {
  preparedRecorder,
  prepareRecorder,
  type ProgramStream,
  type RecorderActions,
  type StartRequest,
  type StopCause,
} from './actions.ts';
import { emptyRecording, idleRecorder } from './emptyRecorder.ts';
import type { RecorderPauseReason } from './pauseReasons.ts';
import { isRecorderBusy, isRecordingUnderWay } from './phase.ts';
import { firstSettings, readSource, settingsActions, storedSource } from './recordingSettings.ts';
import { keepSavedRecording } from './savedBeforeReload.ts';
import type { RecorderState } from './state.ts';

const firstState = (): RecorderState => ({
  ...idleRecorder(),
  localCommitPending: false,
  ...firstSettings(),
  minimized: false,
});

/** Loads the recorder's actions. If a newer client has replaced their file, the page reloads. */
const prepare = (): Promise<RecorderActions> => loadWithChunkReload('recorder', prepareRecorder);

const get = (): RecorderState => useRecorderStore.getState();

const actions = {
  ...settingsActions(get, (settings): void => writeRecorder(settings)),
  async startRecording({
    askedAt = Date.now(),
    ...request
  }: Pick<StartRequest, 'startNew' | 'continuedId' | 'askedAt'> = {}): Promise<void> {
    // If the actions are loaded, call them without an `await`. Otherwise the browser would draw the page before it
    // opens the microphone.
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
   * Records and transcribes the sound of the chosen conference session. `programBehindMs` is the delay of this sound
   * behind the microphone. Errors are thrown, and also written to the recorder's state.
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

  /**
   * Sets the language of the live transcript. An empty text stands for the language that is spoken. Throws an error
   * with a message for the user.
   */
  setTranscriptLanguage: async (language: string): Promise<void> =>
    (await prepare()).setTranscriptLanguage(language),
  /** Sets the conference session for the next recording. Does nothing during a recording. */
  setConferenceTarget(conferenceTarget?: ConferenceRecordingTarget): void {
    if (isRecordingUnderWay(get())) return;
    writeRecorder({
      // Without a session, reset the settings that were chosen for its audience.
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
  /**
   * Clears the live view if the recorder is idle. The error of the last start stays, because the user may not have read
   * it yet.
   */
  clearIfIdle(): void {
    const { error, permissionIssue } = get();
    if (isRecorderBusy(get())) return;
    writeRecorder({ ...emptyRecording(), error, permissionIssue, minimized: false });
  },
};

/**
 * The state of the recording on this device, with the actions that change it. The actions are implemented in
 * `recording/recorderActions.ts`, which is loaded with the first recording.
 */
const store = create<RecorderState & typeof actions>()(() => ({ ...firstState(), ...actions }));
export const useRecorderStore: UseBoundStore<Omit<typeof store, 'setState'>> = store;

/**
 * Changes the recorder's state. Changes that are made in several places, or that follow a rule, are in `changes.ts`.
 */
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

/** The recorder's state changes many times a second, so update `useMicrophoneUse` only if its own values differ. */
useRecorderStore.subscribe((recorder) => {
  const { microphone } = recorder;
  const busy = isRecordingUnderWay(recorder);
  const current = useMicrophoneUse.getState();
  if (current.busy !== busy || current.microphone !== microphone)
    useMicrophoneUse.setState({ busy, microphone });
});

holdReloads({
  isNeeded: () => isRecorderBusy(get()),
  untilFree: () => untilFree().then(() => keepSavedRecording(get())),
  reason: 'recording',
});

followSummaryDetailLevel((summaryDetailLevel) => writeRecorder({ summaryDetailLevel }));
// Another tab has chosen another source. Show the new source only after the running recording has ended.
storedSource.follow(() => void untilFree().then(() => writeRecorder({ source: readSource() })));

/**
 * After a sign-out, reset everything except the user's preferences and the warning about sound that isn't stored yet.
 */
onSessionReset(() => writeRecorder(idleRecorder()));
