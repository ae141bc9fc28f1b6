/*
 * Checks the path of a summary from a protobuf message to the model, and the later changes to that
 * model. Most tests start from one causal analysis block, which `readBlocks` parses and applies to
 * an empty summary. They then switch the language, rename the speaker or drop transcript lines.
 * Several expectations use `toBe`, because a change without effect must return the same model
 * object.
 */
import { expect, test } from 'vitest';
import {
  LiveSummarySnapshotSchema,
  RealtimeLiveSummaryInputSchema,
} from '#schema/agent/summary/v1/live_summary_pb.ts';
import { fromJson } from '#schema/runtime.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';
import { parseLiveSummarySnapshot, parseLiveSummaryUpdate } from './messages.ts';
import { applyLiveSummaryLanguage } from './language.ts';
import { emptyLiveSummary } from './model.ts';
import { dropLiveSummarySegments } from './segments.ts';
import { blockMentionIdentity, rewriteLiveSummarySpeakers } from './speakers.ts';
import { applyLiveSummaryUpdate } from './applyUpdate.ts';

const speakers = (display_name: string): SpeakerMap => ({
  revision: '1',
  speakers: [{ speaker_id: 's', display_name, subject: 'other' }],
  confirmed_speaker_ids: [],
  aliases: [],
  distinct_speakers: [],
});
/**
 * Covers the first character, so in "X asks" the mention is the "X", which is replaced with the
 * speaker's name.
 */
const speakerMentions = [{ range: { startOffset: '0', length: '1' }, speakerId: 's' }];
const line = (segmentId: string) => ({
  text: 'said',
  speaker: { speakerId: 's' },
  transcriptRange: { segmentId, startMs: '10', durationMs: '5' },
});

/**
 * The source with the blank id is not a usable line, but it still takes up the second position
 * among the sources. The block type matters too, since only a causal analysis keeps
 * `causal_sources`.
 */
const written = {
  blockId: 'b',
  markdown: 'X asks',
  blockType: 'LIVE_SUMMARY_BLOCK_TYPE_CAUSAL_ANALYSIS',
  annotatedMarkdown: { text: 'X asks', speakerMentions },
  translations: [{ language: 'fr', markdown: 'X demande' }],
  sources: [line('1'), line(' '), line('2')],
};

/**
 * `changes` replaces whole fields of `written`, and `language` picks the translation to show. With
 * the default `en` there is no match, so the original text is shown.
 */
function readBlocks(changes: object = {}, language = 'en') {
  const message = fromJson(RealtimeLiveSummaryInputSchema, {
    revision: '1',
    blocks: { full: true, upserts: [{ ...written, ...changes }] },
  });
  const update = parseLiveSummaryUpdate(message, {
    language,
    idPrefix: 'S',
    speakerMap: speakers('Ann'),
    runId: 'run',
  })!;
  return applyLiveSummaryUpdate(emptyLiveSummary, update);
}

test('reads a block with the lines and the speakers to which it refers', () => {
  const [block] = readBlocks().blocks;
  expect(block).toMatchObject({
    block_id: 'S:b',
    markdown: 'Ann asks',
    segment_ids: ['S:1', 'S:2'],
  });
  // The blank source stays as `undefined`, so the third source keeps index 2, although
  // `segment_ids` has only two entries.
  expect(block!.causal_sources).toEqual([
    expect.objectContaining({ speaker: 'Ann' }),
    undefined,
    expect.objectContaining({ locator: expect.objectContaining({ segment_id: 'S:2' }) }),
  ]);
  // The identity keeps the text as written, with "X" instead of "Ann", because the offsets of the
  // mentions refer to that text.
  expect(blockMentionIdentity(block!, 'markdown')).toMatchObject({ text: 'X asks', runId: 'run' });
});

test('ignores an annotation that belongs to another text', () => {
  // "X asked" differs from the block's "X asks", so its offsets can't be applied: no name is
  // inserted and no identity is stored.
  const annotatedMarkdown = { text: 'X asked', speakerMentions };
  const [block] = readBlocks({ annotatedMarkdown }).blocks;
  expect(block).toMatchObject({ markdown: 'X asks', identity: undefined });
});

test('updates the name of a speaker in the original texts of the same run', () => {
  const model = readBlocks();
  // Neither an unchanged name nor a report for another run may create a new model.
  expect(rewriteLiveSummarySpeakers(model, speakers('Ann'), 'run')).toBe(model);
  expect(rewriteLiveSummarySpeakers(model, speakers('Eve'), 'other')).toBe(model);
  expect(rewriteLiveSummarySpeakers(model, speakers('Eve'), 'run').markdown).toBe('Eve asks');
  // The shown French text has no mentions of its own and stays as it is. The new name goes into
  // the fallback, where it appears after a switch back to the original.
  const french = rewriteLiveSummarySpeakers(readBlocks({}, 'fr'), speakers('Eve'), 'run');
  expect(french.blocks[0]).toMatchObject({ markdown: 'X demande', fallback_markdown: 'Eve asks' });
});

test('shows a translation if there is one, and switches back to the original', () => {
  // A regional language such as `fr-CA` also accepts the `fr` translation.
  const french = applyLiveSummaryLanguage(readBlocks(), 'fr-CA');
  expect(french).toMatchObject({ markdown: 'X demande', blocks: [{ translated: true }] });
  expect(applyLiveSummaryLanguage(french, 'fr')).toBe(french);
  const original = applyLiveSummaryLanguage(french, '');
  expect(original).toMatchObject({ markdown: 'Ann asks', blocks: [{ translated: false }] });
});

test('removes references to replaced lines without moving the other references', () => {
  const model = readBlocks();
  // A line that is both removed and kept counts as kept, so nothing changes.
  expect(dropLiveSummarySegments(model, ['S:1'], [{ segment_id: 'S:1' }])).toBe(model);
  const [block] = dropLiveSummarySegments(model, ['S:1']).blocks;
  expect(block!.segment_ids).toEqual(['S:2']);
  // The first element is now undefined because its line was removed, the second because its id was
  // blank from the start.
  expect(block!.causal_sources!.map((source) => source?.locator.segment_id)).toEqual([
    undefined,
    undefined,
    'S:2',
  ]);
});

// The third row has blocks that are not marked as full, so the fallback text "X" is read instead.
// The last two rows lead to the same text, once from a single text and once from blocks.
test.each([
  ['that is empty', { contentRevision: '0', markdownFallback: 'X' }, undefined],
  ['that is blank', { contentRevision: '1', markdownFallback: ' \n' }, undefined],
  [
    'with only some of its blocks',
    { contentRevision: '1', markdownFallback: 'X', blocks: { upserts: [written] } },
    'X',
  ],
  [
    'that names speakers',
    {
      contentRevision: '1',
      markdownFallback: 'X asks',
      annotatedMarkdownFallback: { text: 'X asks', speakerMentions },
    },
    'Ann asks',
  ],
  ['in blocks', { contentRevision: '1', blocks: { full: true, upserts: [written] } }, 'Ann asks'],
])('reads a stored summary %s', (_, json, markdown) => {
  const snapshot = fromJson(LiveSummarySnapshotSchema, json);
  const model = parseLiveSummarySnapshot(snapshot, {
    speakerMap: speakers('Ann'),
    language: 'en',
    runId: 'run',
  });
  expect(model?.markdown).toBe(markdown);
  // Only the rows with speaker mentions go on to the renaming, which shows that the identity was
  // stored for both forms.
  if (markdown !== 'Ann asks') return;
  expect(rewriteLiveSummarySpeakers(model!, speakers('Eve'), 'run').markdown).toBe('Eve asks');
});
