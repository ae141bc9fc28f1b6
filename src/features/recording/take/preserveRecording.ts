import { NativeMediaRecorder } from '#features/microphone/native/mediaRecorder.ts';
import {
  beginLocalCommit,
  linkLocalCommitToRecovery,
} from '#features/recorderState/localCommits.ts';
import { keepFile } from '#features/upload/copies/keepFile.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { finalizeDesktopLocalRecording } from '../lifecycle/localFinalizations.ts';
import type { PreparedTake } from './take.ts';

/** Deletes the phone's own copy and the incomplete file in the user's folder. Called when another copy is stored. */
export function discardNativeCopy({ encoder, copies }: PreparedTake): void {
  if (encoder instanceof NativeMediaRecorder) encoder.discard().catch(reportUnexpectedError);
  copies.discardBrokenFile();
}

async function storeWholeFile(take: PreparedTake, durationSec: number): Promise<void> {
  const { copies, request, identity } = take;
  const soundFields = { file: await copies.wholeFile(), durationSec, fallbackMoment: identity };
  const pieces = copies.pieces?.stop();
  const { localId, durable } = await (pieces
    ? pieces.keepFile(soundFields)
    : keepFile({ ...soundFields, ownerId: request.ownerId! }));
  if (durable) discardNativeCopy(take);
  else linkLocalCommitToRecovery(localId, beginLocalCommit());
}

/** Stores the recording of a user who has signed out, so that they find it when they come back. */
export async function preserveRecording(take: PreparedTake, durationSec: number): Promise<void> {
  const { copies } = take;
  if (copies.capturedBytes === 0) return copies.discard();
  await copies.leaveBrokenFile();
  const { pieces, folderFile, memory, capturedBytes } = copies;
  if (pieces) {
    try {
      await pieces.stopForRecovery().captureComplete();
      return;
    } catch {
      // Some pieces could not be written, so store the whole file below.
    }
  }
  if (folderFile) {
    const { title, occurredAt, idempotencyKey } = take.identity;
    const metadata = { title, occurredAt, idempotencyKey, durationSec };
    await finalizeDesktopLocalRecording(folderFile, metadata, {
      capturedBytes,
      onError: reportUnexpectedError,
    });
  } else if (pieces || !memory.isEmpty) await storeWholeFile(take, durationSec);
}
