/*
 * Answers what audio this device holds for a user: the recordings kept, the file for one moment,
 * and whether anything is left of a managed recording. Lists wait for pending writes and leave out
 * what is being discarded.
 */
import { findRecordingOfMoment } from './atHand.ts';
import { recordings } from './journal.ts';
import { readFile } from './keepFile.ts';
import { currentPeriod, periodGuard } from './period.ts';
import { holdsPieces, waitForSegmentedWrites } from './piecesDatabase.ts';
import type { Copy } from './copy.ts';

/** What this device holds for a user and does not throw away. */
export async function recordingsOf(ownerId: number): Promise<Copy[]> {
  await waitForSegmentedWrites();
  // Read after the wait, so that a discard begun meanwhile counts.
  const { discarding } = currentPeriod();
  return (await recordings.getAll()).filter(
    (recording) =>
      recording.ownerId === ownerId &&
      !recording.discardPending &&
      !discarding.has(recording.localId),
  );
}

export const isOfRecording =
  (managedId: string) =>
  ({ recordingId, orphanedRecordingId }: Copy): boolean =>
    recordingId === managedId || orphanedRecordingId === managedId;

/** The audio that a moment cannot play from the service yet. */
export async function findSoundOfMoment(ownerId: number, momentId: number) {
  // Taken before the first await and asked after the last, so a file that was read across the end
  // of a period is not handed out.
  const isCurrent = periodGuard();
  const localId = findRecordingOfMoment(momentId);
  const recording = localId === undefined ? undefined : await recordings.get(localId);
  const isIts = recording?.ownerId === ownerId && recording.target?.momentId === momentId;
  const file = isIts ? await readFile(recording) : undefined;
  if (!file?.size || !isCurrent()) return undefined;
  // A duration of 0 becomes undefined: unknown, not empty. 90500 ms gives 90.5.
  return { file, durationSec: recording!.durationMs / 1000 || undefined };
}

/**
 * Any one of these signs is enough, and none needs the stored pieces to be read.
 */
const saysThatItHoldsAudio = (recording: Copy): boolean =>
  recording.asset !== undefined ||
  recording.attachedMomentId !== undefined ||
  recording.localBackupDurable ||
  Boolean(recording.capturedSizeBytes) ||
  recording.multipartSizeBytes > 0 ||
  recording.expectedSegmentCount > 0 ||
  recording.durationMs > 0 ||
  recording.phase === 'FINALIZING' ||
  recording.phase === 'COMPLETED';

/** Whether this device holds any audio of a managed recording. */
export async function hasRecoverableSegmentedRecordingMedia(
  ownerId: number,
  recordingId: string,
): Promise<boolean> {
  const held = (await recordingsOf(ownerId)).filter(isOfRecording(recordingId));
  if (held.some(saysThatItHoldsAudio)) return true;
  // Asked only when no manifest tells of audio. With no recordings at all the result is false.
  return (await Promise.all(held.map(({ localId }) => holdsPieces(localId)))).some(Boolean);
}
