import { endLostRecording, endOnPhone } from '#features/microphone/native/endLostRecording.ts';
import type { KeptRecording } from './device/keptRecording.ts';
import { readRecording } from './device/readRecordings.ts';
import { acquireRecordingControl } from './hold/controlLock.ts';
import { ManagedRecording } from './managedRecording.ts';

type RecordingId = Pick<KeptRecording, 'id'>;

/**
 * Takes the lock of a stored recording, so that only this page changes it. Returns undefined if another page has the
 * recording, or has deleted it.
 */
export async function takeRecording(
  userId: number,
  { id }: RecordingId,
): Promise<ManagedRecording | undefined> {
  const managed = await lockRecording(userId, id);
  if (managed) await restorePosition(managed);
  return managed;
}

/**
 * Takes a stored recording, runs the work, and releases the recording, at the latest when `signal` is aborted. Returns
 * undefined if another page has the recording, or has deleted it.
 */
export async function withRecording<Result>(
  userId: number,
  { id }: RecordingId,
  work: (managed: ManagedRecording) => Promise<Result>,
  signal?: AbortSignal,
): Promise<Result | undefined> {
  const managed = await lockRecording(userId, id);
  if (!managed) return undefined;
  const release = () => managed.dispose();
  signal?.addEventListener('abort', release);
  try {
    signal?.throwIfAborted();
    await restorePosition(managed);
    signal?.throwIfAborted();
    return await work(managed);
  } finally {
    // The signal may live as long as the page, and would keep the recording in memory.
    signal?.removeEventListener('abort', release);
    release();
  }
}

async function lockRecording(userId: number, id: string): Promise<ManagedRecording | undefined> {
  await endLostRecording();
  const control = await acquireRecordingControl(id);
  // Read the recording only now, because another page may have changed it before it released the lock.
  const recording = control && readRecording(userId, id);
  if (recording) return new ManagedRecording(userId, recording, control);
  control?.release();
  return undefined;
}

async function restorePosition(managed: ManagedRecording): Promise<void> {
  try {
    noteEndOnPhone(managed);
    await managed.sound.restorePosition();
  } catch {
    // If the frames can't be read, use the position in the stored record. The next connection reads the frames again.
  }
}

/** Notes how much a phone has recorded after its page was lost, so that new sound is placed behind that. */
function noteEndOnPhone(managed: ManagedRecording): void {
  const { start, startedAt, recordedMs = 0, recordedAt = startedAt } = managed.kept;
  const end = endOnPhone(start?.managedMomentIdempotencyKey ?? '');
  if (!end || end.recordedMs <= recordedMs) return;
  // The phone's lengths leave out pauses, so count from the last time that the page has noted. After an earlier loss,
  // that may be long before this session of the phone.
  const endedAt =
    end.stoppedAt ?? Math.max(recordedAt + end.recordedMs - recordedMs, end.earliestEnd);
  managed.keep({ recordedMs: end.recordedMs, recordedAt: endedAt });
}
