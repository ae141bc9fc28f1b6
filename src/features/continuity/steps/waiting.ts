import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { isNotFoundError, isRetryableError } from '#transport/failures/errors.ts';
import type { RecordingAudioCursor } from '#schema/vorlane/recording/v1/audio_pb.ts';
import type { RealtimeRecordingSnapshot } from '#schema/vorlane/recording/v1/state_pb.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { RecordingControlWaitTimeout, type RecordingWaitStage } from '../errors.ts';
import { recordingAnswerWaitMs, snapshotPollMs } from '../limits.ts';
import { refreshSnapshot } from '../snapshots.ts';

/** A condition for a snapshot. If it throws, the wait ends with that error. */
export type SnapshotTest = (snapshot: RealtimeRecordingSnapshot) => boolean;

/** Returns the result of the work, or undefined if the work isn't finished at the given time. */
const before = <Result>(time: number, work: Promise<Result>): Promise<Result | undefined> =>
  withSoftTimeout(work, time - Date.now());

/** Waits for the first snapshot that passes the test. */
function watchSnapshots(managed: ManagedRecording, passes: SnapshotTest) {
  const watching = new AbortController();
  const arrival = new Promise<RealtimeRecordingSnapshot>((resolve, reject) => {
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
  arrival.catch(() => {});
  return { arrival, stop: () => watching.abort() };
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

/** Returns a function that tells for each snapshot whether the recording has made progress. */
function progressOf(stage?: RecordingWaitStage): SnapshotTest {
  const furthest = new Map<string, RecordingAudioCursor>();
  let newest: RealtimeRecordingSnapshot | undefined;

  const hasGrown = (kind: string, cursor?: RecordingAudioCursor): boolean => {
    if (!cursor) return false;
    const waitKind = `${kind} ${cursor.segmentId}`;
    const furthestCursor = furthest.get(waitKind);
    const isFurther =
      !furthestCursor ||
      cursor.sequence > furthestCursor.sequence ||
      cursor.mediaEndMs > furthestCursor.mediaEndMs;
    if (isFurther) furthest.set(waitKind, cursor);
    return furthestCursor !== undefined && isFurther;
  };
  const hasMovedOn = (snapshot: RealtimeRecordingSnapshot): boolean => {
    if (newest && snapshot.stateRevision <= newest.stateRevision) return false;
    const isOther = newest !== undefined && snapshot.state !== newest.state;
    newest = snapshot;
    return isOther;
  };

  return (snapshot) => {
    if (!stage) return false;
    const { durableAudio, confirmedAudio } = snapshot.watermarks ?? {};
    const signs = [hasGrown('durable', durableAudio)];
    if (stage !== 'audio') signs.push(hasGrown('confirmed', confirmedAudio), hasMovedOn(snapshot));
    return signs.includes(true);
  };
}

/** Waits until a snapshot passes the test. With a `stage`, each progress of the recording starts the timeout again. */
export async function waitForSnapshot(
  managed: ManagedRecording,
  test: SnapshotTest,
  timeoutMs = recordingAnswerWaitMs,
  stage?: RecordingWaitStage,
): Promise<RealtimeRecordingSnapshot> {
  managed.assertActive();
  const passes: SnapshotTest = (snapshot) =>
    snapshot.generation === managed.generation && test(snapshot);
  const hasProgress = progressOf(stage);
  const { arrival, stop } = watchSnapshots(managed, passes);
  let deadline = Date.now() + timeoutMs;
  let newestSnapshot: RealtimeRecordingSnapshot | undefined;
  let lostAnswer: unknown;
  /** If the response is lost, the loop sends the request again until the timeout. */
  const read = () =>
    readSnapshot(managed).catch((failure: unknown) => {
      managed.assertActive();
      if (!isRetryableError(failure)) throw failure;
      lostAnswer = failure;
    });
  try {
    while (Date.now() < deadline) {
      const snapshot = await before(deadline, Promise.race([arrival, read()]));
      if (snapshot) {
        newestSnapshot = snapshot;
        lostAnswer = undefined;
        if (passes(snapshot)) return snapshot;
        if (hasProgress(snapshot)) deadline = Date.now() + timeoutMs;
      }
      const pushed = await before(Math.min(deadline, Date.now() + snapshotPollMs), arrival);
      if (pushed) return pushed;
    }
  } finally {
    stop();
  }
  throw lostAnswer ?? new RecordingControlWaitTimeout(stage, newestSnapshot);
}
