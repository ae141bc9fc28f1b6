/*
 * Finds audio that still lies on this device, either as one playable file for a moment or as a yes
 * or no for a managed recording. Both read the stored copies and check their owner. The yes or no
 * trusts the copies' own fields first and looks for stored pieces only if those say nothing.
 */
import type { Copy } from './copy.ts';
import { findRecordingOfMoment } from './copyCache.ts';
import { recordings } from './copyStore.ts';
import { readFile } from './keepFile.ts';
import { currentPeriod, periodGuard } from './period.ts';
import { holdsPieces } from './piecesDatabase.ts';
import { waitForSegmentedWrites } from './silentDatabase.ts';

/** Returns the copies of a user's recordings, except for those that are being deleted. */
export async function recordingsOf(ownerId: number): Promise<Copy[]> {
  // Lets pending writes end, so that the list includes them. The wait also ends if the database
  // falls silent.
  await waitForSegmentedWrites();
  const { discarding } = currentPeriod();
  return (await recordings.getAll()).filter(
    (copy) => copy.ownerId === ownerId && !copy.discardPending && !discarding.has(copy.localId),
  );
}

export const isOfRecording =
  (managedId: string) =>
  ({ recordingId, orphanedRecordingId }: Copy): boolean =>
    recordingId === managedId || orphanedRecordingId === managedId;

/** Returns the local file of a moment whose audio can't be played from the service yet. */
export async function findSoundOfMoment(ownerId: number, momentId: number) {
  // Taken before the first wait and checked after the last, so a file read across a change of
  // period is dropped.
  const isCurrent = periodGuard();
  const localId = findRecordingOfMoment(momentId);
  const copy = localId === undefined ? undefined : await recordings.get(localId);
  const isOfMoment = copy?.ownerId === ownerId && copy.target?.momentId === momentId;
  const file = isOfMoment ? await readFile(copy) : undefined;
  if (!file?.size || !isCurrent()) return undefined;
  // 2500 ms becomes 2.5, and a duration of 0 becomes undefined.
  return { file, durationSec: copy!.durationMs / 1000 || undefined };
}

/**
 * One sign is enough, even a duration without a known size.
 */
const saysThatItHoldsAudio = (copy: Copy): boolean =>
  copy.asset !== undefined ||
  copy.attachedMomentId !== undefined ||
  copy.localBackupDurable ||
  Boolean(copy.capturedSizeBytes) ||
  copy.multipartSizeBytes > 0 ||
  copy.expectedSegmentCount > 0 ||
  copy.durationMs > 0 ||
  copy.phase === 'FINALIZING' ||
  copy.phase === 'COMPLETED';

/** Whether this device has any audio of a managed recording. */
export async function hasRecoverableSegmentedRecordingMedia(
  ownerId: number,
  recordingId: string,
): Promise<boolean> {
  const ownCopies = (await recordingsOf(ownerId)).filter(isOfRecording(recordingId));
  if (ownCopies.some(saysThatItHoldsAudio)) return true;
  return (await Promise.all(ownCopies.map(({ localId }) => holdsPieces(localId)))).some(Boolean);
}
