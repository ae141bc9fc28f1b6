import { nameWithoutExtension } from '#base/nameWithoutExtension.ts';
import { randomUuid } from '#base/random.ts';
import { markIncompleteMediaRecovery } from '#features/continuity/device/archivedRecordings.ts';
import { t } from '#i18n/texts.ts';
import { newUploadCheckpoint } from '#models/assets/uploadOptions.ts';
import { keyThatAsksFirst } from '../copies/consent.ts';
import { type FallbackMoment, hasWholeFile, type Copy } from '../copies/copy.ts';
import { inMemory } from '../copies/copyCache.ts';
import { recordings } from '../copies/copyStore.ts';
import { noFailures } from '../copies/retries.ts';
import { isOfRecording, recordingsOf } from '../copies/soundOfMoment.ts';
import { asWhole } from '../copies/uploadStrategy.ts';
import type { RecordingWork } from './recordingWork.ts';

type Moment = Omit<FallbackMoment, 'idempotencyKey'>;

/**
 * Detaches the copies from a managed recording that the service no longer knows. Each copy is then uploaded on its own.
 */
export async function detachSegmentedRecordingFromMissingContinuity(
  ownerId: number,
  recordingId: string,
): Promise<void> {
  const copies = await recordingsOf(ownerId);
  for (const copy of copies.filter((each) => each.recordingId === recordingId)) {
    const { target, attachedMomentId, asset, directFallbackPending } = copy;
    if (!target?.momentId && !target?.fallback && !attachedMomentId && !asset)
      throw new Error('Recording recovery target is missing');
    // The whole file may lack a part of the sound, so the live audio is uploaded, too.
    if (directFallbackPending) markIncompleteMediaRecovery(ownerId, recordingId);
    await recordings.change(copy.localId, (latest) => ({
      recordingId: undefined,
      orphanedRecordingId: recordingId,
      coversArchivedPcm: !latest.directFallbackPending,
      ...noFailures,
    }));
  }
}

/** Whether the copy already waits for a new moment, to which the user may have agreed. */
const hasNewTarget = ({ localId, target }: Copy): boolean =>
  target?.fallback?.idempotencyKey.startsWith(keyThatAsksFirst(localId)) === true;

/** Returns the changes to a copy that becomes a new moment if the user agrees. */
const newTarget = (copy: Copy, moment: Moment): Partial<Copy> => {
  const key = keyThatAsksFirst(copy.localId);
  // If the new moment was deleted, too, its key can't create another one.
  const idempotencyKey = hasNewTarget(copy) ? `${key}:${randomUuid()}` : key;
  return {
    target: { fallback: { ...moment, idempotencyKey }, realtimeFinalized: false },
    newMomentConfirmed: false,
    attachmentTargetConfirmed: true,
  };
};

/**
 * Handles a recording whose moment was deleted before it received the sound. The user is asked whether the recording
 * becomes a new moment.
 */
export async function leaveDeletedMoment(work: RecordingWork): Promise<void> {
  await work.update((copy) => {
    const { target, filename, startedAt } = copy;
    const title = nameWithoutExtension(filename);
    const moment = target?.fallback ?? { title, occurredAt: startedAt };
    // The service has deleted the imported file together with its moment, so the file must be uploaded again.
    const isSentAgain = target?.fallback?.type === 'file' && hasWholeFile(copy);
    return {
      ...newTarget(copy, moment),
      ...(isSentAgain && {
        ...asWhole,
        asset: undefined,
        uploadCheckpoint: newUploadCheckpoint(),
      }),
    };
  });
}

/** Whether the copy can get a new target: it belongs to no other moment, its sound is safe, and no upload is running. */
function canRetarget(copy: Copy, deletedMomentId: number): boolean {
  const { localId, target, asset, localBackupDurable } = copy;
  const isOfAnother = target?.momentId !== undefined && target.momentId !== deletedMomentId;
  const isSafe = asset !== undefined || localBackupDurable;
  return !isOfAnother && isSafe && !inMemory(localId).isSendingFile;
}

/** Gives one copy a new target. Returns whether the target is stored. */
async function retarget(
  copy: Copy,
  recordingId: string,
  deletedMomentId: number,
  moment: Moment,
): Promise<boolean> {
  const { localId, ownerId, target, directFallbackPending } = copy;
  // The deleted moment already had this sound, so the user has deleted the sound, too.
  if (copy.attachedMomentId === deletedMomentId) return true;
  if (directFallbackPending || copy.coversArchivedPcm === false)
    markIncompleteMediaRecovery(ownerId, recordingId);
  if (hasNewTarget(copy)) return true;
  if (!canRetarget(copy, deletedMomentId)) return false;

  const title = directFallbackPending
    ? t('recordingRecovery.partialTitle', { title: moment.title })
    : moment.title;
  const changed = await recordings.change(localId, (latest) => {
    // Another window may have changed the copy, or the user may have deleted it.
    const isUnchanged =
      latest.recordingId === copy.recordingId &&
      latest.target?.momentId === target?.momentId &&
      !latest.discardPending;
    if (!isUnchanged) return undefined;
    return {
      recordingId: undefined,
      orphanedRecordingId: recordingId,
      coversArchivedPcm: !directFallbackPending,
      ...newTarget(latest, { ...moment, title }),
      ...noFailures,
    };
  });
  return changed !== undefined;
}

/**
 * Gives the copies of a managed recording a new target after their moment was deleted. Returns false if a copy could
 * not be changed.
 */
export async function retargetSegmentedRecordingFromDeletedMoment(
  ownerId: number,
  recordingId: string,
  deletedMomentId: number,
  moment: Moment,
): Promise<boolean> {
  const copies = (await recordingsOf(ownerId)).filter(isOfRecording(recordingId));
  if (copies.length === 0) return false;
  for (const copy of copies)
    if (!(await retarget(copy, recordingId, deletedMomentId, moment))) return false;
  return true;
}
