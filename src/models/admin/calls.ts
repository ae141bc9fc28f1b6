/*
 * Sends the requests of the administration pages for roles, permissions, user access and the audit
 * log. Each exported function gives `apiCall` a method and a path, and most add a reply schema and
 * a `read` function that turns the reply into the records of `access.ts`. Requests with query
 * parameters pass through `flatQuery`. Changes to an existing role or to a user's access carry the
 * version that they are based on, and lists arrive in pages that are linked by `next`.
 */
import { isRecord } from '#base/isRecord.ts';
import {
  type AdminRole,
  CreateAdminRoleRequestSchema,
  CreateAdminRoleResponseSchema,
  DeleteAdminRoleRequestSchema,
  GetAdminPrincipalAccessResponseSchema,
  GetAdminRoleResponseSchema,
  GetMyAdminAccessResponseSchema,
  ListAdminPermissionsResponseSchema,
  ListAdminPrincipalsRequestSchema,
  ListAdminPrincipalsResponseSchema,
  ListAdminRolesRequestSchema,
  ListAdminRolesResponseSchema,
  SetAdminPrincipalAccessRequestSchema,
  SetAdminPrincipalAccessResponseSchema,
  UpdateAdminRoleRequestSchema,
  UpdateAdminRoleResponseSchema,
} from '#schema/vorlane/operations/v1/admin_access_pb.ts';
import { ListAdminAuditEventsResponseSchema } from '#schema/vorlane/operations/v1/admin_audit_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import {
  type AdminRoleRecord,
  mapAdminAccess,
  mapAdminAuditEvent,
  mapAdminPermission,
  mapAdminRole,
} from './access.ts';

/**
 * For example, `actorUserId` becomes `actor_user_id`.
 */
const snakeCase = (name: string) =>
  name.replace(/[A-Z]/g, (capital) => `_${capital.toLowerCase()}`);

/**
 * Flattens a request into query parameters: `{ page: { pageToken: 'a' } }` becomes `page.page_token=a`. Empty strings
 * are kept.
 */
function flatQuery(request: unknown, parent = ''): [name: string, value: string][] {
  return Object.entries(request as object).flatMap(([member, value]: [string, unknown]) => {
    // A missing member gives an empty list, which `flatMap` drops. The values `false` and `0` are
    // not missing and are sent as text.
    if (value === undefined || value === null) return [];
    const name = parent + snakeCase(member);
    return isRecord(value) ? flatQuery(value, `${name}.`) : [[name, String(value)]];
  });
}

/** A filter for the audit log. `actor` and `subject` are user ids. */
interface AuditFilter {
  actor?: string;
  subject?: string;
  action?: string;
  start?: string;
  end?: string;
}

const base = '/admin/access';

/**
 * An empty `next` means that the reply named no further page. The list functions have the same
 * empty string as their default `pageToken`, so a caller must stop there, or it would request the
 * list from the beginning again.
 */
const toPage = <Item>(items: Item[], pageInfo?: { nextPageToken: string }) => ({
  items,
  next: pageInfo?.nextPageToken ?? '',
});

const readAccess = ({ access }: { access?: Parameters<typeof mapAdminAccess>[0] }) =>
  mapAdminAccess(access);

/**
 * A missing role must be caught here, because `mapAdminRole` reads its members at once.
 * `mapAdminAccess` accepts undefined and throws its own error, so `readAccess` needs no such
 * check.
 */
function readRole({ role }: { role?: AdminRole }): AdminRoleRecord {
  if (!role) throw new Error('Missing role');
  return mapAdminRole(role);
}

/**
 * Leaves out `preset`, `members` and `version`. When a role is updated, its version travels beside
 * it as `expectedVersion`.
 */
const roleInput = ({ id, name, description, active, permissions }: AdminRoleRecord) => ({
  roleId: id,
  name,
  description,
  active,
  permissionCodes: permissions,
});

/** Throws if the text is not a date. Without the filter, the list would contain events of any time. */
const instantOf = (text?: string) => (text ? new Date(text).toISOString() : undefined);

export const getMyAdminAccess = () =>
  apiCall('GET', `${base}/me`, { reply: GetMyAdminAccessResponseSchema, read: readAccess });

export const listAdminPermissions = () =>
  apiCall('GET', `${base}/permissions`, {
    reply: ListAdminPermissionsResponseSchema,
    read: ({ permissions }) => permissions.map(mapAdminPermission),
  });

