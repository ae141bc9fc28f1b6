import type { JsonSpeakerMention } from '#models/speakers/jsonSpeakerMentions.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';
import { byteLength } from '#models/speakers/speakerMentions.ts';

/** The names that the visitor can give to the speaker. */
export const sampleNames = ['林悦', '陈默', '许然'] as const;

export type SampleName = (typeof sampleNames)[number];

/** The speaker's name in the texts of all samples. */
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

/** Returns the speaker map in the JSON format of the service. */
export const speakerMapMessageOf = (name: SampleName) => ({
  speakers: [{ speakerId, displayName: name }],
});

/** A reference to the speaker at the beginning of a text. */
export const firstMention = { startOffset: 0, length: byteLength(firstName), speakerId };

export const jsonMentionAt = (jsonPointer: string): JsonSpeakerMention => ({
  ...firstMention,
  jsonPointer,
});

/**
 * A text that contains the speaker's name twice. Only the first name is a reference, so a new name must not change the
 * second one.
 */
export const mentionText = `${firstName}确认周三上线，会后还要请${firstName}再核对一遍清单。`;
