import { expect, test } from 'vitest';
import { create } from '#schema/runtime.ts';
import { SharedRecordingLiveEventSchema } from '#schema/vorlane/sharing/v1/live_pb.ts';
import { eventOrder } from './eventOrder.ts';

type Told = [streamId: string, sequence: number, kind: 'snapshot' | 'finalReady' | 'accessEnded'];

function taken(...events: Told[]) {
  const isNext = eventOrder();
  return events.map(([streamId, sequence, kind]) => {
    const event = kind === 'snapshot' ? { case: kind, value: {} } : { case: kind, value: true };
    const about = { streamId, sequence: BigInt(sequence), event };
    return isNext(create(SharedRecordingLiveEventSchema, about));
  });
}

test.each<[what: string, events: Told[], taken: boolean[]]>([
  [
    'what came before',
    [
      ['a', 1, 'snapshot'],
      ['a', 1, 'snapshot'],
      ['a', 1, 'finalReady'],
    ],
    [true, false, false],
  ],
  [
    'nothing of a new row',
    [
      ['a', 7, 'snapshot'],
      ['b', 1, 'snapshot'],
      ['b', 2, 'finalReady'],
    ],
    [true, true, true],
  ],
  [
    'an end only without a place',
    [
      ['', 0, 'accessEnded'],
      ['', 1, 'accessEnded'],
    ],
    [false, true],
  ],
])('drops %s', (_what, events, expected) => {
  expect(taken(...events)).toEqual(expected);
});

test.each<[what: string, events: Told[]]>([
  ['before the first snapshot', [['a', 1, 'finalReady']]],
  [
    'of an earlier row',
    [
      ['a', 1, 'snapshot'],
      ['b', 1, 'snapshot'],
      ['a', 2, 'finalReady'],
    ],
  ],
])('cannot make sense of an event %s', (_what, events) => {
  expect(() => taken(...events)).toThrow('requires a snapshot');
});
