import type { JsonSpeakerMention } from '#models/speakers/jsonSpeakerMentions.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';
import { byteLength } from '#models/speakers/speakerMentions.ts';

/** Whom the recognised speaker can turn out to be. */
export const sampleNames = ['林悦', '陈默', '许然'] as const;

export type SampleName = (typeof sampleNames)[number];

/** As all samples were written. */
export const firstName = sampleNames[0];

export const runId = 'demo-speaker';
const speakerId = 'speaker_1';

export const speakerMapOf = (name: SampleName): SpeakerMap => ({
  revision: '1',
  speakers: [{ speaker_id: speakerId, display_name: name, subject: 'other' }],
  confirmed_speaker_ids: [],
  aliases: [],
  distinct_speakers: [],
});

/** The same, as the service sends it. */
export const speakerMapMessageOf = (name: SampleName) => ({
  speakers: [{ speakerId, displayName: name }],
});

/** The name at the beginning of a text. */
export const firstMention = { startOffset: 0, length: byteLength(firstName), speakerId };

export const jsonMentionAt = (jsonPointer: string): JsonSpeakerMention => ({
  ...firstMention,
  jsonPointer,
});

/** Names the speaker twice, but refers to them only once. */
export const mentionText = `${firstName}确认周三上线，会后还要请${firstName}再核对一遍清单。`;
