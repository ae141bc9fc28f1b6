import {
  LinkMomentsRequestSchema,
  LinkMomentsResponseSchema,
  UnlinkMomentsRequestSchema,
  UnlinkMomentsResponseSchema,
} from '#schema/vorlane/project/v1/project_moment_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { isProjectGone } from './failures.ts';
import { noteOwnRecordings } from './ownRecordings.ts';
import { patchProject } from './patchProject.ts';
import type { ProjectReference } from './records.ts';
import { storedLinks } from './storedLinks.ts';
import { useWorkspaceMeetingStore } from './workspaceMeetingStore.ts';

const toBody = ({ id }: ProjectReference, momentIds: readonly number[]) => ({
  projectId: id,
  momentIds: [...new Set(momentIds)].map(BigInt),
});

/**
 * Adds recordings to a project. Returns how many of them are new in the project, and the number of all its recordings.
 */
export async function addToProject(project: ProjectReference, momentIds: readonly number[]) {
  const counts = await apiCall('POST', path`/projects/${project.id}/moments:link`, {
    body: messageBody(LinkMomentsRequestSchema, toBody(project, momentIds)),
    reply: LinkMomentsResponseSchema,
    mayBeEmpty: true,
    read: ({ linkedCount, linkedMomentCount }) => ({
      linked_count: linkedCount,
      linked_moment_count: linkedMomentCount,
    }),
  });
  noteOwnRecordings(project, (before) => [...before, ...momentIds]);
  patchProject(project.id, { linked_moment_count: counts.linked_moment_count });
  return counts;
}

/**
 * Updates this device after recordings were removed from a project, so that no waiting or repeated request adds them
 * again.
 */
function forgetRemoved(project: ProjectReference, momentIds: readonly number[]): void {
  noteOwnRecordings(project, (before) => before.filter((id) => !momentIds.includes(id)));
  const links = storedLinks();
  for (const momentId of momentIds) links.finish({ project, momentId });
  useWorkspaceMeetingStore.getState().removeFromProject(project.id, momentIds);
}

/** Removes recordings from a project. Users can remove their own recordings even after they have left the project. */
export async function takeFromProject(project: ProjectReference, momentIds: readonly number[]) {
  const request = apiCall('POST', path`/projects/${project.id}/moments:unlink`, {
    body: messageBody(UnlinkMomentsRequestSchema, toBody(project, momentIds)),
    reply: UnlinkMomentsResponseSchema,
    mayBeEmpty: true,
    read: ({ unlinkedCount, linkedMomentCount }) => ({
      unlinked_count: unlinkedCount,
      linked_moment_count: linkedMomentCount,
    }),
  });
  const counts = await request.catch((failure: unknown) => {
    if (isProjectGone(failure)) forgetRemoved(project, momentIds);
    throw failure;
  });
  forgetRemoved(project, momentIds);
  patchProject(project.id, { linked_moment_count: counts.linked_moment_count });
  return counts;
}
