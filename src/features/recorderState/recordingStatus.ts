import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { TextKey } from '#i18n/keys.ts';
import { pauseReasonMessageKeys } from './pauseReasons.ts';
import type { RecorderState } from './state.ts';

export interface RecordingStatus {
  tone: 'live' | 'paused' | 'warning';
  labelKey: TextKey;
}

export interface HearingStatus extends RecordingStatus {
  /** Says it where there is little room. */
  shortKey: TextKey;
}

/** Whether the recording holds silence, whoever has muted its microphone. */
export const isSilent = ({
  isMuted,
  isMicrophoneOff,
}: Pick<RecorderState, 'isMuted' | 'isMicrophoneOff'>): boolean => isMuted || isMicrophoneOff;

const hasAudience = ({
  conferenceTarget,
  conferenceAttachStatus,
  conferenceLoss,
  sessionPage,
}: RecorderState): boolean =>
  conferenceTarget !== undefined &&
  conferenceAttachStatus === 'attached' &&
  !conferenceLoss &&
  sessionPage?.isPublic !== false;

/** Whether others hear at once what is said. */
export const isHeardByAudience = (recorder: RecorderState): boolean =>
  hasAudience(recorder) && !isSilent(recorder);

/** What the recording no longer gets, though its user wants it to. */
function lostSound(recorder: RecorderState): HearingStatus | undefined {
  if (recorder.standsStill)
    return { tone: 'warning', labelKey: 'microphone.noSound', shortKey: 'record.dockNoSound' };
  if (!recorder.restoreSystemAudio) return undefined;
  // Whoever only listens to a call has muted the microphone, too.
  const shortKey = isSilent(recorder) ? 'record.dockNoSound' : 'record.dockMicrophoneOnly';
  return { tone: 'warning', labelKey: 'errors.systemAudioInterrupted', shortKey };
}

/** What becomes of what is said now. */
export function hearingStatus(recorder: RecorderState): HearingStatus {
  const lost = lostSound(recorder);
  if (lost) return lost;
  if (isSilent(recorder))
    return { tone: 'warning', labelKey: 'microphone.muted', shortKey: 'record.dockMuted' };
  return hasAudience(recorder)
    ? { tone: 'live', labelKey: 'record.publicLive', shortKey: 'record.dockLive' }
    : { tone: 'live', labelKey: 'record.dockRecording', shortKey: 'record.dockRunning' };
}

/** How the recording is doing, in one word. */
export function recordingStatus(recorder: RecorderState): RecordingStatus {
  const { phase, pauseReason = RecordingPauseReason.USER, transcribeStatus } = recorder;
  if (phase === 'paused') return { tone: 'paused', labelKey: pauseReasonMessageKeys[pauseReason] };
  const hearing = hearingStatus(recorder);
  if (hearing.tone === 'warning') return hearing;
  if (transcribeStatus === 'reconnecting')
    return { tone: 'warning', labelKey: 'record.transcribeReconnecting' };
  if (transcribeStatus === 'degraded')
    return { tone: 'warning', labelKey: 'record.statusDegraded' };
  return hearing;
}

/** Why sound is missing without its user having wanted that: they must hear of it wherever they are. */
export function missingSound(recorder: RecorderState): TextKey | undefined {
  const { phase, pauseReason = RecordingPauseReason.USER } = recorder;
  if (phase === 'paused' && pauseReason !== RecordingPauseReason.USER)
    return pauseReasonMessageKeys[pauseReason];
  return phase === 'recording' ? lostSound(recorder)?.labelKey : undefined;
}

/** Whether nothing that is said is missing from the recording. Where the device can keep no more, it pauses. */
export const hearsEverything = (recorder: RecorderState): boolean =>
  recorder.phase === 'recording' && hearingStatus(recorder).tone === 'live' && !recorder.error;
