import { registerRecordingUploadRecovery } from '../record/registerCopy.ts';
import { areWholeParts, fileOf } from '../record/assemble.ts';
import type { SegmentedRecordingManifest } from '../record/pieces.ts';
import { dropUploadedPartBlobs, segmentedRecordings } from '../record/piecesDatabase.ts';
import { readLeftSound } from './sealLeft.ts';

/**
 * Keeps the pieces as one file, too: the user sees it, can play it, and it can be sent whole. What lies on the disk stays
 * there, so that the file takes no room in memory. Nothing where the file would end before the recording.
 */
export async function keepPiecesAsFile(pieces: SegmentedRecordingManifest): Promise<void> {
  const { localId, ownerId, target } = pieces;
  if (pieces.localBackupDurable || !target) return;
  const { written, rest, durationMs, isFileWhole } = await readLeftSound(pieces);
  if (!isFileWhole || !areWholeParts(written)) return;
  const { recoveryId, durable } = await registerRecordingUploadRecovery({
    ownerId,
    momentId: target.momentId,
    fallbackMoment: target.fallback,
    realtimeFinalized: target.realtimeFinalized,
    file: fileOf(
      [...written, ...rest].map(({ blob }) => blob!),
      pieces,
    ),
    durationSec: Math.ceil((pieces.durationMs || durationMs) / 1000),
    segmentedLocalId: localId,
  });
  await segmentedRecordings.updateManifest(localId, () => ({
    localBackupRecoveryId: recoveryId,
    localBackupDurable: durable,
  }));
  if (durable) await dropUploadedPartBlobs(localId);
}
