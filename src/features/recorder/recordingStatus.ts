import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { TextKey } from '#i18n/keys.ts';
import { pauseReasonMessageKeys } from './pauseReasons.ts';
import type { RecorderState } from './state.ts';

export interface RecordingStatus {
  tone: 'live' | 'paused' | 'warning';
  labelKey: TextKey;
}

/** How the recording is doing, in one word. */
export function recordingStatus({
  phase,
  pauseReason = RecordingPauseReason.USER,
  isMuted,
  transcribeStatus,
}: Pick<RecorderState, 'phase' | 'pauseReason' | 'isMuted' | 'transcribeStatus'>): RecordingStatus {
  if (phase === 'paused') return { tone: 'paused', labelKey: pauseReasonMessageKeys[pauseReason] };
  if (isMuted) return { tone: 'warning', labelKey: 'microphone.muted' };
  if (transcribeStatus === 'reconnecting')
    return { tone: 'warning', labelKey: 'record.transcribeReconnecting' };
  if (transcribeStatus === 'degraded')
    return { tone: 'warning', labelKey: 'record.statusDegraded' };
  return { tone: 'live', labelKey: 'record.dockRecording' };
}

/** Whether nothing that is said is missing from the recording. Where the device can keep no more, it pauses. */
export const hearsEverything = ({
  phase,
  isMuted,
  restoreSystemAudio,
  error,
}: RecorderState): boolean => phase === 'recording' && !isMuted && !restoreSystemAudio && !error;
