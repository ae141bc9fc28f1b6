import type { InvitedRole } from '#features/projects/memberRecords.ts';

/** What the owner can make of somebody. */
export const assignableRoles: readonly InvitedRole[] = ['viewer', 'editor'];
