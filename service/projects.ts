import { randomUUID } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  LinkMomentsRequestSchema,
  LinkMomentsResponseSchema,
  ListProjectMomentsResponseSchema,
  ProjectMomentSchema,
} from '#schema/vorlane/project/v1/project_moment_pb.ts';
import {
  CreateProjectRequestSchema,
  ListProjectsRequestSchema,
  ListProjectsResponseSchema,
  ProjectListScope,
  ProjectRole,
  ProjectSchema,
  UpdateProjectRequestSchema,
} from '#schema/vorlane/project/v1/project_pb.ts';
import {
  ListSnapshotFilesRequestSchema,
  ListSnapshotFilesResponseSchema,
} from '#schema/vorlane/project/v1/snapshot_pb.ts';
import type { Family } from './ground/calls.ts';
import type { Asked } from './ground/asked.ts';
import { read, reply } from './ground/messages.ts';
import { cursorPage } from './ground/pages.ts';
import { Shelf } from './ground/shelf.ts';
import type { State } from './ground/state.ts';
import { projectFilesOf } from './projectFiles.ts';
import { accountsOf } from './signin/accounts.ts';

export const projectsOf = (state: State) => new Shelf(state, 'project', ProjectSchema);

/** The projects that the user owns; nobody shares one here yet. */
export const projects: Family = ({ state, shelves, objects }) => {
  const shelf = projectsOf(state);
  /** The moments of each project, by its id. */
  const links = new Shelf(state, 'project_moments', ListProjectMomentsResponseSchema);
  const copies = projectFilesOf(state);

  function list(asked: Asked) {
    const { page: wanted, scope } = read(ListProjectsRequestSchema, asked);
    const shared = scope === ProjectListScope.SHARED_WITH_ME;
    const { page, pageInfo } = cursorPage(shared ? [] : shelf.of(asked.uid).reverse(), wanted);
    return reply(ListProjectsResponseSchema, { projects: page, pageInfo });
  }

  function add(asked: Asked) {
    const { name, description } = read(CreateProjectRequestSchema, asked);
    const { id, username } = accountsOf(state).get(asked.uid)!;
    const now = timestampNow();
    const project = create(ProjectSchema, {
      projectId: randomUUID(),
      name,
      description,
      role: ProjectRole.OWNER,
      owner: { userId: BigInt(id), displayName: username },
      memberCount: 1,
      createdAt: now,
      updatedAt: now,
    });
    return reply(ProjectSchema, shelf.put(asked.uid, project.projectId, project));
  }

  const get = ({ uid, params }: Asked) => reply(ProjectSchema, shelf.get(uid, params.id!));

  function change(asked: Asked) {
    const { name, description, ignoreRules, execEnabled } = read(UpdateProjectRequestSchema, asked);
    const current = shelf.get(asked.uid, asked.params.id!);
    const project = {
      ...current,
      name: name ?? current.name,
      description: description ?? current.description,
      ignoreRules: ignoreRules?.rules ?? current.ignoreRules,
      execEnabled: execEnabled ?? current.execEnabled,
      updatedAt: timestampNow(),
    };
    return reply(ProjectSchema, shelf.put(asked.uid, project.projectId, project));
  }

  function remove({ uid, params }: Asked) {
    const id = params.id!;
    objects.deleteFolder(`${uid}/projects/${id}/`);
    copies.delete(uid, id);
    links.delete(uid, id);
    shelf.delete(uid, id);
    return { body: {} };
  }

  function linkMoments(asked: Asked) {
    const { uid, params } = asked;
    const project = shelf.get(uid, params.id!);
    const linked = links.find(uid, project.projectId)?.moments ?? [];
    const added = read(LinkMomentsRequestSchema, asked)
      .momentIds.filter((id) => linked.every(({ momentId }) => momentId !== id))
      .map((id) => {
        const { title, occurredAt, durationSec } = shelves.moments.get(uid, id).moment!;
        return create(ProjectMomentSchema, {
          momentId: id,
          title,
          occurredAt,
          durationSec,
          linkedAt: timestampNow(),
          linkedBy: project.owner,
        });
      });
    const moments = [...added, ...linked];
    links.put(uid, project.projectId, create(ListProjectMomentsResponseSchema, { moments }));
    shelf.put(uid, project.projectId, { ...project, linkedMomentCount: moments.length });
    return reply(LinkMomentsResponseSchema, {
      linkedCount: added.length,
      linkedMomentCount: moments.length,
    });
  }

  function files(asked: Asked) {
    const { pageSize: limit, pageToken } = read(ListSnapshotFilesRequestSchema, asked);
    const { projectId } = shelf.get(asked.uid, asked.params.id!);
    const copy = copies.find(asked.uid, projectId);
    const { page, pageInfo } = cursorPage(copy?.files ?? [], { limit, pageToken });
    const { nextPageToken } = pageInfo;
    return reply(ListSnapshotFilesResponseSchema, {
      files: page,
      nextPageToken,
      state: copy?.state,
    });
  }

  return {
    calls: [
      ['GET', '/projects', 'user', list],
      ['POST', '/projects', 'user', add],
      ['GET', '/projects/{id}', 'user', get],
      ['PATCH', '/projects/{id}', 'user', change],
      ['DELETE', '/projects/{id}', 'user', remove],
      ['POST', '/projects/{id}/moments:link', 'user', linkMoments],
      ['GET', '/projects/{id}/snapshot/files', 'user', files],
    ],
  };
};
