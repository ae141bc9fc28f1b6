/*
 * Checks three rules of the conference pages with literal inputs and results: how broadcasts are
 * numbered, which texts count as a positive integer, and which label a speaker gets. Each test
 * calls its function directly and shares no state with the others.
 */
import { expect, test } from 'vitest';
import { conferenceBroadcastOrder } from '#models/conferences/broadcastOrder.ts';
import { parsePositiveIntegerParam } from './positiveInteger.ts';
import { conferenceSpeakerLabel } from './speakerLabel.ts';

test('numbers the broadcasts of a session, newest first and without duplicates', () => {
  const broadcast = (broadcast_id: number, sequence: number, live = false) => ({
    broadcast_id,
    sequence,
    live,
  });
  // Broadcast 11 is listed twice, and the later entry, with `live: true`, must survive. 11 and 12
  // share sequence 2, so the higher id counts as newer and gets number 3.
  const known = [broadcast(10, 1), broadcast(11, 2), broadcast(12, 2), broadcast(11, 2, true)];
  expect(conferenceBroadcastOrder(known)).toEqual([
    { broadcast: broadcast(12, 2), number: 3 },
    { broadcast: broadcast(11, 2, true), number: 2 },
    { broadcast: broadcast(10, 1), number: 1 },
  ]);
});

// The long number is 2^53 + 1, which a JavaScript number would silently round to another id.
test.each([
  ['20', 20],
  ['0', undefined],
  ['01', undefined],
  ['+3', undefined],
  ['9007199254740993', undefined],
  [null, undefined],
])('reads the number %s in an address as %s', (text, number) => {
  expect(parsePositiveIntegerParam(text)).toBe(number);
});

test('labels speakers with their names from the programme, and marks names that are only likely', () => {
  const detail = {
    session: { speakers: [{ speaker_id: 'inge', name: 'Inge Maas' }] },
    speaker_bindings: [
      { transcript_speaker_id: 'S1', speaker_id: 'inge', origin: 'manual' as const },
      { transcript_speaker_id: 'S2', speaker_id: 'inge', origin: 'voiceprint' as const },
      { transcript_speaker_id: 'S3', speaker_id: 'gone', origin: 'manual' as const },
    ],
  };
  // S3 is bound to a speaker who isn't in the session and S4 has no binding, so both fall back to
  // the transcript's own id.
  const labels = ['S1', 'S2', 'S3', 'S4'].map((speaker_id) =>
    conferenceSpeakerLabel({ speaker_id }, detail, 'probably'),
  );
  expect(labels).toEqual([
    { text: 'Inge Maas' },
    { text: 'Inge Maas', tentative: true, hint: 'probably' },
    { text: 'S3' },
    { text: 'S4' },
  ]);
});
