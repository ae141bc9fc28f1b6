import { emptyLiveSummary } from '#models/liveSummary/model.ts';
import type { RecorderState } from './state.ts';

/** Returns the state that is reset when a recording starts. */
export const forgottenAtStart = () =>
  ({
    pauseReason: undefined,
    pausing: false,
    resuming: false,
    microphone: undefined,
    isMuted: false,
    isMicrophoneOff: false,
    waveformLevels: [],
    isSoundSuspended: false,
    transcriptLanguage: '',
    lastSavedMomentId: undefined,
    savedRecordingKey: undefined,
    lastSound: undefined,
    recordingKey: undefined,
    activeMomentId: undefined,
    activeSummaryRunId: undefined,
    error: undefined,
    liveError: undefined,
    permissionIssue: undefined,
    authoritativeStopRequestId: undefined,
    recordingProtocolVersion: 0,
    conferenceAttachStatus: 'idle',
    conferenceAttachError: undefined,
  }) satisfies Partial<RecorderState>;

/** Returns the initial value of all state that belongs to a single recording. */
export const emptyRecording = () =>
  ({
    ...forgottenAtStart(),
    segments: [],
    partialSegment: undefined,
    elapsed: 0,
    finishError: undefined,
    transcribeReconnecting: false,
    transcribeStatus: 'idle',
    transcribeAudioDropped: false,
    liveSummary: emptyLiveSummary,
    speakerMap: undefined,
  }) satisfies Partial<RecorderState>;

/** Returns the state of a recorder that has never recorded. */
export const idleRecorder = () =>
  ({
    ...emptyRecording(),
    phase: 'idle',
    resumeStage: undefined,
    saving: false,
    finishStage: undefined,
    finishProgress: undefined,
    restoreSystemAudio: undefined,
    systemAudioLoss: undefined,
    interruptedMomentId: undefined,
    dismissedId: undefined,
    conferenceTarget: undefined,
  }) satisfies Partial<RecorderState>;
