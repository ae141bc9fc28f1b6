import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  LinkMomentsRequestSchema,
  LinkMomentsResponseSchema,
  ListProjectMomentsRequestSchema,
  ListProjectMomentsResponseSchema,
  ProjectMomentSchema,
  UnlinkMomentsRequestSchema,
  UnlinkMomentsResponseSchema,
} from '#schema/vorlane/project/v1/project_moment_pb.ts';
import { ProjectRole } from '#schema/vorlane/project/v1/project_pb.ts';
import type { Asked } from '../ground/asked.ts';
import type { Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { cursorPage } from '../ground/pages.ts';
import { Shelf } from '../ground/shelf.ts';
import type { State } from '../ground/state.ts';
import { mayEdit, notAllowed, openProject, userOf, type OpenProject } from './access.ts';

/** The moments of each project, by its id. */
const linksIn = (state: State) =>
  new Shelf(state, 'project_moments', ListProjectMomentsResponseSchema);

export const linkedMoments = (state: State, { owner, project }: OpenProject) =>
  linksIn(state).find(owner, project.projectId)?.moments ?? [];

export const unlinkAll = (state: State, { owner, project }: OpenProject) =>
  linksIn(state).delete(owner, project.projectId);

/** What members have recorded for their projects. */
export const projectMoments: Family = ({ state, shelves }) => {
  const put = ({ owner, project }: OpenProject, moments: ReturnType<typeof linkedMoments>) =>
    linksIn(state).put(
      owner,
      project.projectId,
      create(ListProjectMomentsResponseSchema, { moments }),
    );

  function list(asked: Asked) {
    const open = openProject(state, asked.uid, asked.params.id!);
    const { page: wanted } = read(ListProjectMomentsRequestSchema, asked);
    const { page, pageInfo } = cursorPage(linkedMoments(state, open), wanted);
    return reply(ListProjectMomentsResponseSchema, { moments: page, pageInfo });
  }

  function link(asked: Asked) {
    const { uid, params, headers } = asked;
    const open = openProject(state, uid, params.id!, ProjectRole.EDITOR);
    const linked = linkedMoments(state, open);
    const added = read(LinkMomentsRequestSchema, asked)
      .momentIds.filter((id) => linked.every(({ momentId }) => momentId !== id))
      .map((id) => {
        const { title, occurredAt, durationSec } = shelves.moments.get(uid, id).moment!;
        const linkedBy = userOf(state, uid, headers.host);
        const linkedAt = timestampNow();
        const about = { title, occurredAt, durationSec, linkedAt, linkedBy };
        return create(ProjectMomentSchema, { momentId: id, ...about });
      });
    const moments = [...added, ...linked];
    put(open, moments);
    return reply(LinkMomentsResponseSchema, {
      linkedCount: added.length,
      linkedMomentCount: moments.length,
    });
  }

  /** A viewer takes out only what was their own. */
  function unlink(asked: Asked) {
    const open = openProject(state, asked.uid, asked.params.id!);
    const ids = new Set(read(UnlinkMomentsRequestSchema, asked).momentIds);
    const linked = linkedMoments(state, open);
    const isOwn = ({ linkedBy }: (typeof linked)[number]) => linkedBy?.userId === BigInt(asked.uid);
    const meant = linked.filter(({ momentId }) => ids.has(momentId));
    if (!mayEdit(open) && !meant.every(isOwn)) throw notAllowed();
    const moments = linked.filter(({ momentId }) => !ids.has(momentId));
    put(open, moments);
    return reply(UnlinkMomentsResponseSchema, {
      unlinkedCount: meant.length,
      linkedMomentCount: moments.length,
    });
  }

  return {
    calls: [
      ['GET', '/projects/{id}/moments', 'user', list],
      ['POST', '/projects/{id}/moments:link', 'user', link],
      ['POST', '/projects/{id}/moments:unlink', 'user', unlink],
    ],
  };
};
