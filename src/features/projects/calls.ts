import '#base/unbuilt.ts';
import {
  LinkMomentsRequestSchema,
  LinkMomentsResponseSchema,
} from '#schema/vorlane/project/v1/project_moment_pb.ts';
import {
  CreateProjectRequestSchema,
  ListProjectsResponseSchema,
  ProjectSchema,
} from '#schema/vorlane/project/v1/project_pb.ts';
import { ListSnapshotFilesResponseSchema } from '#schema/vorlane/project/v1/snapshot_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { toCursorPage } from '#transport/calls/pages.ts';
import { untilAnswered } from '#transport/calls/untilAnswered.ts';
import { mapProject, type ProjectRecord } from './records.ts';
import { mapSnapshotFile, mapSnapshotState } from './snapshotRecords.ts';

export type ProjectScope = 'all' | 'owned' | 'shared';

const scopeNames = {
  all: undefined,
  owned: 'PROJECT_LIST_SCOPE_OWNED',
  shared: 'PROJECT_LIST_SCOPE_SHARED_WITH_ME',
};

export const listProjects = (scope: ProjectScope, pageToken?: string) =>
  apiCall('GET', '/projects', {
    query: { scope: scopeNames[scope], 'page.page_token': pageToken },
    reply: ListProjectsResponseSchema,
    read: ({ projects, pageInfo }) => toCursorPage(projects.map(mapProject), pageInfo),
  });

export const getProject = (projectId: string) =>
  apiCall('GET', path`/projects/${projectId}`, { reply: ProjectSchema, read: mapProject });

interface ProjectInput {
  name: string;
  description: string;
}

/** By how much the clocks of the service and of this device may differ. */
const clockDifference = 300_000;

async function findNewProject({ name, description }: ProjectInput, since: number) {
  const { items } = await listProjects('owned');
  return items.find(
    (project) =>
      project.name === name &&
      project.description === description &&
      Date.parse(project.created_at ?? '') > since - clockDifference,
  );
}

/** The message has no key, so that after a lost answer only the list tells whether there is a project. */
export const createProject = untilAnswered(
  async ({ lostSince }, input: ProjectInput): Promise<ProjectRecord> =>
    (lostSince && (await findNewProject(input, lostSince))) ||
    apiCall('POST', '/projects', {
      body: messageBody(CreateProjectRequestSchema, input),
      reply: ProjectSchema,
      read: mapProject,
    }),
);

/** Tells how many were not in the project before, and how many are in it now. */
export const linkProjectMoments = (projectId: string, momentIds: readonly number[]) =>
  apiCall('POST', path`/projects/${projectId}/moments:link`, {
    body: messageBody(LinkMomentsRequestSchema, {
      projectId,
      momentIds: [...new Set(momentIds)].map(BigInt),
    }),
    reply: LinkMomentsResponseSchema,
    read: ({ linkedCount, linkedMomentCount }) => ({
      linked_count: linkedCount,
      linked_moment_count: linkedMomentCount,
    }),
  });

/** The files of the project's copy in the cloud. */
export const listSnapshotFiles = (projectId: string, pageToken?: string) =>
  apiCall('GET', path`/projects/${projectId}/snapshot/files`, {
    query: { page_size: 5000, page_token: pageToken },
    reply: ListSnapshotFilesResponseSchema,
    read: ({ files, nextPageToken, state }) => ({
      files: files.map(mapSnapshotFile),
      next_page_token: nextPageToken,
      state: mapSnapshotState(state),
    }),
  });
