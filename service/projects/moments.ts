/*
 * Answers the calls that list, link and unlink the moments of a project, and registers the grant
 * for reading a moment of someone else. A call first resolves the project, and with it the
 * caller's access, and only then reads the message. The links live in the shared state. Both
 * changing calls store them first and then count the linked moments afresh for the answer.
 */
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
import type { Controller } from '../controller.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import {
  askedProject,
  findProject,
  formerProject,
  mayEdit,
  notAllowed,
  projectNotFound,
} from './access.ts';
import { ownerForReading } from './momentAccess.ts';
import { linkedMoments, linksOf, putLinks, unlinkSome } from './momentLinks.ts';

export const projectMoments: Controller = (context) => {
  const { state, collections, objects } = context;
  // The subject is a user id and a moment id with a space between them. The grant is given only if
  // ownerForReading yields something other than this user, so it doesn't cover the user's own
  // moments.
  objects.grants.set('reader', (subject) => {
    const [uid = '', id = ''] = subject.split(' ');
    return ownerForReading(context, Number(uid), id) !== Number(uid);
  });

  function list(call: ApiRequest) {
    const open = askedProject(state, call);
    const { page: pageRequest } = read(ListProjectMomentsRequestSchema, call);
    const { page, pageInfo } = cursorPage(
      linkedMoments(context, open, call.headers.host),
      pageRequest,
    );
    return reply(ListProjectMomentsResponseSchema, { moments: page, pageInfo });
  }

  function link(call: ApiRequest) {
    const open = askedProject(state, call, ProjectRole.EDITOR);
    const linked = linksOf(state, open);
    // Ids that are already linked are skipped, so their links keep the old linkedAt and don't
    // count as added. The new links are complete before putLinks runs: if one lookup throws,
    // nothing is stored.
    const added = read(LinkMomentsRequestSchema, call)
      .momentIds.filter((id) => linked.every(({ momentId }) => momentId !== id))
      .map((id) => {
        const { id: momentId } = collections.moments.get(call.uid, id).moment!;
        return create(ProjectMomentSchema, { momentId, linkedAt: timestampNow() });
      });
    putLinks(state, open, [...added, ...linked]);
    return reply(LinkMomentsResponseSchema, {
      linkedCount: added.length,
      linkedMomentCount: linkedMoments(context, open).length,
    });
  }

  /** Removes moments from a project. Viewers and former members may remove only their own moments. */
  function unlink(call: ApiRequest) {
    const { uid, params } = call;
    const member = findProject(state, uid, params.id!);
    const open = member ?? formerProject(state, params.id!);
    if (!open) throw projectNotFound();
    const ids = new Set(read(UnlinkMomentsRequestSchema, call).momentIds);
    const links = linkedMoments(context, open).filter(({ momentId }) => ids.has(momentId));
    const isOwn = ({ linkedBy }: (typeof links)[number]) => linkedBy?.userId === BigInt(uid);
    if (!member && !links.some(isOwn)) throw projectNotFound();
    // `every` is true for an empty list, so a member who names only ids that aren't linked gets an
    // unlinkedCount of 0 and no error. A former member has already failed above in that case.
    if (!mayEdit(open) && !links.every(isOwn)) throw notAllowed();
    unlinkSome(state, open, ids);
    return reply(UnlinkMomentsResponseSchema, {
      unlinkedCount: links.length,
      linkedMomentCount: linkedMoments(context, open).length,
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
