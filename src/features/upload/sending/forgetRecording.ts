import { holdLock } from '#base/locks.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { markPcmRecovered } from '#features/continuity/device/archivedRecordings.ts';
import { forgetRetainedOf } from '#features/continuity/device/retained.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { t } from '#i18n/texts.ts';
import { useRecordingUploadJobStore } from '../desktop/uploadJobStore.ts';
import { busyRecordings, publishNotices } from '../copies/copyCache.ts';
import { recordings } from '../copies/copyStore.ts';
import { syncLock } from '../copies/locks.ts';
import { isWithService } from '../copies/notices.ts';
import { currentPeriod } from '../copies/period.ts';
import { hasWholeFile, isBeingCaptured, orphanedPcmPrefix, type Copy } from '../copies/copy.ts';
import { recordingsOf } from '../copies/soundOfMoment.ts';
import { stateOf } from '../copies/state.ts';
import { deleteLocalRecording, discardRecording } from './discard.ts';

/** The service has all that live sound could have added to the moment. */
function markLiveSoundRecovered(copy: Copy): void {
  const { ownerId, attachedMomentId, target, orphanedRecordingId, coversArchivedPcm } = copy;
  if (attachedMomentId === undefined) return;
  const key = target?.fallback?.idempotencyKey ?? '';
  if (key.startsWith(orphanedPcmPrefix))
    markPcmRecovered(ownerId, key.slice(orphanedPcmPrefix.length), true);
  if (orphanedRecordingId && coversArchivedPcm) markPcmRecovered(ownerId, orphanedRecordingId);
}

/** A moment has the sound, or needs it no longer: it leaves this device. Fails where that does not let go of it yet. */
export async function forgetRecording(copy: Copy): Promise<void> {
  markLiveSoundRecovered(copy);
  await deleteLocalRecording(copy.localId);
}

/** A conversation that went on after a reload waits in several recordings. */
async function forgetCopiesOf(momentId: number, ownerId: number): Promise<void> {
  for (const copy of await recordingsOf(ownerId)) {
    const isStillMade = isBeingCaptured(copy) && !hasWholeFile(copy);
    if (copy.target?.momentId === momentId && !isStillMade) await discardRecording(copy.localId);
  }
  await forgetRetainedOf(momentId, ownerId);
}

/** The user has deleted a moment: what waits here for it has nowhere to go, and a copy of its sound goes with it. */
export async function forgetRecordingsOfMoment(momentId: number): Promise<void> {
  const { ownerId } = currentPeriod();
  if (ownerId !== undefined) await forgetCopiesOf(momentId, ownerId);
  await useRecordingUploadJobStore.getState().forgetMoment(momentId);
  // The user's folder may not be there. It is looked through again at the next start.
  await getLocalRecordingStore()?.deleteUploaded?.(momentId);
}

async function deleteAlone(localId: string): Promise<void> {
  const copy = await recordings.get(localId);
  if (!copy) throw new Error(t('recordingRecovery.unavailable'));
  const isAllowed =
    copy.ownerId === currentPeriod().ownerId && !isWithService({ state: stateOf(copy) });
  if (!isAllowed) throw new Error(t('timeline.queue.deleteFailed'));
  busyRecordings.add(localId);
  try {
    await discardRecording(localId);
  } finally {
    busyRecordings.delete(localId);
    publishNotices();
  }
}

/** Whoever has just sent it in vain lets go of it a little after the user reads so. */
const patienceMs = 3000;

/**
 * The user drops a recording that was never stored anywhere else. Fails while any window sends it: its sound may be on
 * its way into the moment.
 */
export async function deleteRecording(localId: string): Promise<void> {
  const holding = holdLock(syncLock(localId));
  try {
    if (!(await withSoftTimeout(holding, patienceMs)))
      throw new Error(t('timeline.queue.deleteFailed'));
    await deleteAlone(localId);
  } finally {
    void holding.then((letGo) => letGo());
  }
}
