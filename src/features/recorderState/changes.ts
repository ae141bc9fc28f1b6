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

/* What several places change of the recording, or what changes by a rule. */

/** The one place where others learn how far the recording has come, with what is shown of it from then on. */
export const showPhase = (phase: TakePhase, shown: Partial<RecorderState> = {}): void =>
  writeRecorder({ phase: phase === 'saving' || phase === 'ended' ? 'idle' : phase, ...shown });

/** What a start waits for that must agree with the service first; nothing once it has agreed. */
export const showResumeStage = (resumeStage?: RecorderState['resumeStage']): void =>
  writeRecorder({ resumeStage });

export const showPauseReason = (pauseReason?: RecorderPauseReason): void =>
  writeRecorder({ pauseReason });

export const showFinishStage = (finishStage?: RecorderState['finishStage']): void =>
  writeRecorder({ finishStage, finishProgress: undefined });

export const showSavedMoment = (lastSavedMomentId: number, savedRecordingKey: string): void =>
  writeRecorder({ lastSavedMomentId, savedRecordingKey });

/** The sound of a recording has reached the service, or waits on this device. */
export const showSound = (lastSound: RecorderState['lastSound']): void =>
  writeRecorder({ lastSound });

/** What the user reads of the current failure; nothing once it is over. */
export const showError = (error?: string): void => writeRecorder({ error });

/** What the user reads of live words that are lost; nothing once they are back, or the upload makes up for them. */
export const showLiveError = (liveError?: string): void => writeRecorder({ liveError });

/** What the user reads of a recording that could not be saved. */
export const showFinishError = (finishError: string): void => writeRecorder({ finishError });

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

/** Whether live transcription hears some seconds later what is said. */
export function showTranscribeBehind(transcribeBehind: boolean): void {
  if (useRecorderStore.getState().transcribeBehind !== transcribeBehind)
    writeRecorder({ transcribeBehind });
}

/** A transcription session begins. */
export const showSession = (activeMomentId?: number): void =>
  writeRecorder({
    activeMomentId,
    transcribeReconnecting: false,
    transcribeStatus: 'connecting',
    transcribeAudioDropped: false,
    transcribeBehind: false,
  });

/** The service manages the recording, and may know of it from an earlier page. */
export const showManagedRecording = (activeMomentId?: number, activeSummaryRunId?: string): void =>
  writeRecorder({ recordingProtocolVersion: 1, activeMomentId, activeSummaryRunId });

export const showLiveContent = ({ segments, partial, summary, speakerMap }: LiveContent): void =>
  writeRecorder({ segments, partialSegment: partial, liveSummary: summary, speakerMap });

/** How a moment becomes the recording of a conference session, as long as that is the chosen one. */
export function showConferenceAttachment(
  target: ConferenceRecordingTarget,
  conferenceAttachStatus: RecorderState['conferenceAttachStatus'],
  conferenceAttachError?: string,
): void {
  if (useRecorderStore.getState().conferenceTarget === target)
    writeRecorder({ conferenceAttachStatus, conferenceAttachError });
}

export const showConferenceLoss = (conferenceLoss: ConferenceLoss): void =>
  writeRecorder({ conferenceLoss });

export const showSessionPage = (page: SessionPage): void =>
  writeRecorder({
    sessionPage: withStructuralSharing(useRecorderStore.getState().sessionPage, page),
  });
