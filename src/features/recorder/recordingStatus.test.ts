/*
 * Pins that a pause outranks a muted microphone in `recordingStatus`, which checks the phase
 * first.
 */
import { expect, test } from 'vitest';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { RecorderPauseReason } from './pauseReasons.ts';
import { recordingStatus } from './recordingStatus.ts';

// An undefined reason becomes USER through the parameter's default.
test.each<[string, RecorderPauseReason | undefined, string]>([
  ['what keeps a silent recording from going on', RecordingPauseReason.SILENCE, 'microphone.muted'],
  ['that the device is full', 'storage', 'microphone.pauseReasons.storage'],
  ['that the user has paused', undefined, 'microphone.paused'],
])(
  'of a paused recording with a muted microphone, its user reads %s',
  (_, pauseReason, labelKey) => {
    const recorder = {
      phase: 'paused',
      pauseReason,
      isMuted: true,
      transcribeStatus: 'live',
    } as const;
    // The silence row shares its key with the mute warning, so only the tone tells those two
    // branches apart.
    expect(recordingStatus(recorder)).toEqual({ tone: 'paused', labelKey });
  },
);
