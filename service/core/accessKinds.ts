/**
 * Kinds of items that decide who has access to what. Their changes are also applied to the backup, so that a restored
 * backup doesn't give anybody access again.
 */
export const accessKinds = new Set([
  'accounts',
  'admin_principals',
  'admin_roles',
  'broadcast_recording',
  'conference',
  'conference_broadcast',
  'conference_helpers',
  'conference_session',
  'conference_venue',
  'connector',
  'deletions',
  'first_start',
  'invites',
  'organization_knowledge',
  'owned_share',
  'project',
  'project_devices',
  'project_invitation',
  'project_members',
  'project_moments',
  'project_removals',
  'secrets',
  'sessions',
  'share',
]);
