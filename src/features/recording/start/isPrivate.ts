import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import type { KeptRecording } from '#features/continuity/device/keptRecording.ts';
import { useProjectSearch } from '#features/moments/colleagueMoments.ts';
import { projectsOfRecording } from '#features/projects/ownRecordings.ts';
import { recordingProjects } from '#features/projects/recordingProjects.ts';
import { listOpenShares } from '#features/sharing/sheet/findShare.ts';

/** Somebody waits to be recorded. */
const patienceMs = 5000;

/** It may have been filed on another device, of which this one has seen nothing yet. */
async function isInNoProject(momentId: number): Promise<boolean> {
  if (projectsOfRecording(momentId).length > 0) return false;
  await useProjectSearch.getState().searchProjects();
  return projectsOfRecording(momentId).length === 0;
}

const isUnshared = async (momentId: number): Promise<boolean> =>
  (await listOpenShares(momentId)).length === 0;

/** Whether an earlier recording is in no project, and no link leads to it. What can't be asked is not private. */
export async function isPrivate(
  ownerId: number,
  { start, momentId }: Pick<KeptRecording, 'start' | 'momentId'>,
): Promise<boolean> {
  const recordingKey = start?.managedMomentIdempotencyKey ?? '';
  if (recordingProjects(ownerId).find(recordingKey)) return false;
  if (momentId === undefined) return true;
  const answers = Promise.all([isInNoProject(momentId), isUnshared(momentId)]).then(
    (all) => all.every(Boolean),
    () => false,
  );
  return (await withSoftTimeout(answers, patienceMs)) === true;
}
