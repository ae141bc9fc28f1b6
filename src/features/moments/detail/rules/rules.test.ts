/*
 * Checks the rules that derive from a moment's detail which tab opens, which actions are offered
 * and which quotes are shown. The tests call the rules directly and render nothing. They share one
 * plain transcript and a builder for a finished conversation, and each case overrides just the
 * fields that its rule depends on. Expected values therefore rest on the defaults as much as on
 * the overrides.
 */
import { expect, test } from 'vitest';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { Moment, MomentSource } from '#models/moments/moment.ts';
import { defaultDetailTab } from './content.ts';
import { resolveCorrectedSource } from './correctedSources.ts';
import { momentOffers } from './momentOffers.ts';
import {
  canEditMomentTranscript,
  canGenerateMomentSummary,
  isSummaryOutdated,
} from './summaryActions.ts';

/**
 * Its one segment has text, so it counts as transcript content. As user_edited is false, the
 * summary isn't outdated and no quote counts as deleted unless a test overrides this.
 */
const transcript = {
  run_id: 'run',
  revision: 1,
  etag: '1',
  user_edited: false,
  segments: [{ segment_id: 's', text: 'Hello', start_ms: 0, origin: 'generated' as const }],
};

/**
 * Fields of the moment are merged one by one, while those in rest replace whole values. Without an
 * override, editable_transcript is undefined, which the rules take as lines that are still
 * loading.
 */
const detailOf = (moment: Partial<Moment>, rest: Partial<MomentDetail> = {}): MomentDetail => ({
  moment: {
    id: 1,
    title: '',
    type: 'conversation',
    status: 'done',
    processing_generation: 1,
    realtime_finalization_accepted: false,
    transcript_revision: 1,
    transcript_user_edited: false,
    ...moment,
  },
  sources: [],
  summary_document: null,
  summary_documents: [],
  transcript_text: null,
  live_summary_markdown: null,
  live_summary_snapshot: null,
  warnings: [],
  ...rest,
});

// The transcript opens first only if the moment is done, has no summary and has words. The failed
// moment has the same transcript as the first case, so its status alone decides.
test.each([
  ['transcript', 'without a summary', detailOf({}, { editable_transcript: transcript })],
  [
    'summary',
    'with a summary and a transcript',
    detailOf({ summary: 'Short' }, { editable_transcript: transcript }),
  ],
  ['summary', 'that failed', detailOf({ status: 'failed' }, { editable_transcript: transcript })],
  ['summary', 'without content', detailOf({})],
])('opens the %s tab of a moment %s', (tab, _moment, detail) => {
  expect(defaultDetailTab(detail, false)).toBe(tab);
});

test("a transcript can't be edited while it is being written", () => {
  // The cast allows an object with just the one flag that the rule reads.
  const capabilities = { transcript_editing_supported: true } as never;
  const conversation = detailOf({}, { editable_transcript: transcript });
  const note = detailOf({ type: 'note' }, { editable_transcript: transcript });
  const canEdit = (detail: MomentDetail, processing: boolean, recording: boolean) =>
    canEditMomentTranscript(detail, capabilities, processing, recording);
  // The conversation is locked by processing alone, since its status stays "done" in both calls.
  expect([canEdit(conversation, false, false), canEdit(conversation, true, false)]).toEqual([
    true,
    false,
  ]);
  // Processing doesn't lock a note, but a recording in progress does, because that check comes
  // before the one for notes.
  expect([canEdit(note, true, false), canEdit(note, false, true)]).toEqual([true, false]);
  // The note differs from the editable one above only in its revision: with 0 it can't be edited.
  const unread = { ...note, editable_transcript: { ...transcript, revision: 0 } };
  expect(canEdit(unread, false, false)).toBe(false);
});

// The summary dates from 03-02 and the correction from 03-04, unless a case changes that. In the
// last case, the empty time counts as earlier than the correction, but 03-05 doesn't, and one
// later edit is enough to make the summary current.
test.each([
  [true, 'a correction of the transcript', {}, []],
  [false, 'a new transcript without corrections', { user_edited: false }, []],
  [false, 'a correction before the summary was written', { updated_at: '2026-03-01' }, []],
  [true, 'a correction after the last edit of the summary', {}, ['2026-03-03']],
  [false, 'a correction before the last edit of the summary', {}, ['', '2026-03-05']],
])('a summary is outdated (%s) after %s', (isOutdated, _what, changes, edits) => {
  const sections = edits.map((last_edited_at) => ({ last_edited_at }));
  // The changes are spread last, so that a case can override user_edited and updated_at.
  const detail = detailOf(
    {},
    {
      editable_transcript: {
        ...transcript,
        user_edited: true,
        updated_at: '2026-03-04',
        ...changes,
      },
      summary_document: { generated_at: '2026-03-02', sections } as never,
    },
  );
  expect(isSummaryOutdated(detail)).toBe(isOutdated);
});

