import type { TextKey } from '#i18n/keys.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { pauseReasonMessageKeys } from './pauseReasons.ts';
import type { RecorderState } from './state.ts';

export interface RecordingStatus {
  tone: 'live' | 'paused' | 'warning';
  labelKey: TextKey;
}

export interface SoundStatus extends RecordingStatus {
  /** A shorter label for small controls. */
  shortKey: TextKey;
}

/** Whether the recording holds silence, because the microphone is muted on this page or outside it. */
export const isSilent = ({
  isMuted,
  isMicrophoneOff,
}: Pick<RecorderState, 'isMuted' | 'isMicrophoneOff'>): boolean => isMuted || isMicrophoneOff;

const hasAudience = ({ conferenceTarget, conferenceAttachStatus }: RecorderState): boolean =>
  conferenceTarget !== undefined && conferenceAttachStatus === 'attached';

/** Whether an audience hears live what is said now. */
export const isHeardByAudience = (recorder: RecorderState): boolean =>
  hasAudience(recorder) && !isSilent(recorder);

/** Returns a warning if the recording lacks sound that the user wants to record. */
function lostSound(recorder: RecorderState): SoundStatus | undefined {
  if (recorder.isSoundSuspended)
    return { tone: 'warning', labelKey: 'microphone.noSound', shortKey: 'record.dockNoSound' };
  if (!recorder.restoreSystemAudio) return undefined;
  // If the microphone is muted, too, the recording now holds no sound at all.
  const shortKey = isSilent(recorder) ? 'record.dockNoSound' : 'record.dockMicrophoneOnly';
  return { tone: 'warning', labelKey: 'errors.systemAudioInterrupted', shortKey };
}

/** Returns whether sound is being recorded, and whether an audience hears it live. */
export function soundStatus(recorder: RecorderState): SoundStatus {
  const lost = lostSound(recorder);
  if (lost) return lost;
  if (isSilent(recorder))
    return { tone: 'warning', labelKey: 'microphone.muted', shortKey: 'record.dockMuted' };
  return hasAudience(recorder)
    ? { tone: 'live', labelKey: 'record.publicLive', shortKey: 'record.dockLive' }
    : { tone: 'live', labelKey: 'record.dockRecording', shortKey: 'record.dockRunning' };
}

/** Returns the state of the recording in a few words. */
export function recordingStatus(recorder: RecorderState): RecordingStatus {
  const { phase, pauseReason = RecordingPauseReason.USER, transcribeStatus } = recorder;
  if (phase === 'paused') return { tone: 'paused', labelKey: pauseReasonMessageKeys[pauseReason] };
  const sound = soundStatus(recorder);
  if (sound.tone === 'warning') return sound;
  if (transcribeStatus === 'reconnecting')
    return { tone: 'warning', labelKey: 'record.transcribeReconnecting' };
  if (transcribeStatus === 'degraded')
    return { tone: 'warning', labelKey: 'record.statusDegraded' };
  return sound;
}

/** Returns why sound is missing although the user wants to record it. This is shown on every page. */
export function missingSound(recorder: RecorderState): TextKey | undefined {
  const { phase, pauseReason = RecordingPauseReason.USER } = recorder;
  if (phase === 'paused' && pauseReason !== RecordingPauseReason.USER)
    return pauseReasonMessageKeys[pauseReason];
  return phase === 'recording' ? lostSound(recorder)?.labelKey : undefined;
}

/** Whether everything that is said now is being recorded. */
export const recordsEverything = (recorder: RecorderState): boolean =>
  recorder.phase === 'recording' && soundStatus(recorder).tone === 'live' && !recorder.error;
