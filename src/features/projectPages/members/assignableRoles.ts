import type { InvitedRole } from '#features/projects/memberRecords.ts';

/** Roles that members can be given. The role of the owner can't be given to anybody else. */
export const assignableRoles: readonly InvitedRole[] = ['viewer', 'editor'];
