import { nameWithoutExtension } from '#base/nameWithoutExtension.ts';
import { randomUuid } from '#base/random.ts';
import { newUploadCheckpoint } from '#models/assets/uploadOptions.ts';
import { markIncompleteMediaRecovery } from '#features/continuity/device/archivedRecordings.ts';
import { busyRecordings } from '../copies/copyCache.ts';
import { recordings } from '../copies/copyStore.ts';
import {
  type FallbackMoment,
  hasWholeFile,
  orphanedRecordingPrefix,
  type Copy,
} from '../copies/copy.ts';
import { noRetry } from '../copies/retries.ts';
import { asWhole } from '../copies/uploadStrategy.ts';
import { isOfRecording, recordingsOf } from '../copies/soundOfMoment.ts';
import { partialTitle } from './partialTitle.ts';
import type { RecordingWork } from './recordingWork.ts';

type Moment = Omit<FallbackMoment, 'idempotencyKey'>;

/** The service no longer knows the managed recording: its audio goes on alone. */
export async function detachSegmentedRecordingFromMissingContinuity(
  ownerId: number,
  recordingId: string,
): Promise<void> {
  const held = await recordingsOf(ownerId);
  for (const copy of held.filter((each) => each.recordingId === recordingId)) {
    const { target, attachedMomentId, asset, directFallbackPending } = copy;
    if (!target?.momentId && !target?.fallback && !attachedMomentId && !asset)
      throw new Error('Recording recovery target is missing');
    if (directFallbackPending) markIncompleteMediaRecovery(ownerId, recordingId);
    await recordings.change(copy.localId, (latest) => ({
      recordingId: undefined,
      orphanedRecordingId: recordingId,
      coversArchivedPcm: !latest.directFallbackPending,
      ...noRetry,
    }));
  }
}

const keyOf = (localId: string): string => orphanedRecordingPrefix + localId;

const isRetargeted = ({ localId, target }: Copy): boolean =>
  target?.fallback?.idempotencyKey.startsWith(keyOf(localId)) === true;

/** A moment of its own, which only the user can want. Should that be deleted, too, the next one is another one. */
const newTarget = (copy: Copy, moment: Moment): Partial<Copy> => {
  const key = keyOf(copy.localId);
  const idempotencyKey = isRetargeted(copy) ? `${key}:${randomUuid()}` : key;
  return {
    target: { fallback: { ...moment, idempotencyKey }, realtimeFinalized: false },
    newMomentConfirmed: false,
    attachmentTargetConfirmed: true,
  };
};

/** The recording has arrived, but its moment is gone: the user says whether it becomes another one. */
export async function leaveDeletedMoment(work: RecordingWork): Promise<void> {
  await work.update((copy) => {
    const { target, filename, startedAt } = copy;
    const title = nameWithoutExtension(filename);
    const moment = target?.fallback ?? { title, occurredAt: startedAt };
    // The service has deleted an imported file with the moment that was made of it.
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

/** Points one recording at the moment that it becomes. Whether that is noted. */
async function retarget(
  copy: Copy,
  recordingId: string,
  deletedMomentId: number,
  moment: Moment,
): Promise<boolean> {
  const { localId, ownerId, target, asset, localBackupDurable, directFallbackPending } = copy;
  if (copy.attachedMomentId === deletedMomentId) return true;
  if (directFallbackPending || copy.coversArchivedPcm === false)
    markIncompleteMediaRecovery(ownerId, recordingId);
  // What the user has decided since stays.
  if (isRetargeted(copy)) return true;
  const isOfAnother = target?.momentId !== undefined && target.momentId !== deletedMomentId;
  if (isOfAnother || !(asset || localBackupDurable) || busyRecordings.has(localId)) return false;

  const title = directFallbackPending ? await partialTitle(moment.title) : moment.title;
  const changed = await recordings.change(localId, (latest) => {
    const isSame =
      latest.recordingId === copy.recordingId &&
      latest.target?.momentId === target?.momentId &&
      !latest.discardPending;
    if (!isSame) return undefined;
    return {
      recordingId: undefined,
      orphanedRecordingId: recordingId,
      coversArchivedPcm: !directFallbackPending,
      ...newTarget(latest, { ...moment, title }),
      ...noRetry,
    };
  });
  return changed !== undefined;
}

/** The moment of the managed recording was deleted: its audio becomes another one, if the user agrees. */
export async function retargetSegmentedRecordingFromDeletedMoment(
  ownerId: number,
  recordingId: string,
  deletedMomentId: number,
  moment: Moment,
): Promise<boolean> {
  const held = (await recordingsOf(ownerId)).filter(isOfRecording(recordingId));
  if (held.length === 0) return false;
  for (const copy of held)
    if (!(await retarget(copy, recordingId, deletedMomentId, moment))) return false;
  return true;
}
