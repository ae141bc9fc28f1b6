import '#base/unbuilt.ts';
import {
  CreateProjectRequestSchema,
  ListProjectsResponseSchema,
  ProjectSchema,
} from '#schema/vorlane/project/v1/project_pb.ts';
import { ListSnapshotFilesResponseSchema } from '#schema/vorlane/project/v1/snapshot_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { toCursorPage } from '#transport/calls/pages.ts';
import { mapProject } from './records.ts';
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

export const createProject = (input: { name: string; description: string }) =>
  apiCall('POST', '/projects', {
    body: messageBody(CreateProjectRequestSchema, input),
    reply: ProjectSchema,
    read: mapProject,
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
