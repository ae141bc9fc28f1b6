import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import type { LiveContent } from '#models/live/liveContent.ts';
import type { RecorderPauseReason } from './pauseReasons.ts';
import { useRecorderStore, writeRecorder } from './recorderStore.ts';
import type { RecorderState, TakePhase, TranscribeStatus } from './state.ts';

/* Changes to the recorder's state that are made in several places, or that follow a rule. */

/**
 * Shows the phase of the current take on every page. A take that is being saved counts as idle, because the next take
 * may begin.
 */
export const showPhase = (phase: TakePhase, shown: Partial<RecorderState> = {}): void =>
  writeRecorder({ phase: phase === 'saving' || phase === 'ended' ? 'idle' : phase, ...shown });

/** Shows which step of a start is waiting for the service. Undefined once the service is ready. */
export const showResumeStage = (resumeStage?: RecorderState['resumeStage']): void =>
  writeRecorder({ resumeStage });

export const showPauseReason = (pauseReason?: RecorderPauseReason): void =>
  writeRecorder({ pauseReason });

export const showFinishStage = (finishStage?: RecorderState['finishStage']): void =>
  writeRecorder({ finishStage, finishProgress: undefined });

export const showSavedMoment = (lastSavedMomentId: number, savedRecordingKey: string): void =>
  writeRecorder({ lastSavedMomentId, savedRecordingKey });

/** Shows whether the sound of the last recording has reached the service or waits on this device. */
export const showSound = (lastSound: RecorderState['lastSound']): void =>
  writeRecorder({ lastSound });

/** Shows an error of the recorder. Called without a message, it removes the current one. */
export const showError = (error?: string): void => writeRecorder({ error });

/** Shows that live transcription has lost words. Called without a message, it removes the current one. */
export const showLiveError = (liveError?: string): void => writeRecorder({ liveError });

/** Shows why a recording could not be saved. */
export const showFinishError = (finishError: string): void => writeRecorder({ finishError });

/** Adds a level to the waveform, which shows the last forty levels. Does nothing while the page is hidden. */
export function pushWaveformLevel(level: number): void {
  if (document.hidden) return;
  const { waveformLevels } = useRecorderStore.getState();
  writeRecorder({ waveformLevels: [...waveformLevels.slice(-39), level] });
}

/** Removes this error message, unless another one has replaced it. */
export function endError(message: string): void {
  if (useRecorderStore.getState().error === message) showError();
}

/** Offers a button that captures the lost system audio again. Called without arguments, it removes the offer. */
export const offerSystemAudio = (
  restoreSystemAudio?: () => Promise<void>,
  systemAudioLoss?: string,
): void => writeRecorder({ restoreSystemAudio, systemAudioLoss });

/**
 * Shows the state of live transcription. `transcribeReconnecting` can also be true while the status is "connecting".
 */
export const showTranscribeStatus = (
  transcribeStatus: TranscribeStatus,
  transcribeReconnecting = transcribeStatus === 'reconnecting',
): void => writeRecorder({ transcribeStatus, transcribeReconnecting });

/** Shows that live transcription is connecting again after an interruption. */
export const showConnectingAgain = (): void => showTranscribeStatus('connecting', true);

/** Resets the state of live transcription for a new session. */
export const showSession = (activeMomentId?: number): void =>
  writeRecorder({
    activeMomentId,
    transcribeReconnecting: false,
    transcribeStatus: 'connecting',
    transcribeAudioDropped: false,
  });

/** Shows that the service manages the recording. The ids are known if an earlier page has begun the recording. */
export const showManagedRecording = (activeMomentId?: number, activeSummaryRunId?: string): void =>
  writeRecorder({ recordingProtocolVersion: 1, activeMomentId, activeSummaryRunId });

export const showLiveContent = ({ segments, partial, summary, speakerMap }: LiveContent): void =>
  writeRecorder({ segments, partialSegment: partial, liveSummary: summary, speakerMap });

/** Shows whether a moment has been attached to a conference session, if that session is still the chosen one. */
export function showConferenceAttachment(
  target: ConferenceRecordingTarget,
  conferenceAttachStatus: RecorderState['conferenceAttachStatus'],
  conferenceAttachError?: string,
): void {
  if (useRecorderStore.getState().conferenceTarget === target)
    writeRecorder({ conferenceAttachStatus, conferenceAttachError });
}
