import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import type { RealtimeRecordingSnapshot } from '#schema/vorlane/recording/v1/state_pb.ts';
import { isNotFoundError, isRetryableError } from '#transport/failures/errors.ts';
import { RecordingControlWaitTimeout, type RecordingWaitStage } from '../errors.ts';
import { recordingAnswerWaitMs, snapshotPollMs } from '../limits.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { refreshSnapshot } from '../snapshots.ts';
import { RecordingProgress } from './progress.ts';

/** A condition for a snapshot. If it throws, the wait ends with that error. */
export type SnapshotTest = (snapshot: RealtimeRecordingSnapshot) => boolean;

/** Returns the result of the work, or undefined if the work isn't finished at the given time. */
const resultBefore = <Result>(time: number, work: Promise<Result>): Promise<Result | undefined> =>
  withSoftTimeout(work, time - Date.now());

/** Watches the snapshots that this page receives, from any source. `passing` resolves to the first that passes. */
function watchSnapshots(managed: ManagedRecording, passes: SnapshotTest) {
  const watching = new AbortController();
  const passing = new Promise<RealtimeRecordingSnapshot>((resolve, reject) => {
    const look = (snapshot: RealtimeRecordingSnapshot) => {
      try {
        if (passes(snapshot)) resolve(snapshot);
      } catch (failure) {
        reject(failure);
      }
    };
    managed.snapshotListeners.add(look);
    watching.signal.addEventListener('abort', () => managed.snapshotListeners.delete(look));
    managed.signal.addEventListener('abort', () => reject(managed.signal.reason), {
      signal: watching.signal,
    });
  });
  passing.catch(() => {});
  return { passing, stop: () => watching.abort() };
}

/**
 * Reads the state of the recording. Returns undefined while the service doesn't know the recording, because the first
 * START hasn't arrived.
 */
async function readSnapshot(
  managed: ManagedRecording,
): Promise<RealtimeRecordingSnapshot | undefined> {
  // Note this before the request, because START may arrive before the response.
  const isNew = managed.generation === 0n;
  try {
    return await refreshSnapshot(managed);
  } catch (failure) {
    if (isNew && isNotFoundError(failure)) return undefined;
    throw failure;
  }
}

/**
 * Waits until a snapshot passes the test: one that the service sends by itself, or one that the client reads. With a
 * `stage`, each progress of the recording starts the timeout again.
 */
export async function waitForSnapshot(
  managed: ManagedRecording,
  test: SnapshotTest,
  timeoutMs = recordingAnswerWaitMs,
  stage?: RecordingWaitStage,
): Promise<RealtimeRecordingSnapshot> {
  managed.assertActive();
  const passes: SnapshotTest = (snapshot) =>
    snapshot.generation === managed.generation && test(snapshot);
  // The response to the last control may already contain the awaited state. On a slow network, another request would
  // delay the recording by seconds.
  if (managed.snapshot && passes(managed.snapshot)) return managed.snapshot;

  const progress = stage && new RecordingProgress(stage);
  const { passing, stop } = watchSnapshots(managed, passes);
  let deadline = Date.now() + timeoutMs;
  let lastRead: RealtimeRecordingSnapshot | undefined;
  let lostResponse: unknown;
  /** Reads the state. If the response is lost, the loop reads again until the timeout. */
  const read = () =>
    readSnapshot(managed).catch((failure: unknown) => {
      managed.assertActive();
      if (!isRetryableError(failure)) throw failure;
      lostResponse = failure;
    });
  try {
    while (Date.now() < deadline) {
      const snapshot = await resultBefore(deadline, Promise.race([passing, read()]));
      if (snapshot) {
        if (passes(snapshot)) return snapshot;
        lastRead = snapshot;
        lostResponse = undefined;
        if (progress?.advance(snapshot)) deadline = Date.now() + timeoutMs;
      }
      const nextReadAt = Math.min(deadline, Date.now() + snapshotPollMs);
      const sent = await resultBefore(nextReadAt, passing);
      if (sent) return sent;
    }
  } finally {
    stop();
  }
  throw lostResponse ?? new RecordingControlWaitTimeout(stage, lastRead);
}
