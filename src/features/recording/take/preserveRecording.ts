import { registerRecordingUploadRecovery } from '#features/upload/recovery/register.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { beginLocalCommit, linkLocalCommitToRecovery } from '#features/recorder/localCommits.ts';
import { finalizeDesktopLocalRecording } from '../lifecycle/localFinalizations.ts';
import type { LocalCopies } from './localCopies.ts';
import type { PreparedTake } from './take.ts';
import { NativeMediaRecorder } from '#features/microphone/native/mediaRecorder.ts';

/** The phone keeps its own copy until this device has another one. */
export async function discardNativeCopy({ recorder }: PreparedTake): Promise<void> {
  if (recorder instanceof NativeMediaRecorder)
    await recorder.discard().catch(reportUnexpectedError);
}

/** The whole recording as a file, from the disk or else from memory. */
async function wholeFile(copies: LocalCopies): Promise<File> {
  const { segmented, backup } = copies;
  if (!segmented) return copies.fileFromMemory();
  try {
    return await segmented.stop().localRecording();
  } catch (failure) {
    if (!backup.isWhole) throw failure;
    return copies.fileFromMemory();
  }
}

async function registerForOwner(
  take: PreparedTake,
  copies: LocalCopies,
  durationSec: number,
): Promise<void> {
  const { recoveryId, durable } = await registerRecordingUploadRecovery({
    ownerId: take.ownerId!,
    file: await wholeFile(copies),
    durationSec,
    fallbackMoment: take.identity,
    segmentedLocalId: copies.segmented?.localId,
  });
  if (durable) await discardNativeCopy(take);
  else linkLocalCommitToRecovery(recoveryId, beginLocalCommit());
  await copies.segmented?.stop().linkLocalBackup(recoveryId, durable).catch(reportUnexpectedError);
}

/** Keeps a recording whose user has gone, so that it is there when they come back. */
export async function preserveRecording(
  take: PreparedTake,
  copies: LocalCopies,
  durationSec: number,
): Promise<void> {
  const { segmented, desktopId, backup, capturedBytes } = copies;
  if (capturedBytes === 0) return copies.discard();
  if (segmented) {
    try {
      await segmented.stopForRecovery().captureComplete();
      return;
    } catch {
      // Some of it could not be written in its place.
    }
  }
  if (desktopId) {
    const { title, occurredAt, idempotencyKey } = take.identity;
    const metadata = { title, occurredAt, idempotencyKey, durationSec };
    await finalizeDesktopLocalRecording(
      getLocalRecordingStore()!,
      desktopId,
      copies.writeOnDesktop,
      metadata,
      { capturedBytes, onError: reportUnexpectedError },
    );
  } else if (segmented || !backup.isEmpty) await registerForOwner(take, copies, durationSec);
}
