import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import type { KeptRecording } from '#features/continuity/device/keptRecording.ts';
import { projectsOfRecording } from '#features/projects/ownRecordings.ts';
import { recordingProjects } from '#features/projects/recordingProjects.ts';
import { findUsableShare } from '#features/sharing/sheet/findShare.ts';

/** In milliseconds. Somebody waits to be recorded. */
const patience = 3000;

/** Whether an earlier recording is in no project, and no link shows what is added to it. What can't be asked is not private. */
export async function isPrivate(
  ownerId: number,
  { start, momentId }: KeptRecording,
): Promise<boolean> {
  const recordingKey = start?.managedMomentIdempotencyKey ?? '';
  if (recordingProjects(ownerId).find(recordingKey)) return false;
  if (momentId === undefined) return true;
  if (projectsOfRecording(momentId).length > 0) return false;
  const late = AbortSignal.timeout(patience);
  const isShared = findUsableShare(momentId, 'follow_recording', late).then(
    (share) => share !== undefined,
    () => true,
  );
  return (await withSoftTimeout(isShared, patience)) === false;
}
