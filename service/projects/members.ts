/*
 * Lists the members of a project, changes their roles and ends their membership. Removing and
 * leaving share `takeOut`, which deletes the membership and then cuts off running recordings and
 * linked computers. They differ in one point: a removal is also noted, which `invitations.ts`
 * checks against the age of an invitation, so a removed user needs a newer link while one who left
 * can use an active link again.
 */
import {
  ListMembersResponseSchema,
  ProjectMemberSchema,
  UpdateMemberRoleRequestSchema,
} from '#schema/vorlane/project/v1/member_pb.ts';
import { ProjectRole } from '#schema/vorlane/project/v1/project_pb.ts';
import type { Controller } from '../controller.ts';
import { timestampOf } from '../core/days.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import {
  deleteMembership,
  membershipsOf,
  noteRemoval,
  notAllowed,
  type OpenProject,
  putMembership,
  userOf,
  askedProject,
} from './access.ts';
import { forgetDevices } from './devices.ts';
import { unlinkRunning } from './momentLinks.ts';

export const projectMembers: Controller = (context) => {
  const { state } = context;

  function list(call: ApiRequest) {
    const { owner, project } = askedProject(state, call);
    const user = (id: number) => userOf(state, id, call.headers.host);
    const members = membershipsOf(state, project.projectId).map((member) => ({
      user: user(member.uid),
      role: member.role,
      joinedAt: timestampOf(member.joinedAt),
    }));
    // The owner comes from the project itself and not from a membership record, so the entry is
    // built here, with the project's creation as the joining time.
    const first = { user: user(owner), role: ProjectRole.OWNER, joinedAt: project.createdAt };
    return reply(ListMembersResponseSchema, { members: [first, ...members] });
  }

  function memberIn({ project }: OpenProject, uid: number) {
    // An id in the path that is not a number becomes NaN, which equals no `uid`, so it ends in the
    // same 404 as an unknown member.
    const found = membershipsOf(state, project.projectId).find((member) => member.uid === uid);
    if (found) return found;
    throw new HttpError(404, 'PROJECT_MEMBER_NOT_FOUND', 'There is no such member');
  }

  function changeRole(call: ApiRequest) {
    const project = askedProject(state, call, ProjectRole.OWNER);
    const { role } = read(UpdateMemberRoleRequestSchema, call);
    // Ownership can't be passed on here, and an unset role is refused too.
    if (role !== ProjectRole.EDITOR && role !== ProjectRole.VIEWER) {
      throw new HttpError(400, 'INVALID_ARGUMENT', 'A member is an editor or a viewer');
    }
    const before = memberIn(project, Number(call.params.user));
    const member = putMembership(state, { ...before, role });
    // Older invitations must not give the member the higher role again.
    if (role > before.role) noteRemoval(state, project.project.projectId, member.uid);
    return reply(ProjectMemberSchema, {
      user: userOf(state, member.uid, call.headers.host),
      role,
      joinedAt: timestampOf(member.joinedAt),
    });
  }

  /** Removes a member. Their moments stay in the project, except for a recording that is still running. */
  function takeOut(project: OpenProject, uid: number) {
    // `memberIn` throws for an unknown user before anything is deleted. After that, the two calls
    // below also end what is still live: recordings in progress, and the computers' connections
    // for this project.
    deleteMembership(state, project.project.projectId, memberIn(project, uid).uid);
    unlinkRunning(context, project, uid);
    forgetDevices(context, project, uid);
    return { body: {} };
  }

  function remove(call: ApiRequest) {
    const project = askedProject(state, call, ProjectRole.OWNER);
    const user = Number(call.params.user);
    const answer = takeOut(project, user);
    // Comes after `takeOut`, so a request for someone who is not a member fails without leaving a
    // note.
    noteRemoval(state, project.project.projectId, user);
    return answer;
  }

  function leave(call: ApiRequest) {
    const project = askedProject(state, call);
    // The owner can't leave, since links and invitations are stored under that user.
    if (project.owner === call.uid) throw notAllowed();
    return takeOut(project, call.uid);
  }

  return {
    calls: [
      ['GET', '/projects/{id}/members', 'user', list],
      ['PATCH', '/projects/{id}/members/{user}', 'user', changeRole],
      ['DELETE', '/projects/{id}/members/{user}', 'user', remove],
      ['POST', '/projects/{id}:leave', 'user', leave],
    ],
  };
};
