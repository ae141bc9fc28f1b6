/*
 * Lets editors create links to a project, and lets other users look at such a link and join with
 * it. An invitation is stored under the project's owner with a digest in place of its token, and a
 * link is resolved by hashing its token and searching for that digest. The status shown is worked
 * out at each read from the stored status, the inviter's standing, the expiry time and the use
 * count. Joining writes a membership first and then counts the use.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { timestampDate, timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  CreateInvitationRequestSchema,
  CreateInvitationResponseSchema,
  ListInvitationsResponseSchema,
  ProjectInvitationPreviewSchema,
  ProjectInvitationSchema,
  ProjectInvitationStatus as Status,
  type ProjectInvitation,
} from '#schema/vorlane/project/v1/invitation_pb.ts';
import { ProjectRole, ProjectSchema } from '#schema/vorlane/project/v1/project_pb.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';
import {
  findProject,
  isTakenOut,
  mayEdit,
  notAllowed,
  openProject,
  putMembership,
  userOf,
  askedProject,
} from './access.ts';
import { projectAsSeen } from './projects.ts';

/** Whether the user who has made the invitation may still invite others. */
function isInviterThere(state: State, { projectId, createdBy, createdAt }: ProjectInvitation) {
  // The inviter must still be able to edit the project and must not have been taken out since the
  // invitation was made. An inviter who was removed and later came back therefore doesn't revive
  // old links.
  const inviter = Number(createdBy?.userId);
  const found = findProject(state, inviter, projectId);
  return (
    found && mayEdit(found) && !isTakenOut(state, projectId, inviter, timestampDate(createdAt!))
  );
}

/**
 * The checks run in order, so a revoked invitation that has also expired is shown as revoked.
 * Expiry counts from the exact moment on, and no `expiresAt` means no expiry. A `maxUses` of 0
 * sets no limit; with 3, the invitation is active at a `useCount` of 2 and exhausted at 3.
 */
function statusOf(state: State, invitation: ProjectInvitation) {
  const { status, expiresAt, maxUses, useCount } = invitation;
  if (status === Status.REVOKED || !isInviterThere(state, invitation)) return Status.REVOKED;
  if (expiresAt && timestampMs(expiresAt) <= Date.now()) return Status.EXPIRED;
  return maxUses > 0 && useCount >= maxUses ? Status.EXHAUSTED : Status.ACTIVE;
}

