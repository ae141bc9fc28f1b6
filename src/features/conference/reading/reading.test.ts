/*
 * Checks how evidence gets its words from a transcript, how a transcript is translated, which part
 * of a panel stays readable and how subtitles are cut to one part of a replay. The functions are
 * called directly with small literal inputs, so no page or player is needed. `said` builds the
 * transcript lines, and the cases about the readable part share `panel` and `view`.
 */
import { expect, test } from 'vitest';
import type {
  EditableTranscript,
  EditableTranscriptSegment,
} from '#models/transcripts/editableTranscript.ts';
import { readingBand } from './readingBand.ts';
import { resolveTranscriptSource } from './transcriptSources.ts';
import { transcriptTranslationLanguages, translateTranscript } from './transcriptTranslations.ts';
import { captionsOfPart } from './useReplayCaptions.ts';

const said = (
  segment_id: string,
  text: string,
  translations?: EditableTranscriptSegment['translations'],
): EditableTranscriptSegment => ({
  segment_id,
  text,
  start_ms: 1000,
  duration_ms: 500,
  speaker_display_name: 'Ann',
  origin: 'generated',
  translations,
});

// `[a]` matches the line once its brackets are removed. `PP12` has the form of an id, so it
// becomes empty if no line is found, while `ppt` lacks that form and stays as it is.
test.each([
  ['[a]', undefined, 'Good morning'],
  ['`a`', undefined, 'Good morning'],
  ['', 'a', 'Good morning'],
  ['PP12', 'a', 'Good morning'],
  ['PP12', undefined, ''],
  ['pp_intro', 'gone', ''],
  ['She said good morning', 'a', 'She said good morning'],
  ['ppt', undefined, 'ppt'],
])('shows evidence with the text "%s" and the line %s as "%s"', (text, segment_id, expected) => {
  const resolve = resolveTranscriptSource([said('a', 'Good morning')], () => undefined);
  const locator = segment_id
    ? { kind: 'transcript' as const, segment_id, start_ms: 0, duration_ms: 0 }
    : undefined;
  expect(resolve({ text, speaker: '', locator })?.text).toBe(expected);
});

test('translates a transcript, and leaves out lines without a translation', () => {
  const transcript: EditableTranscript = {
    run_id: 'run',
    revision: 1,
    etag: '',
    user_edited: false,
    segments: [
      said('a', 'Hello', [{ language: 'de-DE', text: 'Hallo' }]),
      said('b', 'Bye', [{ language: ' fr', text: ' ' }]),
    ],
  };
  // The blank text of the second line still adds `fr`, because only empty texts are skipped, and
  // the language is trimmed.
  expect(transcriptTranslationLanguages(transcript)).toEqual(['de-DE', 'fr']);
  expect(translateTranscript(transcript, 'de').segments.map(({ text }) => text)).toEqual(['Hallo']);
  expect(translateTranscript(transcript, '')).toBe(transcript);
});

const panel = { top: 200, bottom: 900, left: 700, right: 1200 };
const view = { width: 1280, height: 800 };

// Without a video, the band ends at 800 - 12 = 788. A video from 500 to 700 leaves 300 pixels
// above it and 88 below, so the band above wins and ends at 500 - 12 = 488.
test.each([
  ['no video', undefined, { top: 200, bottom: 788 }],
  ['a video in its lower half', { top: 500, bottom: 700 }, { top: 200, bottom: 488 }],
  ['a video in its upper half', { top: 220, bottom: 400 }, { top: 412, bottom: 788 }],
  ['a video beside it', { top: 220, bottom: 400, right: 690 }, { top: 200, bottom: 788 }],
])('finds the readable part of a panel with %s', (_, video, expected) => {
  const box = video && { left: 400, right: 1000, ...video };
  expect(readingBand(panel, view, box)).toEqual(expected);
});

// The part spans 10,000 to 22,000 ms. The first cue would end at -1000 and is dropped, and the
// last would end at 15,000 and is cut to 12,000.
test("cuts subtitles at the edges of a replay's part", () => {
  const cue = (id: string, startMs: number, endMs: number) => ({ id, startMs, endMs, text: id });
  const cues = [cue('before', 0, 9000), cue('across', 9000, 11_000), cue('late', 19_000, 25_000)];
  const shown = captionsOfPart(cues, { offsetMs: 10_000, durationMs: 12_000 });
  expect(shown).toEqual([cue('across', 0, 1000), cue('late', 9000, 12_000)]);
});
