import type { TextKey } from '#i18n/keys.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';

/**
 * Why a recording is paused. "storage": this device could not store the sound. "sleep": the device has probably slept,
 * and the user may have left.
 */
export type RecorderPauseReason = RecordingPauseReason | 'storage' | 'sleep';

/** The text that the user reads for each reason. A pause without a reason was made by the user. */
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

/** Whether the live controls show a pause button. */
export const showRecordingPause = true;
