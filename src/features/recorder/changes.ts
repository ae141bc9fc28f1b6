import { withStructuralSharing } from '#base/withStructuralSharing.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import type { LiveContent } from '#models/live/liveContent.ts';
import type { RecorderPauseReason } from './pauseReasons.ts';
import { useRecorderStore, writeRecorder } from './recorderStore.ts';
import type {
  ConferenceLoss,
  RecorderState,
  SessionPage,
  TakePhase,
  TranscribeStatus,
} from './state.ts';

/* Everything that can become different of the recording, from its start to the saved moment. */

/** The one place where others learn how far the recording has come, with what is shown of it from then on. */
export const showPhase = (phase: TakePhase, shown: Partial<RecorderState> = {}): void =>
  writeRecorder({ phase: phase === 'saving' || phase === 'ended' ? 'idle' : phase, ...shown });

/** What a start waits for that must agree with the service first; nothing once it has agreed. */
export const showResumeStage = (resumeStage?: RecorderState['resumeStage']): void =>
  writeRecorder({ resumeStage });

export const showPauseReason = (pauseReason?: RecorderPauseReason): void =>
  writeRecorder({ pauseReason });

/** Whether a pause is being agreed with the service. */
export const showPausing = (pausing: boolean): void => writeRecorder({ pausing });

export const showResuming = (): void => writeRecorder({ resuming: true });

export const showResumeEnd = (): void => writeRecorder({ resuming: false });

/** The service itself has ended the recording. */
export const showEndByService = (authoritativeStopRequestId: string): void =>
  writeRecorder({ authoritativeStopRequestId });

export const showSaving = (saving: boolean): void => writeRecorder({ saving });

export const showFinishStage = (finishStage?: RecorderState['finishStage']): void =>
  writeRecorder({ finishStage, finishProgress: undefined });

/** From 0 to 1. */
export const showFinishProgress = (finishProgress: number): void =>
  writeRecorder({ finishProgress });

export const showSavedMoment = (lastSavedMomentId: number, savedRecordingKey: string): void =>
  writeRecorder({ lastSavedMomentId, savedRecordingKey });

/** The sound of a recording has reached the service, or waits on this device. */
export const showSound = (lastSound: RecorderState['lastSound']): void =>
  writeRecorder({ lastSound });

/** A recording was found that was cut short on this device. */
export const showInterrupted = (interruptedMomentId?: number): void =>
  writeRecorder({ interruptedMomentId });

/** Whether some of what was recorded is not safe on this device yet. */
export const showLocalCommits = (localCommitPending: boolean): void =>
  writeRecorder({ localCommitPending });

/** What the user reads of the current failure; nothing once it is over. */
export const showError = (error?: string): void => writeRecorder({ error });

/** What the user reads of a recording that could not be saved. */
export const showFinishError = (finishError: string): void => writeRecorder({ finishError });

/** In whole seconds, without the pauses. */
export const showElapsed = (elapsed: number): void => writeRecorder({ elapsed });

/** Adds a level to the picture of the last seconds, while somebody can see it. */
export function pushWaveformLevel(level: number): void {
  if (document.hidden) return;
  const { waveformLevels } = useRecorderStore.getState();
  writeRecorder({ waveformLevels: [...waveformLevels.slice(-39), level] });
}

/** That failure is over. What else has failed since stays. */
export function endError(message: string): void {
  if (useRecorderStore.getState().error === message) showError();
}

/** Offers to ask for the sound of the device again. */
export const offerSystemAudio = (
  restoreSystemAudio?: () => Promise<void>,
  systemAudioLoss?: string,
): void => writeRecorder({ restoreSystemAudio, systemAudioLoss });

/** How live transcription stands. One that is connecting may be on its way back. */
export const showTranscribeStatus = (
  transcribeStatus: TranscribeStatus,
  transcribeReconnecting = transcribeStatus === 'reconnecting',
): void => writeRecorder({ transcribeStatus, transcribeReconnecting });

/** Live transcription comes back after a break. */
export const showConnectingAgain = (): void => showTranscribeStatus('connecting', true);

/** Live transcription will not hear some of what was said. */
export const showDroppedAudio = (): void => writeRecorder({ transcribeAudioDropped: true });

/** Whether live transcription hears some seconds later what is said. */
export function showTranscribeBehind(transcribeBehind: boolean): void {
  if (useRecorderStore.getState().transcribeBehind !== transcribeBehind)
    writeRecorder({ transcribeBehind });
}

/** Somebody has muted the microphone, or lets it hear again. */
export const showMuted = (isMuted: boolean): void => writeRecorder({ isMuted });

/** Its user has turned it off, or on again. */
export const showMicrophoneOff = (isMicrophoneOff: boolean): void =>
  writeRecorder({ isMicrophoneOff });

/** A transcription session begins. */
export const showSession = (activeMomentId?: number): void =>
  writeRecorder({
    activeMomentId,
    transcribeReconnecting: false,
    transcribeStatus: 'connecting',
    transcribeAudioDropped: false,
    transcribeBehind: false,
  });

/** It is settled whether this is a new recording, or one that an earlier page has begun. */
export const showRecordingKey = (recordingKey: string): void => writeRecorder({ recordingKey });

/** The service manages the recording, and may know of it from an earlier page. */
export const showManagedRecording = (activeMomentId?: number, activeSummaryRunId?: string): void =>
  writeRecorder({ recordingProtocolVersion: 1, activeMomentId, activeSummaryRunId });

export const showLiveContent = ({ segments, partial, summary, speakerMap }: LiveContent): void =>
  writeRecorder({ segments, partialSegment: partial, liveSummary: summary, speakerMap });

export const showTranscriptLanguage = (transcriptLanguage: string): void =>
  writeRecorder({ transcriptLanguage });

export const showMoment = (activeMomentId?: number): void => writeRecorder({ activeMomentId });

export const showSummaryRun = (activeSummaryRunId?: string): void =>
  writeRecorder({ activeSummaryRunId });

/** How a moment becomes the recording of a conference session, as long as that is the chosen one. */
export function showConferenceAttachment(
  target: ConferenceRecordingTarget,
  conferenceAttachStatus: RecorderState['conferenceAttachStatus'],
  conferenceAttachError?: string,
): void {
  if (useRecorderStore.getState().conferenceTarget === target)
    writeRecorder({ conferenceAttachStatus, conferenceAttachError });
}

export const showConferenceLoss = (conferenceLoss?: ConferenceLoss): void =>
  writeRecorder({ conferenceLoss });

export const showSessionPage = (page: SessionPage): void =>
  writeRecorder({
    sessionPage: withStructuralSharing(useRecorderStore.getState().sessionPage, page),
  });
