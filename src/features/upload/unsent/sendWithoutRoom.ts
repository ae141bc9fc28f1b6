import { isDiskFull } from '#base/isDiskFull.ts';
import { MAX_DIRECT_UPLOAD_BYTES } from '#models/assets/uploadErrors.ts';
import { copiesAtHand } from '../copies/copies.ts';
import type { RecordingUploadRecoveryRecord } from '../copies/records.ts';
import { registerRecordingUploadRecovery } from '../copies/register.ts';
import { sendLongestCopy } from '../copies/send.ts';
import { fileOf } from '../pieces/device/assemble.ts';
import type { SegmentedRecordingManifest } from '../pieces/device/records.ts';
import type { UnsentRecording } from './nextStep.ts';
import { readLeftSound } from './sealLeft.ts';

/**
 * One file of all that lies on the disk. It stays there, so that the file takes no room. Nothing where the file would end
 * before the recording.
 */
async function copyOf(
  pieces: SegmentedRecordingManifest,
): Promise<RecordingUploadRecoveryRecord | undefined> {
  const { localId, ownerId, target } = pieces;
  const { written, rest, durationMs, isFileWhole } = await readLeftSound(pieces);
  if (!isFileWhole) return undefined;
  const { recoveryId } = await registerRecordingUploadRecovery({
    ownerId,
    momentId: target?.momentId,
    fallbackMoment: target?.fallback,
    realtimeFinalized: target?.realtimeFinalized,
    file: fileOf(
      [...written, ...rest].map(({ blob }) => blob!),
      pieces,
    ),
    durationSec: Math.ceil(durationMs / 1000),
    segmentedLocalId: localId,
  });
  return copiesAtHand.get(recoveryId);
}

/**
 * A full disk cannot note how far the pieces of a recording are. As one file it needs no notes, and leaves room for the
 * next one.
 */
export async function sendWithoutRoom(
  { pieces, copy }: UnsentRecording,
  failure: unknown,
): Promise<unknown> {
  const record = isDiskFull(failure) ? (copy ?? (await copyOf(pieces!))) : undefined;
  if (!record || record.file.size > MAX_DIRECT_UPLOAD_BYTES) throw failure;
  return sendLongestCopy(record.recoveryId);
}
