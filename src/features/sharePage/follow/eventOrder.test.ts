/*
 * Feeds lists of events through a fresh `eventOrder` and compares which ones it accepts. The first
 * table covers events that are accepted or dropped, the second covers events that make it throw.
 */
import { expect, test } from 'vitest';
import { create } from '#schema/runtime.ts';
import { SharedRecordingLiveEventSchema } from '#schema/vorlane/sharing/v1/live_pb.ts';
import { eventOrder } from './eventOrder.ts';

type ReceivedEvent = [
  streamId: string,
  sequence: number,
  kind: 'snapshot' | 'finalReady' | 'accessEnded',
];

/**
 * All events of one call share one `isNext`, because the result for an event depends on the ones
 * before it.
 */
function accepted(...events: ReceivedEvent[]) {
  const isNext = eventOrder();
  return events.map(([streamId, sequence, kind]) => {
    const event = kind === 'snapshot' ? { case: kind, value: {} } : { case: kind, value: true };
    const about = { streamId, sequence: BigInt(sequence), event };
    return isNext(create(SharedRecordingLiveEventSchema, about));
  });
}

// In the second case, the snapshot of `b` resets the newest number from 7 to 0, so 1 and 2 pass.
// In the third, `accessEnded` needs no snapshot, but 0 isn't above the initial 0 and is dropped.
test.each<[what: string, events: ReceivedEvent[], accepted: boolean[]]>([
  [
    'drops events that were already received',
    [
      ['a', 1, 'snapshot'],
      ['a', 1, 'snapshot'],
      ['a', 1, 'finalReady'],
    ],
    [true, false, false],
  ],
  [
    'accepts lower numbers in a new stream',
    [
      ['a', 7, 'snapshot'],
      ['b', 1, 'snapshot'],
      ['b', 2, 'finalReady'],
    ],
    [true, true, true],
  ],
  [
    'drops the end of access if it has no number',
    [
      ['', 0, 'accessEnded'],
      ['', 1, 'accessEnded'],
    ],
    [false, true],
  ],
])('%s', (_what, events, expected) => {
  expect(accepted(...events)).toEqual(expected);
});

// The last event of the second case has a higher number than the newest, 2 after 1, but still
// throws because `b` has replaced `a` as the current stream.
test.each<[what: string, events: ReceivedEvent[]]>([
  ['before the first snapshot', [['a', 1, 'finalReady']]],
  [
    'of an earlier stream',
    [
      ['a', 1, 'snapshot'],
      ['b', 1, 'snapshot'],
      ['a', 2, 'finalReady'],
    ],
  ],
])('throws for an event %s', (_what, events) => {
  expect(() => accepted(...events)).toThrow('requires a snapshot');
});
