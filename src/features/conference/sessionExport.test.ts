/*
 * Checks the exports against one stored session and one live state. The stored fixture covers
 * named and unnamed speakers and a missing duration, and the live one shows that the live data
 * replaces the stored transcript and summary.
 */
import { expect, test } from 'vitest';
import type { ConferenceLiveState } from '#features/live/events/liveState.ts';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import {
  conferenceSessionJson,
  conferenceSessionMarkdown,
  conferenceSessionSrt,
  conferenceSessionText,
  formatSrtTimestamp,
} from './sessionExport.ts';

/**
 * S1 is bound to a speaker of the programme and gets her name, while S2 has no binding and keeps
 * its id. Segment b has no duration, so its subtitle is expected to last three seconds.
 */
const detail = {
  session: { title: 'Tides', speakers: [{ speaker_id: 'inge', name: 'Inge Maas' }] },
  speaker_bindings: [{ transcript_speaker_id: 'S1', speaker_id: 'inge', origin: 'voiceprint' }],
  transcript: {
    segments: [
      { segment_id: 'a', start_ms: 0, duration_ms: 1500, text: 'High water.', speaker_id: 'S1' },
      { segment_id: 'b', start_ms: 61_000, text: 'When?', speaker_id: 'S2' },
    ],
  },
  warnings: [],
} as unknown as ConferenceSessionDetailRecord;

/**
 * The revision is a bigint, which JSON.stringify can't write without help.
 */
const live = {
  segments: [{ id: '1', text: 'So far', speaker: 'Inge' }],
  summary: { markdown: '## Tides', blocks: [], revision: 7n },
} as unknown as ConferenceLiveState;

// The first time rounds up to 3,723,005 ms. Negative times become zero, and hours may take more
// than two digits.
test.each([
  [3_723_004.6, '01:02:03,005'],
  [-5, '00:00:00,000'],
  [360_000_000, '100:00:00,000'],
])('writes %d ms as %s in subtitle files', (time, text) => {
  expect(formatSrtTimestamp(time)).toBe(text);
});

test('exports the transcript of a session that is over', () => {
  expect(conferenceSessionSrt(detail)).toBe(
    '1\n00:00:00,000 --> 00:00:01,500\nHigh water.\n\n2\n00:01:01,000 --> 00:01:04,000\nWhen?\n',
  );
  expect(conferenceSessionText(detail)).toBe(
    'Tides\n\n0:00 Inge Maas\nHigh water.\n\n1:01 S2\nWhen?\n',
  );
  // Without a live state, the key must be missing altogether.
  expect(JSON.parse(conferenceSessionJson(detail))).not.toHaveProperty('live_snapshot');
  expect(conferenceSessionText({ ...detail, transcript: null })).toBe('Tides\n');
});

test('exports the live transcript and summary of a session that is live', () => {
  expect(conferenceSessionText(detail, live)).toBe('Tides\n\n0:00 Inge\nSo far\n');
  expect(conferenceSessionMarkdown(detail, live)).toBe('# Tides\n\n## Tides\n');
  expect(JSON.parse(conferenceSessionJson(detail, live)).live_snapshot.segments).toMatchObject([
    { segment_id: 'live-0', start_ms: 0, text: 'So far' },
  ]);
});
