import { MAX_DIRECT_UPLOAD_BYTES } from '#records/assets/uploadErrors.ts';
import { recoveries } from '../copies/copies.ts';
import type { RecordingUploadRecoveryRecord } from '../copies/records.ts';
import { registerRecordingUploadRecovery } from '../copies/register.ts';
import { sendRecovery } from '../copies/send.ts';
import { fileOf } from '../pieces/device/assemble.ts';
import type { SegmentedRecordingManifest } from '../pieces/device/records.ts';
import { segmentedRecordings } from '../pieces/device/segmentedDatabase.ts';
import { isDiskFull } from '../recording/retryable.ts';
import type { UnsentRecording } from './nextStep.ts';
import { secondsAfter } from './sealLeft.ts';

/** One file of all that lies on the disk. It stays there, so that the file takes no room. */
async function copyOf(
  pieces: SegmentedRecordingManifest,
): Promise<RecordingUploadRecoveryRecord | undefined> {
  const { localId, ownerId, target, startedAt } = pieces;
  const parts = await segmentedRecordings.getMultipartParts(localId);
  const last = parts.at(-1);
  const chunks = await segmentedRecordings.getPrimaryChunks(localId);
  const rest = secondsAfter(last?.lastPrimarySequence ?? 0, chunks);
  const endTime = rest.at(-1)?.capturedAt ?? last?.lastPrimaryCapturedAt ?? 0;
  const { recoveryId } = await registerRecordingUploadRecovery({
    ownerId,
    momentId: target?.momentId,
    fallbackMoment: target?.fallback,
    realtimeFinalized: target?.realtimeFinalized,
    file: fileOf(
      [...parts, ...rest].map(({ blob }) => blob!),
      pieces,
    ),
    durationSec: Math.max(1, Math.ceil((endTime - Date.parse(startedAt)) / 1000)),
    segmentedLocalId: localId,
  });
  return recoveries.get(recoveryId);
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
  return sendRecovery(record.recoveryId);
}
