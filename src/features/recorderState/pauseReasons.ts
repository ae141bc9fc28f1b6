import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { TextKey } from '#i18n/keys.ts';

/** "storage": this device could not keep what was recorded. "sleep": it most likely slept, and its user may be elsewhere. */
export type RecorderPauseReason = RecordingPauseReason | 'storage' | 'sleep';

/** Why a recording pauses, as the user reads it. Without a reason it was the user. */
export const pauseReasonMessageKeys: Record<RecorderPauseReason, TextKey> = {
  [RecordingPauseReason.UNSPECIFIED]: 'microphone.pauseReasons.automatic',
  [RecordingPauseReason.USER]: 'microphone.paused',
  [RecordingPauseReason.SILENCE]: 'microphone.silencePaused',
  [RecordingPauseReason.SYSTEM_AUDIO_INTERRUPTION]: 'microphone.pauseReasons.system',
  [RecordingPauseReason.CAPTURE_DEVICE_UNAVAILABLE]: 'microphone.pauseReasons.device',
  [RecordingPauseReason.TRANSPORT_UNAVAILABLE]: 'microphone.pauseReasons.transport',
  storage: 'microphone.pauseReasons.storage',
  sleep: 'microphone.pauseReasons.sleep',
};

/** Whether the live controls offer to pause. */
export const showRecordingPause = true;
