/*
 * Checks how moments appear in short form: Markdown reduced to one line, placeholder titles, the
 * choice of preview text, and the files listed as attachments. Fixtures are partial objects cast
 * to the full types, so the compiler won't report a field that the tested code reads but they
 * lack.
 */
import { expect, test } from 'vitest';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isPlaceholderTitle } from '#models/moments/momentTitle.ts';
import type { Moment, MomentSource } from '#models/moments/moment.ts';
import { attachmentSources } from './attachmentSources.ts';
import { markdownPreviewText } from './markdownPreviewText.ts';
import { momentPreviewText } from './momentPreviewText.ts';

// The rows mix marks that must vanish with signs that must stay, such as the spaced asterisks in
// `2 * 3 * 4`, the underscores in `read_me_first` and the date `24. December`, which looks like a
// numbered list.
test.each([
  ['## Plan\n- Ship **the** [beta](https://example.com) build', 'Plan Ship the beta build'],
  ['Before ```\ncode\n``` after', 'Before after'],
  ['![Our map](map.png) of ***all*** ~~old~~ _places_', 'Our map of all old places'],
  ['24. December: ring anna\\@example.com\\~', '24. December: ring anna@example.com~'],
  ['2025\\. 1. 6. `\\_a` \\*so\\*', '2025. 1. 6. \\_a *so*'],
  ['*Sum:* 2 * 3 * 4 = 24', 'Sum: 2 * 3 * 4 = 24'],
  ['*All **old** places* of my__init__', 'All old places of my__init__'],
  ['1. One\n2) Two\n> Three\n* * *\nFour', 'One Two Three Four'],
  ['read_me_first and `__init__` in __full__', 'read_me_first and __init__ in full'],
])('turns %o into a preview on one line of plain text', (markdown, preview) => {
  expect(markdownPreviewText(markdown)).toBe(preview);
});

test('cuts a long preview without splitting a character', () => {
  // The emoji takes two UTF-16 units, the 400th and 401st. A cut after 400 units would leave half
  // of it, so the preview ends after 399.
  expect(markdownPreviewText(`${'a'.repeat(399)}😀 and on`)).toBe('a'.repeat(399));
  expect(markdownPreviewText('a'.repeat(5000))).toHaveLength(400);
});

// A placeholder has a word before the dot and a two-digit hour, and spaces around it don't matter.
// An empty title counts too.
test.each([
  ['Recording · 09:05', true],
  ['  录音 · 23:59 ', true],
  ['', true],
  ['Recording · 9:05', false],
  [' · 09:05', false],
  ['Recording · 09:05 with Ann', false],
])('isPlaceholderTitle(%o) returns %o', (title, expected) => {
  expect(isPlaceholderTitle(title)).toBe(expected);
});

const moment = {
  type: 'file',
  status: 'done',
  summary: 'What was said',
  transcript_preview: 'Well, hello',
} as Moment;

test('previews the summary, else the transcript, but always reports a recording without speech', () => {
  expect(momentPreviewText(moment)).toBe('What was said');
  expect(momentPreviewText({ ...moment, summary: ' ' })).toBe('Well, hello');
  // The backslash and asterisks belong to the plain text. One function escapes them and the other
  // resolves the escapes, so the transcript must come out unchanged.
  const said = { ...moment, summary: '', transcript_preview: 'In \\_alt, 2*3*4' };
  expect(markdownPreviewText(momentPreviewText(said))).toBe(said.transcript_preview);
  const processing_error = { code: 'ASR_RESPONSE_HAVE_NO_WORDS' } as Moment['processing_error'];
  expect(momentPreviewText({ ...moment, status: 'failed', processing_error })).not.toBe(
    'What was said',
  );
});

test('lists no attachment for a text file that the moment shows as its text', () => {
  const text: MomentSource = {
    type: 'file',
    mime_type: 'text/markdown; charset=utf-8',
    asset_id: 1,
  };
  const picture: MomentSource = { type: 'image', mime_type: 'image/png', asset_id: 2 };
  const link: MomentSource = { type: 'link', uri: 'https://example.com' };
  const detail = { moment, sources: [text], editable_transcript: { segments: [{}] } };
  const attachmentsOf = (change: object) =>
    attachmentSources({ ...detail, ...change } as MomentDetail);
  expect(attachmentsOf({})).toEqual([]);
  expect(attachmentsOf({ editable_transcript: null })).toEqual([text]);
  // With three sources, the text file is no longer the whole moment, so it is listed as well. The
  // link is left out because it has no `asset_id`.
  expect(attachmentsOf({ sources: [text, picture, link] })).toEqual([text, picture]);
  // Asset 2 is the picture, so the recording is itself one of the sources and that source isn't
  // listed.
  const recording = { asset: { id: 2 } };
  expect(attachmentsOf({ sources: [text, picture], recording })).toEqual([text]);
});

test('lists only the sound that the recording of the moment does not contain', () => {
  const sound = (asset_id: number, mime_type: string) => ({ type: 'audio', asset_id, mime_type });
  const other = sound(3, 'audio/mp4');
  const sources = [sound(1, 'audio/mpeg'), sound(2, 'audio/mpeg'), other];
  const attachmentsOf = (mime_type: string) =>
    attachmentSources({
      moment,
      sources,
      recording: { asset: { id: 9, mime_type } },
    } as MomentDetail);
  // Without its codec, the type is `audio/mpeg`, which matches files 1 and 2. They count as
  // joined, so 3 remains.
  expect(attachmentsOf('audio/mpeg; codecs=mp3')).toEqual([other]);
  // The live sound holds all of them.
  expect(attachmentsOf('audio/wav')).toEqual([]);
});
