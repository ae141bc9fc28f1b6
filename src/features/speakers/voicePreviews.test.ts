/*
 * Gives both preview parsers the same two answers, one with a download URL and one without. The
 * fields and the failure must be the same for both, except for the kind of preview that the error
 * names.
 */
import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import {
  SpeakerVoicePreviewSchema,
  VoiceprintSamplePreviewSchema,
} from '#schema/vorlane/voiceprint/v1/preview_pb.ts';
import { parseSpeakerVoicePreview, parseVoiceprintSamplePreview } from './voicePreviews.ts';

test.each([
  ['voiceprint sample preview', VoiceprintSamplePreviewSchema, parseVoiceprintSamplePreview],
  ['speaker preview', SpeakerVoicePreviewSchema, parseSpeakerVoicePreview],
] as const)('rejects a %s without a download URL', (name, type, parse) => {
  // The cast gives both parsers one signature, because a union of their types can't be called with
  // a message of either type.
  const read = (json: object) =>
    (parse as (preview: unknown, answer: object) => object)(fromJson(type, json), { headers: {} });
  // The duration arrives as the string '5' and must come out as the number 5.
  expect(read({ downloadUrl: 'u', durationMs: '5' })).toEqual({
    download_url: 'u',
    duration_ms: 5,
  });
  expect(() => read({})).toThrow(`Invalid API response: ${name} download_url is required`);
});
