/*
 * Serves the admin calls for roles, for the access of single users and for the audit log. A
 * handler reads its request into a message, works on the one Administrators object built over the
 * shared state, and replies with a message. Updates and deletions carry the version that the
 * caller last saw, which is compared before anything is written; an update then raises it by one.
 * Each change is followed by a call to `note` with the id of the caller. All routes pass through
 * the guard, and all but the caller's own access also name a permission.
 */
import { randomUUID } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  type AdminRole,
  type AdminRoleInput,
  AdminRoleSchema,
  CreateAdminRoleRequestSchema,
  CreateAdminRoleResponseSchema,
  DeleteAdminRoleRequestSchema,
  DeleteAdminRoleResponseSchema,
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
import {
  ListAdminAuditEventsRequestSchema,
  ListAdminAuditEventsResponseSchema,
} from '#schema/vorlane/operations/v1/admin_audit_pb.ts';
import type { ApiRequest, Route } from '../core/routeTypes.ts';
import type { Controller } from '../controller.ts';
import { isWithin } from '../core/days.ts';
import { read, reply, required } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import { HttpError } from '../core/httpError.ts';
import { accountsOf } from '../signin/accounts.ts';
import { Administrators, permissions } from './administrators.ts';
import { summaryOf } from './userSummary.ts';

/** Throws if the record has changed since the caller read it. */
function expectVersion(current: bigint | number, expected: bigint) {
  // Roles have bigint versions and principals have plain numbers. Both are compared as bigint,
  // because 3 !== 3n is true even though the versions are the same.
  if (BigInt(current) !== expected)
    throw new HttpError(409, 'ADMIN_VERSION_CONFLICT', 'The record has changed since you read it');
}

/** Returns the role from a request. Throws if the role has no name. */
function named(role?: AdminRoleInput) {
  const newRole = required(role, 'role');
  // A name of nothing but spaces is refused, but an accepted name is returned untrimmed.
  if (newRole.name.trim()) return newRole;
  throw new HttpError(400, 'INVALID_ARGUMENT', 'The role needs a name');
}

