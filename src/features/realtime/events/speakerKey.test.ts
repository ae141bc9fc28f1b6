/*
 * Checks which piece of speaker information wins when a key is chosen, from a relation down to a
 * speaker id that counts only within its session.
 */
import { expect, test } from 'vitest';
import { create } from '#schema/runtime.ts';
import { SpeakerSubject, TranscriptSpeakerSchema } from '#schema/agent/summary/v1/speaker_pb.ts';
import { realtimeSpeakerKey } from './speakerKey.ts';

const matched = { outcome: { case: 'matched' as const, value: { featureId: '7' } } };

// The id ' 1 ' is trimmed, and a speaker without fields gets no key.
test.each([
  ['relation:5', { relationId: '5', voiceprintResolution: matched, speakerId: '1' }],
  ['subject:self', { subject: SpeakerSubject.SELF, speakerId: '1' }],
  ['voiceprint:7', { voiceprintResolution: matched, speakerId: '1' }],
  ['session:s:speaker:1', { speakerId: ' 1 ' }],
  [undefined, {}],
])('identifies a speaker as %s', (key, speaker) => {
  expect(realtimeSpeakerKey('s', create(TranscriptSpeakerSchema, speaker))).toBe(key);
});
