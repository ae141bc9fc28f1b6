/*
 * Checks the state rules on snapshots built in memory: a late seal cannot undo a cancel, and
 * expired presence marks a recording as abandoned unless it is paused.
 */
import { timestampFromMs } from '@bufbuild/protobuf/wkt';
import { expect, test } from 'vitest';
import { create } from '#schema/runtime.ts';
import { RealtimeRecordingContextSchema } from '#schema/vorlane/recording/v1/context_pb.ts';
import {
  RecordingControlAction as Action,
  RecordingControlPhase as Phase,
  RecordingControlSchema,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import {
  RecordingCapturePresenceSchema,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import { applyControl, firstSnapshot, isAbandoned } from './recordingState.ts';

/**
 * The operation id is the name of the action, so a request and its seal share one id, which
 * `applyControl` needs to match them. Seals can leave the revision at 0, since only requests are
 * checked against it.
 */
const control = (action: Action, phase: Phase, expectedStateRevision = 0n) =>
  create(RecordingControlSchema, {
    operationId: Action[action],
    action,
    phase,
    expectedStateRevision,
    generation: 1n,
    boundary: { segmentId: 'first' },
  });

test('keeps a recording cancelled when an earlier pause is completed', () => {
  const context = create(RealtimeRecordingContextSchema, { audioSegment: { segmentId: 'first' } });
  // The first snapshot has revision 1 and the pause raises it to 2, which the cancel must then
  // expect.
  const pausing = applyControl(firstSnapshot(context), control(Action.PAUSE, Phase.REQUEST, 1n));
  const cancelled = applyControl(pausing.snapshot, control(Action.CANCEL, Phase.REQUEST, 2n));
  // The cancel cleared the pending control, so this seal is superseded and the snapshot comes back
  // unchanged.
  const { snapshot } = applyControl(
    cancelled.snapshot,
    control(Action.PAUSE, Phase.CAPTURE_SEALED),
  );
  expect(snapshot.state).toBe(RecordingState.CANCELLED);
});

test('counts a running recording as abandoned when its device sends nothing more, but not a paused one', () => {
  const context = create(RealtimeRecordingContextSchema, { audioSegment: { segmentId: 'first' } });
  const capturePresence = create(RecordingCapturePresenceSchema, { expiresAt: timestampFromMs(5) });
  const running = { ...firstSnapshot(context), capturePresence };
  // Presence expires at 5 ms: at 4 it still holds, at 6 it has passed.
  expect([4, 6].map((now) => isAbandoned(running, now))).toEqual([false, true]);
  expect(isAbandoned({ ...running, state: RecordingState.PAUSED }, 6)).toBe(false);
  // The page was closed before it could confirm the pause.
  expect(isAbandoned({ ...running, state: RecordingState.PAUSING }, 6)).toBe(true);
});
