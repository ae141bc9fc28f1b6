import {
  addRecordedAudio,
  createRecordedMoment,
  isInMoment,
  MomentGoneError,
} from './recordedMoment.ts';
import { currentPeriod } from '../record/period.ts';
import type { SegmentedRecordingManifest } from '../record/pieces.ts';
import { leaveDeletedMoment } from '../record/retarget.ts';
import type { RecordingWork } from './recordingWork.ts';

/** Brings an uploaded recording into its moment. False while it is not known where it belongs. */
export async function addToMoment(
  work: RecordingWork,
  manifest: SegmentedRecordingManifest,
): Promise<boolean> {
  const { asset, target, attachmentTargetConfirmed, filename } = manifest;
  if (!asset || !target || !attachmentTargetConfirmed) return false;
  const { fallback, realtimeFinalized } = target;
  const momentId =
    target.momentId ?? (fallback && (await work.after(createRecordedMoment(fallback))));
  if (momentId === undefined) return false;
  const whole = { name: filename, size: asset.size_bytes };
  // A page that is gone may have sent all of it from its memory.
  const isLeft = !currentPeriod().live.has(work.localId);
  try {
    if (!(isLeft && (await work.after(isInMoment(momentId, whole)))))
      await work.after(addRecordedAudio(momentId, asset, realtimeFinalized));
  } catch (failure) {
    if (failure instanceof MomentGoneError)
      await work.after(leaveDeletedMoment(manifest, momentId));
    throw failure;
  }
  currentPeriod().saved.set(work.localId, momentId);
  await work.update({ attachedMomentId: momentId });
  return true;
}
