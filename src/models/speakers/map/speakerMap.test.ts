/*
 * Checks how speaker maps and single speakers are read from protobuf messages, and how a speaker
 * is turned back into one. The map test feeds a nearly empty response and event through
 * `parseSpeakerMap`. The speaker test goes round in a circle: JSON to message, to plain record, to
 * message, to JSON.
 */
import { expect, test } from 'vitest';
import { RunSpeakerMapUpdateSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import { RunSpeakerMapSchema } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import { TranscriptSpeakerSchema } from '#schema/agent/summary/v1/speaker_pb.ts';
import { create, fromJson, toJson } from '#schema/runtime.ts';
import { buildRunSpeaker, parseRunSpeaker } from './runSpeaker.ts';
import { parseSpeakerMap } from './speakerMap.ts';

// The two messages keep the revision in different fields, `revision` and `speakerMapRevision`, and
// both must end up as a decimal string. Neither message sets its aliases, so the lists must come
// out empty rather than undefined.
test('reads a speaker map from a response and from an event', () => {
  const empty = { aliases: [], distinct_speakers: [], speakers: [] };
  expect(parseSpeakerMap(create(RunSpeakerMapSchema))).toMatchObject({ revision: '0', ...empty });
  const event = create(RunSpeakerMapUpdateSchema, { speakerMapRevision: 7n });
  expect(parseSpeakerMap(event)).toMatchObject({ revision: '7', ...empty });
});

test.each([
  ['its own voiceprint', { voiceprint: { featureId: 'v' } }, 'v', undefined],
  [
    'a matched voiceprint',
    {
      voiceprint: { featureId: 'v' },
      voiceprintResolution: { matched: { featureId: 'm', score: 0.5 } },
    },
    'm',
    { kind: 'matched', feature_id: 'm', display_name_snapshot: '', score: 0.5 },
  ],
  [
    'a discovered voiceprint',
    { voiceprintResolution: { discovered: { featureId: 'd', speakerId: 's' } } },
    'd',
    { kind: 'discovered', feature_id: 'd', display_name_snapshot: '', speaker_id: 's' },
  ],
])('reads a speaker with %s, and sends the same data back', (_, json, featureId, resolution) => {
  // When both are present, the voiceprint of the resolution wins over the speaker's own: the
  // second case has 'v' and 'm' and expects 'm'.
  const speaker = parseRunSpeaker(fromJson(TranscriptSpeakerSchema, { speakerId: 's', ...json }));
  expect(speaker.voiceprint_feature_id).toBe(featureId);
  // `toEqual` ignores members that are undefined, so the discovered case passes without listing
  // `expires_at`.
  expect(speaker.voiceprint_resolution).toEqual(resolution);
  const built = create(TranscriptSpeakerSchema, buildRunSpeaker(speaker));
  const { voiceprintResolution } = json as { voiceprintResolution?: object };
  // Only the id and the resolution are expected back. `buildRunSpeaker` doesn't send the speaker's
  // own voiceprint, so the 'v' of the first two cases is absent here.
  expect(toJson(TranscriptSpeakerSchema, built)).toEqual({
    speakerId: 's',
    ...(voiceprintResolution && { voiceprintResolution }),
  });
});
