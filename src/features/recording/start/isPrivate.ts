import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import type { KeptRecording } from '#features/continuity/device/keptRecording.ts';
import { projectsOfRecording } from '#features/projects/ownRecordings.ts';
import { recordingProjects } from '#features/projects/recordingProjects.ts';
import { openShares } from '#features/sharing/sheet/findShare.ts';

/** In milliseconds. Somebody waits to be recorded. */
const patience = 5000;

/** Whether an earlier recording is in no project, and no link leads to it. What can't be asked is not private. */
export async function isPrivate(
  ownerId: number,
  { start, momentId }: KeptRecording,
): Promise<boolean> {
  const recordingKey = start?.managedMomentIdempotencyKey ?? '';
  if (recordingProjects(ownerId).find(recordingKey)) return false;
  if (momentId === undefined) return true;
  if (projectsOfRecording(momentId).length > 0) return false;
  const isUnshared = openShares(momentId).then(
    (shares) => shares.length === 0,
    () => false,
  );
  return (await withSoftTimeout(isUnshared, patience)) === true;
}
