import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type ProjectInvitation,
  type ProjectInvitationPreview,
  ProjectInvitationStatus,
} from '#schema/vorlane/project/v1/invitation_pb.ts';
import type { ProjectMember } from '#schema/vorlane/project/v1/member_pb.ts';
import { ProjectRole as ProjectRoleEnum } from '#schema/vorlane/project/v1/project_pb.ts';
import { invalidReply, timestampToIso } from '#transport/calls/replyChecks.ts';
import {
  mapProjectUser,
  type ProjectRole,
  type ProjectUserRecord,
  requireProjectRole,
} from './records.ts';

export interface ProjectMemberRecord {
  user: ProjectUserRecord;
  role: ProjectRole;
  joined_at?: string;
}

/** The roles that an invitation can give. */
export type InvitedRole = Exclude<ProjectRole, 'owner'>;

/** A link with which people can join a project. */
export interface ProjectInvitationRecord {
  invitation_id: string;
  project_id: string;
  role: InvitedRole;
  /** The token in the link. Set only in the response that has created the invitation. */
  token: string;
  status: WordOf<typeof ProjectInvitationStatus>;
  expires_at?: string;
  /** 0 if there is no limit. */
  max_uses: number;
  use_count: number;
  created_by?: ProjectUserRecord;
  created_at?: string;
}

/** The data of a project that people see before they join it. */
export interface InvitationPreviewRecord {
  project_id: string;
  project_name: string;
  inviter?: ProjectUserRecord;
  role: InvitedRole;
  expires_at?: string;
  already_member: boolean;
}

const mapInvitedRole = (role: ProjectRoleEnum): InvitedRole =>
  role === ProjectRoleEnum.EDITOR ? 'editor' : 'viewer';

export function mapProjectMember(member: ProjectMember): ProjectMemberRecord {
  const user = mapProjectUser(member.user);
  if (!user) throw invalidReply('member.user missing');
  return {
    user,
    role: requireProjectRole(member.role, 'member'),
    joined_at: timestampToIso(member.joinedAt),
  };
}

export function mapProjectInvitation(invitation: ProjectInvitation): ProjectInvitationRecord {
  if (!invitation.invitationId) throw invalidReply('invitation_id missing');
  return {
    invitation_id: invitation.invitationId,
    project_id: invitation.projectId,
    role: mapInvitedRole(invitation.role),
    token: invitation.token,
    status: enumWord(ProjectInvitationStatus, invitation.status) ?? 'expired',
    expires_at: timestampToIso(invitation.expiresAt),
    max_uses: invitation.maxUses,
    use_count: invitation.useCount,
    created_by: mapProjectUser(invitation.createdBy),
    created_at: timestampToIso(invitation.createdAt),
  };
}

/** Reads a new invitation. Throws if the token is missing, because the link needs it. */
export function mapCreatedInvitation(invitation?: ProjectInvitation): ProjectInvitationRecord {
  if (!invitation?.token) throw invalidReply('invitation token missing');
  return mapProjectInvitation(invitation);
}

export function mapInvitationPreview(preview: ProjectInvitationPreview): InvitationPreviewRecord {
  if (!preview.projectId) throw invalidReply('project_id missing');
  return {
    project_id: preview.projectId,
    project_name: preview.projectName,
    inviter: mapProjectUser(preview.inviter),
    role: mapInvitedRole(preview.role),
    expires_at: timestampToIso(preview.expiresAt),
    already_member: preview.alreadyMember,
  };
}
