/*
 * Checks how saved files are named and which text formats are offered, using a session with hardly
 * any content.
 */
import { expect, test } from 'vitest';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { replayFileName, sessionFileName, sessionFiles } from './sessionFiles.ts';

/**
 * The colon in the title must vanish from file names, and the blank segment must not count as a
 * transcript.
 */
const detail = {
  session: { title: 'Looms: a history' },
  broadcast: { sequence: 2 },
  summary_document: null,
  transcript: { segments: [{ segment_id: 's1', start_ms: 0, text: ' ' }] },
} as ConferenceSessionDetailRecord;

test.each([
  ['audio', 'audio/mpeg', 'mp3'],
  ['audio', 'audio/x-aac', 'aac'],
  ['audio', '', 'm4a'],
  ['video', 'video/quicktime', 'mov'],
  ['video', 'video/x-matroska', 'webm'],
] as const)('saves %s of the type "%s" with the extension %s', (kind, type, extension) => {
  // The empty type and Matroska match no specific entry, so they get the last extension of their
  // list.
  expect(replayFileName(detail, kind, 3, type)).toBe(
    `Looms a history-broadcast-2-part-3.${extension}`,
  );
});

test('finds a file name for a session without a title or a broadcast', () => {
  // A title of question marks leaves no usable name, which brings in the substitute "text-record".
  const unnamed = { ...detail, session: { ...detail.session, title: '???' }, broadcast: null };
  expect(sessionFileName(unnamed, 'subtitles')).toBe('text-record-broadcast-0-subtitles.srt');
});

test('offers only files that have content', () => {
  const offered = Object.entries(sessionFiles).filter(([, { exists }]) =>
    exists(detail, undefined),
  );
  expect(offered.map(([kind]) => kind)).toEqual(['data']);
});
