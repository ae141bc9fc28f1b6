import { projectApi, projectMembersApi } from '#features/projects/api.ts';
import type { InvitationPreviewRecord } from '#features/projects/memberRecords.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { errorCode } from '#transport/failures/errors.ts';

/** Whether an invitation was revoked, has expired or was never created. */
export const isInvitationInvalid = (failure: unknown): boolean =>
  errorCode(failure) === 'PROJECT_INVITATION_INVALID';

/** Accepts an invitation. Returns undefined if it is no longer valid. */
export async function acceptInvitation(
  token: string,
  projectId: string,
): Promise<ProjectRecord | undefined> {
  try {
    return await projectMembersApi.acceptProjectInvitation(token);
  } catch (failure) {
    // The response to an earlier request may have been lost, so check whether the user is already a member.
    const project = await projectApi.getProject(projectId).catch(() => undefined);
    if (project || isInvitationInvalid(failure)) return project;
    throw failure;
  }
}

/**
 * Whether the invitation is for editors, but the user is a member who can only view the project. An invitation doesn't
 * change the role of an existing member.
 */
export async function staysViewer(invitation: InvitationPreviewRecord): Promise<boolean> {
  if (!invitation.already_member || invitation.role !== 'editor') return false;
  const project = await projectApi.getProject(invitation.project_id).catch(() => undefined);
  return project?.role === 'viewer';
}
