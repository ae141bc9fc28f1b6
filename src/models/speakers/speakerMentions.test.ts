/*
 * Checks how mentions, given as UTF-8 byte ranges, are replaced with speaker names, split into
 * pieces and stored as annotations. The sample text '小明说' has three characters of 3 bytes each, so
 * bytes 0 to 6 are the name '小明' and the whole text has 9 bytes.
 */
import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import { RunSpeakerMapSchema } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import {
  annotateSpeakerText,
  rewriteSpeakerMentionsSafely,
  splitSpeakerMentions,
} from './speakerMentions.ts';
import { speakerNamesFromMap } from './speakerNames.ts';

/**
 * The alias gives 'b' the name of 'a', so 'Old name' is replaced with 'Ann'. 'c' has no display
 * name and gets no entry in the map.
 */
const names = speakerNamesFromMap(
  fromJson(RunSpeakerMapSchema, {
    speakers: [
      { speakerId: 'a', displayName: 'Ann' },
      { speakerId: 'b', displayName: 'Old name' },
      { speakerId: 'c' },
    ],
    speakerAliases: { aliases: [{ sourceSpeakerId: 'b', canonicalSpeakerId: 'a' }] },
  }),
);
const mention = (
  startOffset: number,
  length: number,
  speakerId = 'a',
  sourceSpeakerId?: string,
) => ({
  startOffset,
  length,
  speakerId,
  sourceSpeakerId,
});

// An unnamed speaker keeps the written text and isn't an error. The invalid ranges make the split
// throw, which leaves the whole text unchanged: bytes 1 to 7 cut through characters, a start at 3
// lies before the previous end at 6, and 6 + 4 = 10 exceeds the 9 bytes.
test.each([
  ['a mention', [mention(0, 6)], 'Ann说'],
  ['adjacent mentions in any order', [mention(6, 3, 'c'), mention(0, 6)], 'Ann说'],
  ['a speaker who was merged into another', [mention(0, 6, 'b')], 'Ann说'],
  ['a mention whose original speaker has a name', [mention(0, 6, 'c', 'b')], 'Ann说'],
  ['a speaker without a name', [mention(0, 6, 'c')], '小明说'],
  ['a range that splits a character', [mention(1, 6)], '小明说'],
  ['ranges that overlap', [mention(0, 6), mention(3, 6)], '小明说'],
  ['a range beyond the text', [mention(6, 4)], '小明说'],
  ['a range without length', [mention(0, 0)], '小明说'],
  ['a blank speaker id', [mention(0, 6, ' ')], '小明说'],
])('handles %s', (_, mentions, text) => {
  expect(rewriteSpeakerMentionsSafely('小明说', mentions, names)).toBe(text);
});

// A mention at the very start still yields an empty piece before it, because the text up to each
// mention is pushed unconditionally.
test('separates the names of speakers from the rest of the text', () => {
  expect(splitSpeakerMentions('小明说', [mention(0, 6)], names)).toEqual([
    { text: '' },
    { text: 'Ann', speakerId: 'a' },
    { text: '说' },
  ]);
});

test('stores the names of the mentioned speakers in an annotation', () => {
  const mentions = [mention(0, 6, 'a', 'b')];
  expect(annotateSpeakerText('小明说', mentions, names)).toEqual({
    text: '小明说',
    mentions,
    names: { a: 'Ann', b: 'Ann' },
  });
  // An invalid range gives no annotation at all, not one with the bad mention left out.
  expect(annotateSpeakerText('小明说', [mention(1, 6)], names)).toBeUndefined();
});
