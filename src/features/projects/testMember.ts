import { service } from '#base/testing/service.ts';
import { projectMembersApi } from './api.ts';

/** Adds another user to a project of the signed-in user. */
export async function addTestMember(projectId: string): Promise<void> {
  const { createProjectInvitation } = projectMembersApi;
  const { token } = await createProjectInvitation(projectId, { role: 'viewer' });
  const member = await service.signIn('maud@example.com');
  await service.post(`/project-invitations/${token}:accept`, {}, member.access_token);
}
