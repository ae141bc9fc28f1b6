import { isId } from '#base/isId.ts';
import { abortableDelay } from '#base/abortable.ts';
import type { LoadedConferenceCheckpoint } from '#features/realtime/checkpoints/conferenceCheckpoint.ts';
import { loadRecordingUploadRecoverySource } from '../recovery/source.ts';
import { isClaimedElsewhere } from './captureClaim.ts';
import { RecordingOwnerChangedError } from './failures.ts';
import { captureLeaseMs } from './limits.ts';
import { isRecordingCaptureLockHeld } from './locks.ts';
import { isSettledWithoutPieces } from './lostPage.ts';
import {
  offerBackupAsPartial,
  preservePartialSegmentedRecording,
  registerContinuousLocalBackup,
} from './partial.ts';
import { runSegmentedRecordingSync, syncInTurn } from './passes.ts';
import { beginPeriod, currentPeriod, retainedCaptures } from './period.ts';
import { isBeingCaptured, type SegmentedRecordingManifest } from './records.ts';
import { segmentedRecordings } from './segmentedDatabase.ts';
import { firstRetryDelay, noRetry } from './work.ts';

type Filter = (manifest: SegmentedRecordingManifest) => boolean;
/** Is told when a recording that another page holds may be looked at again. */
type OnBlocked = (time: number) => void;

/** Until when another page holds the recording, if one does. */
async function heldUntil(manifest: SegmentedRecordingManifest): Promise<number | undefined> {
  if (await isRecordingCaptureLockHeld(manifest.localId)) return Date.now() + captureLeaseMs;
  return isClaimedElsewhere(manifest) ? manifest.captureLeaseExpiresAt : undefined;
}

/** Whether its page was closed before the recording was complete here. */
const wasNeverFinished = (manifest: SegmentedRecordingManifest): boolean =>
  !manifest.multipartSealed &&
  !manifest.asset &&
  (isBeingCaptured(manifest) || manifest.phase === 'FAILED' || manifest.uploadMode === 'MULTIPART');

/** Puts all that is there of the recording among the copies that the user sees. What cannot be stays as it is. */
async function keepBackup(
  manifest: SegmentedRecordingManifest,
): Promise<SegmentedRecordingManifest> {
  const isPartial = wasNeverFinished(manifest) && !manifest.localBackupDurable;
  const kept = isPartial
    ? await preservePartialSegmentedRecording(manifest).catch(() => manifest)
    : manifest;
  return registerContinuousLocalBackup(kept).catch(() => kept);
}

/** A copy that its page was about to send, of a recording that may not be complete. */
async function offerForsakenBackup(
  manifest: SegmentedRecordingManifest,
  onBlocked: OnBlocked,
): Promise<void> {
  const { directFallbackPending, multipartSealed, asset, localBackupRecoveryId } = manifest;
  if (!directFallbackPending || multipartSealed || asset || !localBackupRecoveryId) return;
  const source = await loadRecordingUploadRecoverySource(localBackupRecoveryId);
  if (source?.partial || source?.file.size === manifest.capturedSizeBytes) return;
  try {
    if (source) await offerBackupAsPartial(manifest, source);
    else await preservePartialSegmentedRecording(manifest);
  } catch {
    onBlocked(Date.now() + firstRetryDelay);
  }
}

/** Makes a recording that its page has left ready to be sent. Whether there is anything to send. */
async function prepareUpload(manifest: SegmentedRecordingManifest): Promise<boolean> {
  const { localId } = manifest;
  const ready = { attachmentTargetConfirmed: true, ...noRetry };
  if (!wasNeverFinished(manifest)) {
    await segmentedRecordings.updateManifest(localId, () => ready);
    return true;
  }
  const segments = await segmentedRecordings.getSegments(localId);
  if (segments.length === 0) return false;
  const ends = segments.map((each) => each.startOffsetMs + each.candidateDurationMs);
  await segmentedRecordings.updateManifest(localId, () => ({
    ...ready,
    uploadMode: 'SEGMENTS',
    multipartSealed: false,
    expectedSegmentCount: segments.at(-1)!.sequence,
    durationMs: Math.max(...ends),
    phase: 'SEALED',
  }));
  return true;
}

async function scan(ownerId: number, isWanted: Filter, onBlocked: OnBlocked): Promise<void> {
  const period = currentPeriod();
  const check = () => {
    if (period !== currentPeriod())
      throw new RecordingOwnerChangedError('Recording owner session changed');
  };
  for (const capture of retainedCaptures.values())
    await capture.restoreLocalBackup(ownerId).catch(() => {});
  const all = await segmentedRecordings.getAllManifests().catch(() => []);
  const left = all
    .filter((manifest) => manifest.ownerId === ownerId && isWanted(manifest))
    .toSorted(
      (one, other) =>
        Number(!one.recordingUploadId) - Number(!other.recordingUploadId) ||
        one.createdAt - other.createdAt,
    );
  const ready: string[] = [];
  for (const found of left) {
    check();
    const { localId } = found;
    if (period.live.has(localId)) continue;
    const time = await heldUntil(found);
    check();
    if (time !== undefined) {
      onBlocked(time);
      continue;
    }
    const isOver = wasNeverFinished(found) && (await isSettledWithoutPieces(found));
    check();
    if (isOver) continue;
    const manifest = await keepBackup(found);
    check();
    await offerForsakenBackup(manifest, onBlocked);
    check();
    if (manifest.directFallbackPending) continue;
    if (manifest.discardPending) await runSegmentedRecordingSync(localId).catch(() => {});
    else if (await prepareUpload(manifest)) ready.push(localId);
  }
  check();
  void syncInTurn(ready);
}

/** Looks through the device when its turn has come, and again when another page may have let go of something. */
async function scanInTurn(ownerId: number, isWanted: Filter): Promise<void> {
  if (!isId(ownerId)) return;
  const period = beginPeriod(ownerId);
  let earliest = Infinity;
  const look = () => scan(ownerId, isWanted, (time) => (earliest = Math.min(earliest, time)));
  const turn = period.scans.then(look).catch((failure: unknown) => {
    if (!(failure instanceof RecordingOwnerChangedError)) throw failure;
  });
  period.scans = turn.catch(() => {});
  await turn;
  if (earliest === Infinity || period !== currentPeriod()) return;
  abortableDelay(Math.max(1000, earliest - Date.now()), period.end.signal)
    .then(() => scanInTurn(ownerId, isWanted))
    .catch(() => {});
}

/** Takes up what pages that are gone have recorded. What cannot be looked through now is there at the next sign-in. */
export const activateSegmentedRecordingRecoveries = (ownerId: number): Promise<void> =>
  scanInTurn(ownerId, () => true).catch((failure: unknown) =>
    console.error('[upload] looking for recordings failed', failure),
  );

/** The same for one recording of a conference. */
export const activateConferenceSegmentedRecordingRecovery = (
  ownerId: number,
  { momentId, identity: { idempotencyKey } }: LoadedConferenceCheckpoint,
): Promise<void> =>
  scanInTurn(
    ownerId,
    ({ target, ...manifest }) =>
      manifest.idempotencyKey === idempotencyKey ||
      target?.fallback?.idempotencyKey === idempotencyKey ||
      (momentId !== undefined && target?.momentId === momentId),
  );