export const listAdminRoles = (query = '', pageToken = '') =>
  apiCall('GET', `${base}/roles`, {
    query: flatQuery(
      messageBody(ListAdminRolesRequestSchema, { query, page: { limit: 100, pageToken } }),
    ),
    reply: ListAdminRolesResponseSchema,
    // A single role without an id or a name makes `mapAdminRole` throw, so the whole page fails
    // instead of silently lacking an entry.
    read: ({ roles, pageInfo }) => toPage(roles.map(mapAdminRole), pageInfo),
  });

export const getAdminRole = (roleId: string) =>
  apiCall('GET', path`/admin/access/roles/${roleId}`, {
    reply: GetAdminRoleResponseSchema,
    read: readRole,
  });

/**
 * `key` is the idempotency key. Pass the same one when repeating a creation whose outcome is
 * unknown, because a new key marks a new request.
 */
export const createAdminRole = (role: AdminRoleRecord, key: string) =>
  apiCall('POST', `${base}/roles`, {
    body: messageBody(CreateAdminRoleRequestSchema, {
      role: roleInput(role),
      idempotency: { key },
    }),
    reply: CreateAdminRoleResponseSchema,
    read: readRole,
  });

/**
 * Because the function is `async`, an error thrown by `BigInt`, for example for the version "1.5",
 * rejects the promise. Callers can handle it like a failed call.
 */
export const updateAdminRole = async (role: AdminRoleRecord, expectedVersion: string | number) =>
  apiCall('PUT', path`/admin/access/roles/${role.id ?? ''}`, {
    body: messageBody(UpdateAdminRoleRequestSchema, {
      role: roleInput(role),
      expectedVersion: BigInt(expectedVersion),
    }),
    reply: UpdateAdminRoleResponseSchema,
    read: readRole,
  });

/**
 * This request has no body, so the expected version goes into the query.
 */
export const deleteAdminRole = async (roleId: string, expectedVersion: string | number) =>
  apiCall('DELETE', path`/admin/access/roles/${roleId}`, {
    query: flatQuery(
      messageBody(DeleteAdminRoleRequestSchema, {
        roleId,
        expectedVersion: BigInt(expectedVersion),
      }),
    ),
  });

export const listAdminPrincipals = (query = '', pageToken = '') =>
  apiCall('GET', `${base}/principals`, {
    query: flatQuery(
      messageBody(ListAdminPrincipalsRequestSchema, { query, page: { limit: 50, pageToken } }),
    ),
    reply: ListAdminPrincipalsResponseSchema,
    read: ({ principals, pageInfo }) => toPage(principals.map(mapAdminAccess), pageInfo),
  });

export const getAdminPrincipalAccess = (userId: string | number) =>
  apiCall('GET', path`/admin/access/principals/${userId}`, {
    reply: GetAdminPrincipalAccessResponseSchema,
    read: readAccess,
  });

/**
 * An id or version that `BigInt` can't convert rejects the promise, as in `updateAdminRole`.
 */
export const setAdminPrincipalAccess = async (
  userId: string | number,
  roleIds: string[],
  suspended: boolean,
  expectedVersion: string | number,
  reason: string,
) =>
  apiCall('PUT', path`/admin/access/principals/${userId}`, {
    body: messageBody(SetAdminPrincipalAccessRequestSchema, {
      userId: BigInt(userId),
      roleIds,
      suspended,
      expectedVersion: BigInt(expectedVersion),
      reason,
    }),
    reply: SetAdminPrincipalAccessResponseSchema,
    read: readAccess,
  });

/**
 * A missing or empty user id is sent as "0", while a missing time is left out. For example, `{
 * actor: '7' }` gives `actor_user_id=7`, `subject_user_id=0`, an empty `action`, `page.limit=50`
 * and an empty `page.page_token`. An invalid `start` or `end` rejects the promise before anything
 * is sent.
 */
export const listAdminAuditEvents = async (
  { actor, subject, action = '', start, end }: AuditFilter = {},
  pageToken = '',
) =>
  apiCall('GET', `${base}/audit-events`, {
    query: flatQuery({
      actorUserId: actor || '0',
      subjectUserId: subject || '0',
      action,
      startTime: instantOf(start),
      endTime: instantOf(end),
      page: { limit: 50, pageToken },
    }),
    reply: ListAdminAuditEventsResponseSchema,
    read: ({ events, pageInfo }) => toPage(events.map(mapAdminAuditEvent), pageInfo),
  });