/** Handles requests for roles, for the users who have them, and for the audit log. */
export const adminAccess: Controller = (context) => {
  const { state } = context;
  const administrators = new Administrators(state);
  const { roles } = administrators;

  // The count is worked out anew for each reply, because the stored role isn't updated when its
  // members change. The spread makes a copy, so the stored role stays as it is.
  const shown = (role: AdminRole) => ({
    ...role,
    memberCount: BigInt(administrators.members(role.roleId)),
  });

  // Needs a route with {id} in its path.
  function roleOf({ params }: ApiRequest) {
    const role = roles.get(params.id!);
    if (role) return role;
    throw new HttpError(404, 'ADMIN_ROLE_NOT_FOUND', 'There is no such role');
  }

  // Builds the access of a user from the current state. Throws if the user has no account, which
  // `setPrincipal` relies on before it writes.
  function accessOf(call: ApiRequest, uid: number) {
    const account = accountsOf(state).get(uid);
    if (!account) throw new HttpError(404, 'ACCOUNT_NOT_FOUND', 'There is no such user');
    const { suspended, version } = administrators.principal(uid);
    const permissionCodes = administrators.permissionsOf(uid);
    return {
      user: summaryOf(context, call, account),
      suspended,
      roles: administrators.rolesOf(uid).map(shown),
      permissionCodes,
      isSuperAdmin: administrators.isSuper(uid),
      canAccess: permissionCodes.length > 0,
      version: BigInt(version),
    };
  }

  const me = (call: ApiRequest) =>
    reply(GetMyAdminAccessResponseSchema, { access: accessOf(call, call.uid) });

  function listRoles(call: ApiRequest) {
    const { query, page: pageRequest } = read(ListAdminRolesRequestSchema, call);
    // Ignores case. Without a search text every role is found, since each name includes the empty
    // text.
    const found = roles
      .all()
      .filter(({ name }) => name.toLowerCase().includes(query.toLowerCase()));
    const { page, pageInfo } = cursorPage(found, pageRequest);
    return reply(ListAdminRolesResponseSchema, { roles: page.map(shown), pageInfo });
  }

  function createRole(call: ApiRequest) {
    const { role } = read(CreateAdminRoleRequestSchema, call);
    const { name, description, active, permissionCodes } = named(role);
    const now = timestampNow();
    const roleId = randomUUID();
    // Versions start at 1, and both times come from the same `now`, so they are equal until the
    // first update.
    const newRole = create(AdminRoleSchema, {
      roleId,
      name,
      description,
      active,
      permissionCodes,
      version: 1n,
      createdAt: now,
      updatedAt: now,
    });
    roles.put(roleId, newRole);
    // A role change concerns no single user, so 0 stands where `setPrincipal` passes the id of the
    // user.
    administrators.note(call.uid, 0, 'role.create', roleId);
    return reply(CreateAdminRoleResponseSchema, { role: shown(newRole) });
  }

  function updateRole(call: ApiRequest) {
    const { role, expectedVersion } = read(UpdateAdminRoleRequestSchema, call);
    const { name, description, active, permissionCodes } = named(role);
    // A missing name gives 400, a missing role 404 and an old version 409, in this order. Nothing
    // is written until all three checks have passed.
    const current = roleOf(call);
    expectVersion(current.version, expectedVersion);
    // The spread keeps the id and the creation time. If the stored version is 4 and the caller
    // expects 4, version 5 is stored; a second caller who still expects 4 then gets a conflict
    // instead of overwriting the first change.
    const next = roles.put(current.roleId, {
      ...current,
      name,
      description,
      active,
      permissionCodes,
      version: current.version + 1n,
      updatedAt: timestampNow(),
    });
    administrators.note(call.uid, 0, 'role.update', next.roleId);
    return reply(UpdateAdminRoleResponseSchema, { role: shown(next) });
  }

  function deleteRole(call: ApiRequest) {
    const { expectedVersion } = read(DeleteAdminRoleRequestSchema, call);
    // Looked up before the deletion, both to compare the version and to have the id for the note.
    const current = roleOf(call);
    expectVersion(current.version, expectedVersion);
    roles.delete(current.roleId);
    administrators.note(call.uid, 0, 'role.delete', current.roleId);
    return reply(DeleteAdminRoleResponseSchema);
  }

  /** Lists the users who have at least one permission. With a search text, finds any user by name. */
  function listPrincipals(call: ApiRequest) {
    const { query, page: pageRequest } = read(ListAdminPrincipalsRequestSchema, call);
    const found = accountsOf(state)
      .all()
      .filter(({ id, username }) =>
        query
          ? username.toLowerCase().includes(query.toLowerCase())
          : administrators.permissionsOf(id).length > 0,
      );
    const { page, pageInfo } = cursorPage(found, pageRequest);
    // Runs after the page is cut, so access is worked out only for the users on that page.
    const principals = page.map(({ id }) => accessOf(call, id));
    return reply(ListAdminPrincipalsResponseSchema, { principals, pageInfo });
  }

  const getPrincipal = (call: ApiRequest) =>
    reply(GetAdminPrincipalAccessResponseSchema, {
      access: accessOf(call, Number(call.params.id)),
    });

  function setPrincipal(call: ApiRequest) {
    const request = read(SetAdminPrincipalAccessRequestSchema, call);
    const { roleIds, suspended, expectedVersion, reason } = request;
    const uid = Number(call.params.id);
    const { version } = administrators.principal(uid);
    expectVersion(version, expectedVersion);
    // Throws if there is no such user.
    accessOf(call, uid);
    // The checks above must come first, since a throw after this line would leave the change in
    // place. The new version builds on the one just compared.
    administrators.changePrincipal({ uid, roleIds, suspended, version: version + 1 });
    administrators.note(call.uid, uid, 'principal.set', String(uid), reason);
    // Access is read again, so that the reply shows the state after the change, including the
    // version to send with the next one.
    return reply(SetAdminPrincipalAccessResponseSchema, { access: accessOf(call, uid) });
  }

  function listEvents(call: ApiRequest) {
    const request = read(ListAdminAuditEventsRequestSchema, call);
    const { actorUserId, subjectUserId, action, startTime: from, endTime: to } = request;
    // A filter that the request leaves out is falsy and lets all events through. Those that are
    // set must all match, and `action` must match in full: 'role' doesn't find 'role.create'.
    const found = administrators
      .events()
      .filter(
        (event) =>
          (!actorUserId || event.actorUserId === actorUserId) &&
          (!subjectUserId || event.subjectUserId === subjectUserId) &&
          (!action || event.action === action) &&
          isWithin({ from, to }, event.createdAt),
      );
    const { page: events, pageInfo } = cursorPage(found, request.page);
    return reply(ListAdminAuditEventsResponseSchema, { events, pageInfo });
  }

  // Everything in this list gets the 'access.manage' permission below, so a new route that needs
  // it belongs here.
  const guarded: Route[] = [
    ['GET', '/admin/access/roles', 'user', listRoles],
    ['POST', '/admin/access/roles', 'user', createRole],
    [
      'GET',
      '/admin/access/roles/{id}',
      'user',
      (call) => reply(GetAdminRoleResponseSchema, { role: shown(roleOf(call)) }),
    ],
    ['PUT', '/admin/access/roles/{id}', 'user', updateRole],
    ['DELETE', '/admin/access/roles/{id}', 'user', deleteRole],
    ['GET', '/admin/access/principals', 'user', listPrincipals],
    ['GET', '/admin/access/principals/{id}', 'user', getPrincipal],
    ['PUT', '/admin/access/principals/{id}', 'user', setPrincipal],
    ['GET', '/admin/access/audit-events', 'user', listEvents],
    [
      'GET',
      '/admin/access/permissions',
      'user',
      () => reply(ListAdminPermissionsResponseSchema, { permissions }),
    ],
  ];
  // The caller's own access is guarded without a named permission, apart from the list, so that
  // 'access.manage' isn't asked for there.
  return {
    calls: [
      administrators.guard(['GET', '/admin/access/me', 'user', me]),
      ...guarded.map((call) => administrators.guard(call, 'access.manage')),
    ],
  };
};
