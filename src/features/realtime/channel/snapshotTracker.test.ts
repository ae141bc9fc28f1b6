/*
 * Checks when the tracker reports progress: for more durable audio in the same segment and
 * generation, and for a paused recording once its connection is known to be ready. Each test feeds
 * messages to a new tracker and looks at the returned values.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { create } from '#schema/runtime.ts';
import {
  RecordingConnectionSchema,
  RecordingConnectionState,
} from '#schema/vorlane/recording/v1/connection_pb.ts';
import {
  RealtimeRecordingSnapshotSchema,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import { ContinuitySnapshotTracker } from './snapshotTracker.ts';

type Snapshot = MessageInitShape<typeof RealtimeRecordingSnapshotSchema>;

/**
 * Generation 2 and revision 5 are the defaults, so a case with revision 4 is older and one with
 * generation 3 is a different generation.
 */
const snapshot = (more: Snapshot & { $typeName?: undefined } = {}) =>
  create(RealtimeRecordingSnapshotSchema, {
    recording: { recordingId: 'a' },
    generation: 2n,
    stateRevision: 5n,
    ...more,
  });
/**
 * The end position follows from the sequence, so both grow together: sequence 4 ends at 800 ms.
 */
const heard = (segmentId: string, sequence: bigint) => ({
  watermarks: { durableAudio: { segmentId, sequence, mediaEndMs: sequence * 200n } },
});

test.each([
  ['counts more audio as progress', heard('s', 4n), true],
  ['does not count the same audio', heard('s', 3n), false],
  ['does not count another segment', heard('t', 9n), false],
  ['does not count an older state', { ...heard('s', 9n), stateRevision: 4n }, false],
  ['does not count another generation', { ...heard('s', 9n), generation: 3n }, false],
])('%s', (_, next, hasProgress) => {
  const tracker = new ContinuitySnapshotTracker();
  tracker.reset(snapshot(heard('s', 3n)));
  expect(tracker.observeSnapshot(snapshot(next))).toBe(hasProgress);
});

test('reports a paused recording as ready when its connection is ready', () => {
  const tracker = new ContinuitySnapshotTracker();
  const paused = snapshot({ state: RecordingState.PAUSED, captureBoundary: { segmentId: 's' } });
  const connection = create(RecordingConnectionSchema, {
    recording: { recordingId: 'a' },
    generation: 2n,
    state: RecordingConnectionState.CONNECTED,
  });
  // Without a snapshot to match it against, the connection is ignored and not remembered, which is
  // why the paused snapshot that follows isn't ready either.
  expect(tracker.observeConnection(connection)).toBe(false);
  expect(tracker.observeSnapshot(paused)).toBe(false);
  expect(tracker.observeConnection(connection)).toBe(true);
  // The same snapshot counts again, because a paused recording needs no new audio.
  expect(tracker.observeSnapshot(paused)).toBe(true);
});
