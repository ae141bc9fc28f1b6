import { splitIntoChunks } from '#base/splitIntoChunks.ts';
import { projectApi } from '#features/projects/api.ts';
import { projectRecordingsApi } from '#features/projects/recordingsApi.ts';
import type { ProjectReference } from '#features/projects/records.ts';
import { collectAllPages } from '#transport/calls/pages.ts';
import { unlessGone } from '../frame/unlessGone.ts';

const mostAtOnce = 50;

/**
 * Returns the ids of the moments that a member has added to the project. Undefined if the ids can't be loaded, so that
 * the member can still be removed.
 */
export async function findMemberRecordings(
  projectId: string,
  userId: string,
): Promise<{ ids?: number[] }> {
  try {
    const moments = await collectAllPages((token) =>
      projectApi.listProjectMoments(projectId, token),
    );
    const theirs = moments.filter(({ linked_by }) => linked_by?.user_id === userId);
    return { ids: theirs.map(({ moment_id }) => moment_id) };
  } catch {
    return {};
  }
}

export async function takeOutRecordings(
  project: ProjectReference,
  ids: Iterable<number>,
): Promise<void> {
  for (const some of splitIntoChunks([...ids], mostAtOnce))
    await unlessGone(projectRecordingsApi.takeFromProject(project, some));
}