/** Handles requests for invitations, which are links with which users join a project. */
export const projectInvitations: Controller = (context) => {
  const { state } = context;
  /** All invitations. Only a hash of each `token` is stored, so that nobody can read the links from the data. */
  const invitations = new Collection(state, 'project_invitation', ProjectInvitationSchema);
  // Lookup relies on the same token giving the same digest each time. Changing the signed text
  // would make all stored invitations impossible to find.
  const digestOf = (token: string) => state.sign('invitation', `invitation ${token}`);
  // Prepares an invitation for an answer: it blanks the stored digest, replaces the stored status
  // with the current one, and fills in the inviter's user data, of which only the id is stored.
  const withoutToken = ({ headers }: ApiRequest, invitation: ProjectInvitation) => ({
    ...invitation,
    token: '',
    status: statusOf(state, invitation),
    createdBy: userOf(state, Number(invitation.createdBy?.userId), headers.host),
  });

  function add(call: ApiRequest) {
    const { project, owner } = askedProject(state, call, ProjectRole.EDITOR);
    const { role, expiresAt, maxUses } = read(CreateInvitationRequestSchema, call);
    // 24 random bytes become 32 characters that can stand in a URL without escaping.
    const token = randomBytes(24).toString('base64url');
    // Any role other than editor is stored as viewer, so a link can't hand out ownership.
    const invitation = create(ProjectInvitationSchema, {
      invitationId: randomUUID(),
      projectId: project.projectId,
      role: role === ProjectRole.EDITOR ? role : ProjectRole.VIEWER,
      token: digestOf(token),
      expiresAt,
      maxUses,
      createdBy: { userId: BigInt(call.uid) },
      createdAt: timestampNow(),
    });
    // Stored under the project's owner even if another editor made it. `list`, `revoke` and
    // `accept` rely on this to find it.
    invitations.put(owner, invitation.invitationId, invitation);
    // The only answer that holds the readable token. It can't be recovered from the digest, so a
    // lost link has to be replaced by a new invitation.
    return reply(CreateInvitationResponseSchema, {
      invitation: { ...withoutToken(call, invitation), token },
    });
  }

  function list(call: ApiRequest) {
    const { project, owner } = askedProject(state, call, ProjectRole.EDITOR);
    const all = invitations.of(owner).filter(({ projectId }) => projectId === project.projectId);
    return reply(ListInvitationsResponseSchema, {
      invitations: all.reverse().map((each) => withoutToken(call, each)),
    });
  }

  function revoke(call: ApiRequest) {
    const { uid, params } = call;
    const { role, owner } = askedProject(state, call, ProjectRole.EDITOR);
    const invitation = invitations.get(owner, params.invitation!);
    const isOwn = invitation.createdBy?.userId === BigInt(uid);
    // The owner may revoke any invitation, and an editor only those they made.
    if (role !== ProjectRole.OWNER && !isOwn) throw notAllowed();
    const revoked = { ...invitation, status: Status.REVOKED };
    invitations.put(owner, invitation.invitationId, revoked);
    return reply(ProjectInvitationSchema, withoutToken(call, revoked));
  }

  // A user who was taken out after the invitation was made can't return with it, even while it is
  // active for others. A newer invitation lets them in.
  const mayJoin = (invitation: ProjectInvitation, uid: number) =>
    statusOf(state, invitation) === Status.ACTIVE &&
    !isTakenOut(state, invitation.projectId, uid, timestampDate(invitation.createdAt!));

  /**
   * Returns the invitation that belongs to a link, with its project. For members, the link works even after the
   * invitation has ended.
   */
  function openInvitation({ uid, params }: ApiRequest) {
    const digest = digestOf(params.token!);
    const found = invitations.all().find(({ item }) => item.token === digest);
    // `found.uid` is the owner under whom the invitation is stored, so this opens the project as
    // its owner and yields the `owner` that `accept` needs for storing.
    const open = found && findProject(state, found.uid, found.item.projectId);
    const isMember = open && findProject(state, uid, open.project.projectId);
    if (open && (isMember || mayJoin(found.item, uid))) return { invitation: found.item, ...open };
    // An unknown token, a project that is gone and an ended invitation all get the same answer, so
    // the caller can't tell them apart.
    throw new HttpError(404, 'PROJECT_INVITATION_INVALID', 'The invitation is no longer valid');
  }

  function preview(call: ApiRequest) {
    const { invitation, project } = openInvitation(call);
    return reply(ProjectInvitationPreviewSchema, {
      projectId: project.projectId,
      projectName: project.name,
      inviter: withoutToken(call, invitation).createdBy,
      role: invitation.role,
      expiresAt: invitation.expiresAt,
      alreadyMember: findProject(state, call.uid, project.projectId) !== undefined,
    });
  }

  function accept(call: ApiRequest) {
    const { uid } = call;
    const { invitation, project, owner } = openInvitation(call);
    const { projectId } = project;
    // Members skip this block, so accepting twice uses up only one place, and an editor who opens
    // a viewer link keeps the editor role.
    if (!findProject(state, uid, projectId)) {
      const role = invitation.role === ProjectRole.EDITOR ? invitation.role : ProjectRole.VIEWER;
      putMembership(state, { uid, projectId, role, joinedAt: new Date().toISOString() });
      const useCount = invitation.useCount + 1;
      invitations.put(owner, invitation.invitationId, { ...invitation, useCount });
    }
    // The project is opened anew as the caller, because the one from `openInvitation` was opened
    // as its owner and carries that role.
    return reply(ProjectSchema, projectAsSeen(context, call, openProject(state, uid, projectId)));
  }

  return {
    calls: [
      ['GET', '/projects/{id}/invitations', 'user', list],
      ['POST', '/projects/{id}/invitations', 'user', add],
      ['POST', '/projects/{id}/invitations/{invitation}:revoke', 'user', revoke],
      ['GET', '/project-invitations/{token}', 'user', preview],
      ['POST', '/project-invitations/{token}:accept', 'user', accept],
    ],
  };
};