const stored = { asset_id: 1, size_bytes: 1 };
// Sound needs a duration on the moment besides its address, size and type: with 9 seconds it
// passes, with 0 it doesn't. A picture needs no duration.
test.each<[boolean, string, MomentSource, number]>([
  [true, 'a text', { type: 'text', text: 'Hello' }, 0],
  [true, 'a picture', { type: 'image', mime_type: 'image/png', ...stored }, 0],
  [true, 'sound', { type: 'audio', uri: 'a', mime_type: 'audio/mp4', size_bytes: 1 }, 9],
  [
    false,
    'sound without a duration',
    { type: 'audio', uri: 'a', mime_type: 'audio/mp4', ...stored },
    0,
  ],
  [false, 'an archive', { type: 'file', mime_type: 'application/zip', ...stored }, 0],
])('a summary can be generated (%s) from %s', (can, _what, source, duration_sec) => {
  expect(canGenerateMomentSummary(detailOf({ duration_sec }, { sources: [source] }))).toBe(can);
});

/**
 * Leaves out the tab and the detail, which each test has to add.
 */
const view = {
  processing: false,
  recordingInProgress: false,
  editsTranscript: false,
  isOwn: true,
  readOnly: false,
};

test('offers no edits to a user who may only read the moment', () => {
  const capabilities = { transcript_editing_supported: true } as never;
  // The moment has no summary and the transcript tab is open, so canChangeShownText depends on the
  // right to edit the transcript alone.
  const detail = detailOf({ transcript_revision: 1 }, { editable_transcript: transcript });
  const canChange = (readOnly: boolean) =>
    momentOffers({ ...view, capabilities, tab: 'transcript', detail, readOnly }).canChangeShownText;
  expect([canChange(false), canChange(true)]).toEqual([true, false]);
});

test('exports a picture only of a text that is completely visible', () => {
  // Has both a summary and all lines, so either tab can be captured until processing or editing
  // prevents it.
  const written = detailOf({ summary: 'Short' }, { editable_transcript: transcript });
  const canCapture = (detail: MomentDetail, more: Partial<Parameters<typeof momentOffers>[0]>) =>
    momentOffers({ ...view, tab: 'transcript', detail, ...more }).canCapture;
  expect(canCapture(written, {})).toBe(true);
  expect(canCapture(written, { tab: 'summary' })).toBe(true);
  expect(canCapture(written, { tab: 'summary', processing: true })).toBe(false);
  expect(canCapture(written, { editsTranscript: true })).toBe(false);
  // The first lines count as content, but editable_transcript is still undefined, so the text
  // isn't complete.
  const beginning = detailOf({}, { transcript_beginning: transcript });
  expect(canCapture(beginning, {})).toBe(false);
});

const line = (segment_id: string, text: string, origin: 'generated' | 'user_edited') => ({
  segment_id,
  text,
  start_ms: 0,
  origin,
});
/**
 * The locator must be of the kind "transcript", since the resolver returns other sources
 * unchanged.
 */
const quoteOf = (segment_id: string, text: string) => {
  const locator = { kind: 'transcript' as const, segment_id, start_ms: 0, duration_ms: 1 };
  return { text, speaker: '', locator };
};

// A note is one segment, so quotes are searched in its whole text instead of being looked up by
// id. "Rent is 90" must not match within "Rent is 900", whereas the Chinese quote may end in the
// middle of its sentence.
test.each([
  ['a corrected number', 'Rent is 90', false],
  ['a deleted line', 'Cats are allowed', false],
  ['a line whose Markdown was changed', '* The **garden** is shared', true],
  ['a part of a Chinese sentence', '租金是九十', true],
])('after a note was edited, the source of a statement is right for %s', (_case, text, isKept) => {
  const words = 'Rent is 900\n\n2. The garden is shared\n\n每月租金是九十元';
  const segments = [line('1', words, 'user_edited')];
  const editable_transcript = { ...transcript, user_edited: true, segments };
  const resolve = resolveCorrectedSource(detailOf({ type: 'note' }, { editable_transcript }));
  const source = quoteOf('1', text);
  expect(resolve(source)).toEqual(isKept ? source : { text: '', speaker: '' });
});

test('quotes corrected lines of a recording anew, and removes deleted ones after all lines have loaded', () => {
  const segments = [line('1', 'No.', 'user_edited'), line('2', 'Yes.', 'generated')];
  const edited = { ...transcript, user_edited: true, segments };
  // The first quote differs from its corrected line, the second is an inexact quote of a generated
  // line, and the third names a segment that doesn't exist.
  const sources = [quoteOf('1', 'Yes.'), quoteOf('2', 'Yes!'), quoteOf('3', 'Perhaps.')];
  const quotes = (detail: Partial<MomentDetail>) =>
    sources.map((source) => resolveCorrectedSource(detailOf({}, detail))(source)?.text);
  // With only the first lines loaded, the missing segment may still arrive, so its quote stays.
  expect(quotes({ transcript_beginning: edited })).toEqual(['No.', 'Yes!', 'Perhaps.']);
  // Now all lines are known and user-edited, so the quote without a line is emptied. "Yes!" stays,
  // because its line still exists and wasn't corrected.
  expect(quotes({ editable_transcript: edited })).toEqual(['No.', 'Yes!', '']);
});
