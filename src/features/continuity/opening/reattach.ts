import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import {
  type RealtimeRecordingSnapshot,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import { hasEnded, isPausedByUser } from '../lostRecording.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { requestControl } from '../steps/controls.ts';
import type { LiveClock } from '../steps/nextSegment.ts';
import { resume } from '../steps/resume.ts';
import { seal } from '../steps/seal.ts';
import { waitForSnapshot } from '../steps/waiting.ts';
import { ConferenceRecordingContinuityError } from './failures.ts';

type ReattachStage = 'attaching' | 'pausing' | 'sealing' | 'resuming';

export interface ReattachOptions {
  /** Returns the error for a recording that has ended or is being stopped. */
  failure?: (code: 'recording_finished' | 'recording_stopping') => Error;
  onStage?: (stage: ReattachStage) => void;
  capturedMediaEnd?: LiveClock;
  /** Throws if the recording should no longer be continued. */
  assertActive?: () => void;
}

const { ACTIVE, PAUSING, PAUSED, STOPPING } = RecordingState;

/**
 * Continues a recording that has lost its page or its connection. Pauses it first, so that the service closes the
 * segment of the lost page, and then resumes it in a new segment. If the user had paused the recording, it stays paused.
 */
export async function reattachManagedRecording(
  managed: ManagedRecording,
  {
    failure = (code) => new ConferenceRecordingContinuityError(code),
    onStage,
    capturedMediaEnd,
    assertActive,
  }: ReattachOptions = {},
): Promise<'active' | 'awaiting_user_confirmation'> {
  const waitUntil = (isReached: (state: RecordingState) => boolean) =>
    waitForSnapshot(managed, (snapshot: RealtimeRecordingSnapshot) => {
      const { state } = snapshot;
      if (hasEnded(snapshot)) throw failure('recording_finished');
      if (managed.stopping || state === STOPPING) throw failure('recording_stopping');
      assertActive?.();
      return isReached(state);
    });

  onStage?.('attaching');
  const { state } = await waitUntil(
    (each) => managed.transportReady && [ACTIVE, PAUSING, PAUSED].includes(each),
  );
  // Read this before the pause below, which is not the user's.
  const waitsForUser = isPausedByUser(managed.kept);

  if (state !== PAUSED) {
    onStage?.('pausing');
    const pause = await requestControl(managed, RecordingControlAction.PAUSE);
    await managed.sound.flush();
    onStage?.('sealing');
    await seal(managed, pause);
    await waitUntil((each) => each === PAUSED);
  }
  if (waitsForUser) return 'awaiting_user_confirmation';

  assertActive?.();
  onStage?.('resuming');
  await resume(managed, capturedMediaEnd);
  return 'active';
}
