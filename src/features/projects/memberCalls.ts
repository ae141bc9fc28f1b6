/*
 * Calls the service for the members and invitations of a project. Bodies are built from the
 * generated request schemas, and replies are turned into records by mappers, which throw if a
 * required part is missing. Managing an invitation uses the ids of the project and the invitation.
 * The person invited has only the token from the link, with which the project can be previewed and
 * then joined.
 */
import { enumValue } from '#schema/readers/enumWords.ts';
import {
  AcceptInvitationRequestSchema,
  CreateInvitationRequestSchema,
  CreateInvitationResponseSchema,
  ListInvitationsResponseSchema,
  ProjectInvitationPreviewSchema,
  ProjectInvitationSchema,
  RevokeInvitationRequestSchema,
} from '#schema/vorlane/project/v1/invitation_pb.ts';
import {
  ListMembersResponseSchema,
  ProjectMemberSchema,
  UpdateMemberRoleRequestSchema,
} from '#schema/vorlane/project/v1/member_pb.ts';
import { ProjectRole, ProjectSchema } from '#schema/vorlane/project/v1/project_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { dateTextToTimestamp } from '#transport/calls/requestValues.ts';
import {
  type InvitedRole,
  mapCreatedInvitation,
  mapInvitationPreview,
  mapProjectInvitation,
  mapProjectMember,
} from './memberRecords.ts';
import { mapProject } from './records.ts';

export const listProjectMembers = (projectId: string) =>
  apiCall('GET', path`/projects/${projectId}/members`, {
    reply: ListMembersResponseSchema,
    mayBeEmpty: true,
    // The mapper throws for a member without a user, so one such entry fails the whole list
    // instead of being left out.
    read: ({ members }) => members.map(mapProjectMember),
  });

/**
 * The type of `role` excludes 'owner', so this call can't hand over a project. `userId` must be
 * the text of an integer: '42' becomes 42n, while 'abc' makes `BigInt` throw before a request is
 * sent.
 */
export const updateProjectMemberRole = (projectId: string, userId: string, role: InvitedRole) =>
  apiCall('PATCH', path`/projects/${projectId}/members/${userId}`, {
    body: messageBody(UpdateMemberRoleRequestSchema, {
      projectId,
      userId: BigInt(userId),
      role: enumValue(ProjectRole, role),
    }),
    reply: ProjectMemberSchema,
    read: mapProjectMember,
  });

export const removeProjectMember = (projectId: string, userId: string) =>
  apiCall('DELETE', path`/projects/${projectId}/members/${userId}`);

/**
 * The choices for a new invitation. The two limits are independent of each other, and both can be
 * omitted.
 */
export interface InvitationInput {
  role: InvitedRole;
  /** Undefined if the invitation can be used without a limit. */
  max_uses?: number;
  /**
   * A date as text, which is converted to a timestamp for the request.
   */
  expires_at?: string;
}

/** Creates an invitation. Only this response contains the token for its link. */
export const createProjectInvitation = (
  projectId: string,
  { role, max_uses, expires_at }: InvitationInput,
) =>
  apiCall('POST', path`/projects/${projectId}/invitations`, {
    body: messageBody(CreateInvitationRequestSchema, {
      projectId,
      role: enumValue(ProjectRole, role),
      maxUses: max_uses,
      expiresAt: dateTextToTimestamp(expires_at),
    }),
    reply: CreateInvitationResponseSchema,
    // `mapProjectInvitation` alone would accept an empty token. This mapper throws instead, so a
    // caller never builds a link without one.
    read: ({ invitation }) => mapCreatedInvitation(invitation),
  });

export const listProjectInvitations = (projectId: string) =>
  apiCall('GET', path`/projects/${projectId}/invitations`, {
    reply: ListInvitationsResponseSchema,
    mayBeEmpty: true,
    // Uses the mapper that doesn't ask for a token, because listed invitations come without it. A
    // status that has no known word is read as 'expired'.
    read: ({ invitations }) => invitations.map(mapProjectInvitation),
  });

/**
 * The reply is the invitation itself, mapped like an entry of the list, so a caller can replace
 * the entry that it already has.
 */
export const revokeProjectInvitation = (projectId: string, invitationId: string) =>
  apiCall('POST', path`/projects/${projectId}/invitations/${invitationId}:revoke`, {
    body: messageBody(RevokeInvitationRequestSchema, { projectId, invitationId }),
    reply: ProjectInvitationSchema,
    read: mapProjectInvitation,
  });

/**
 * `already_member` in the result tells whether the user still needs to join. A role other than
 * editor is reported as 'viewer', so an unknown role never promises more rights.
 */
export const previewProjectInvitation = (token: string) =>
  apiCall('GET', path`/project-invitations/${token}`, {
    reply: ProjectInvitationPreviewSchema,
    read: mapInvitationPreview,
  });

/** Accepts an invitation, and returns the project that the user has joined. */
export const acceptProjectInvitation = (token: string) =>
  apiCall('POST', path`/project-invitations/${token}:accept`, {
    body: messageBody(AcceptInvitationRequestSchema, { token }),
    reply: ProjectSchema,
    read: mapProject,
  });
