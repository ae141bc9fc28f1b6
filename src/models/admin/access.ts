import type {
  AdminPermission,
  AdminPrincipalAccess,
  AdminRole,
} from '#schema/vorlane/operations/v1/admin_access_pb.ts';
import type { AdminAuditEvent } from '#schema/vorlane/operations/v1/admin_audit_pb.ts';
import { timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';

/** A named set of permissions. */
export interface AdminRoleRecord {
  /** Undefined until the service has created the role. */
  id?: string;
  name: string;
  description: string;
  /** Whether the role was supplied by the service, not created by an administrator. */
  preset: boolean;
  active: boolean;
  /** The codes of the role's permissions. */
  permissions: string[];
  members: number;
  /** Increases with every edit. An edit must send the version that it is based on. */
  version: string;
}

/** The roles and permissions of a user in the administration pages. */
export interface AdminAccessRecord {
  userId: number;
  username: string;
  suspended: boolean;
  roles: AdminRoleRecord[];
  /** The codes of all permissions that the user's roles grant. */
  permissions: string[];
  superAdmin: boolean;
  canAccess: boolean;
  version: string;
}

export interface AdminPermissionRecord {
  code: string;
  name: string;
  module: string;
  description: string;
  sensitive: boolean;
  /** The codes of other permissions that this permission requires. */
  dependencies: string[];
}

/** An entry of the audit log: an action of an administrator. */
export interface AdminAuditEventRecord {
  id: string;
  actor: string;
  subject: string;
  action: string;
  resource: string;
  outcome: string;
  reason: string;
  /** The local date and time, formatted for display. */
  time: string;
  changes: { field: string; before: string; after: string }[];
}

export function mapAdminRole(role: AdminRole): AdminRoleRecord {
  if (!role.roleId || !role.name) throw new Error('Invalid admin role');
  return {
    id: role.roleId,
    name: role.name,
    description: role.description,
    preset: role.preset,
    active: role.active,
    permissions: role.permissionCodes,
    members: toSafeInteger(role.memberCount, 'member_count'),
    version: String(role.version),
  };
}

export function mapAdminAccess(access?: AdminPrincipalAccess): AdminAccessRecord {
  if (!access?.user?.id) throw new Error('Invalid admin access');
  return {
    userId: toSafeInteger(access.user.id, 'id'),
    username: access.user.username,
    suspended: access.suspended,
    roles: access.roles.map(mapAdminRole),
    permissions: access.permissionCodes,
    superAdmin: access.isSuperAdmin,
    canAccess: access.canAccess,
    version: String(access.version),
  };
}

export const mapAdminPermission = ({
  code,
  name,
  module,
  description,
  sensitive,
  dependencies,
}: AdminPermission): AdminPermissionRecord => ({
  code,
  name,
  module,
  description,
  sensitive,
  dependencies,
});

export function mapAdminAuditEvent(event: AdminAuditEvent): AdminAuditEventRecord {
  const time = timestampToIso(event.createdAt);
  return {
    id: String(event.eventId),
    actor: String(event.actorUserId),
    subject: String(event.subjectUserId),
    action: event.action,
    resource: event.resource,
    outcome: event.outcome,
    reason: event.reason,
    time: time ? new Date(time).toLocaleString() : '',
    changes: event.changes.map(({ field, before, after }) => ({ field, before, after })),
  };
}
