import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import type { KeptRecording } from '#features/continuity/device/keptRecording.ts';
import { useProjectSearch } from '#features/moments/colleagueMoments.ts';
import { hasOtherMembers } from '#features/projects/hasOtherMembers.ts';
import { projectsOfRecording } from '#features/projects/ownRecordings.ts';
import { recordingProjects } from '#features/projects/recordingProjects.ts';
import { listOpenShares } from '#features/sharing/sheet/findShare.ts';

/** The user is waiting for the recording to begin, so don't wait longer for the service. */
const patienceMs = 5000;

/**
 * Whether the recording is in a project with other members, or was made for one. Loads the projects again, because
 * another device may have added the recording to one, and because people may have joined.
 */
async function isReadInProject(
  ownerId: number,
  recordingKey: string,
  momentId?: number,
): Promise<boolean> {
  const madeFor = recordingProjects(ownerId).find(recordingKey);
  if (!madeFor && momentId === undefined) return false;
  const projects = await useProjectSearch.getState().searchProjects();
  const containing = momentId === undefined ? [] : projectsOfRecording(momentId);
  return [...containing, ...(madeFor ? [madeFor] : [])].some(({ id }) =>
    hasOtherMembers(projects.find(({ project_id }) => project_id === id)),
  );
}

const isShared = async (momentId: number): Promise<boolean> =>
  (await listOpenShares(momentId)).length > 0;

/**
 * Whether other people can read a recording, because it has a share link or is in a project with other members. Throws
 * if the service doesn't answer.
 */
export async function hasReaders(
  ownerId: number,
  recordingKey: string,
  momentId?: number,
): Promise<boolean> {
  const answers = await Promise.all([
    isReadInProject(ownerId, recordingKey, momentId),
    momentId !== undefined && isShared(momentId),
  ]);
  return answers.some(Boolean);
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
