import { expect, test } from 'vitest';
import { create } from '#schema/runtime.ts';
import { RealtimeRecordingContextSchema } from '#schema/vorlane/recording/v1/context_pb.ts';
import {
  RecordingControlAction as Action,
  RecordingControlPhase as Phase,
  RecordingControlSchema,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { carryOut, firstSnapshot } from './recordingState.ts';

const control = (action: Action, phase: Phase, expectedStateRevision = 0n) =>
  create(RecordingControlSchema, {
    operationId: Action[action],
    action,
    phase,
    expectedStateRevision,
    generation: 1n,
    boundary: { segmentId: 'first' },
  });

test('a cancelled recording stays so when a pause from before is sealed', () => {
  const context = create(RealtimeRecordingContextSchema, { audioSegment: { segmentId: 'first' } });
  const pausing = carryOut(firstSnapshot(context), control(Action.PAUSE, Phase.REQUEST, 1n));
  const cancelled = carryOut(pausing.snapshot, control(Action.CANCEL, Phase.REQUEST, 2n));
  const { snapshot } = carryOut(cancelled.snapshot, control(Action.PAUSE, Phase.CAPTURE_SEALED));
  expect(snapshot.state).toBe(RecordingState.CANCELLED);
});
