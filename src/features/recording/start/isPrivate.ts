import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import type { KeptRecording } from '#features/continuity/device/keptRecording.ts';
import { useProjectSearch } from '#features/moments/colleagueMoments.ts';
import { projectsOfRecording } from '#features/projects/ownRecordings.ts';
import { recordingProjects } from '#features/projects/recordingProjects.ts';
import { listOpenShares } from '#features/sharing/sheet/findShare.ts';

/** The user is waiting for the recording to begin, so don't wait longer for the service. */
const patienceMs = 5000;

/**
 * Whether the recording is in no project. Loads the projects again, because another device may have added the recording
 * to one.
 */
async function isInNoProject(momentId: number): Promise<boolean> {
  if (projectsOfRecording(momentId).length > 0) return false;
  await useProjectSearch.getState().searchProjects();
  return projectsOfRecording(momentId).length === 0;
}

const isUnshared = async (momentId: number): Promise<boolean> =>
  (await listOpenShares(momentId)).length === 0;

/**
 * Whether other people can read a recording, because it is in a project or has a share link. Throws if the service
 * doesn't answer.
 */
export async function hasReaders(
  ownerId: number,
  recordingKey: string,
  momentId?: number,
): Promise<boolean> {
  if (recordingProjects(ownerId).find(recordingKey)) return true;
  if (momentId === undefined) return false;
  const answers = await Promise.all([isInNoProject(momentId), isUnshared(momentId)]);
  return !answers.every(Boolean);
}

/** Whether nobody else can read an earlier recording. Returns false if the service doesn't answer. */
export async function isPrivate(
  ownerId: number,
  { start, momentId }: Pick<KeptRecording, 'start' | 'momentId'>,
): Promise<boolean> {
  const answer = hasReaders(ownerId, start?.managedMomentIdempotencyKey ?? '', momentId);
  return (
    (await withSoftTimeout(
      answer.catch(() => true),
      patienceMs,
    )) === false
  );
}
