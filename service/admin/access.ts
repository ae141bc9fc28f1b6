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
import type { Asked, Call, Family } from '../ground/calls.ts';
import { isWithin } from '../ground/days.ts';
import { read, reply, required } from '../ground/messages.ts';
import { cursorPage } from '../ground/pages.ts';
import { Refusal } from '../ground/refusal.ts';
import { accountsOf } from '../signin/accounts.ts';
import { Administrators, permissions } from './administrators.ts';
import { summaryOf } from './userSummary.ts';

/** Refuses a change of something that has changed since the caller read it. */
function expectVersion(current: bigint | number, expected: bigint) {
  if (BigInt(current) !== expected)
    throw new Refusal(409, 'ADMIN_VERSION_CONFLICT', 'It was changed meanwhile');
}

/** Nobody could tell a role without a name from another one. */
function named(role?: AdminRoleInput) {
  const wanted = required(role, 'role');
  if (wanted.name.trim()) return wanted;
  throw new Refusal(400, 'INVALID_ARGUMENT', 'The role needs a name');
}

/** Who may administer the service: roles, those who hold them, and what they did. */
export const adminAccess: Family = (ground) => {
  const { state } = ground;
  const administrators = new Administrators(state);
  const { roles } = administrators;

  const shown = (role: AdminRole) => ({
    ...role,
    memberCount: BigInt(administrators.members(role.roleId)),
  });

  function roleOf({ params }: Asked) {
    const role = roles.get(params.id!);
    if (role) return role;
    throw new Refusal(404, 'ADMIN_ROLE_NOT_FOUND', 'There is no such role');
  }

  function accessOf(asked: Asked, uid: number) {
    const account = accountsOf(state).get(uid);
    if (!account) throw new Refusal(404, 'ACCOUNT_NOT_FOUND', 'There is no such user');
    const { suspended, version } = administrators.principal(uid);
    const permissionCodes = administrators.permissionsOf(uid);
    return {
      user: summaryOf(ground, asked, account),
      suspended,
      roles: administrators.rolesOf(uid).map(shown),
      permissionCodes,
      isSuperAdmin: administrators.isSuper(uid),
      canAccess: permissionCodes.length > 0,
      version: BigInt(version),
    };
  }

  const me = (asked: Asked) =>
    reply(GetMyAdminAccessResponseSchema, { access: accessOf(asked, asked.uid) });

  function listRoles(asked: Asked) {
    const { query, page: wanted } = read(ListAdminRolesRequestSchema, asked);
    const found = roles
      .all()
      .filter(({ name }) => name.toLowerCase().includes(query.toLowerCase()));
    const { page, pageInfo } = cursorPage(found, wanted);
    return reply(ListAdminRolesResponseSchema, { roles: page.map(shown), pageInfo });
  }

  function createRole(asked: Asked) {
    const { role } = read(CreateAdminRoleRequestSchema, asked);
    const { name, description, active, permissionCodes } = named(role);
    const now = timestampNow();
    const roleId = randomUUID();
    const made = create(AdminRoleSchema, {
      roleId,
      name,
      description,
      active,
      permissionCodes,
      version: 1n,
      createdAt: now,
      updatedAt: now,
    });
    roles.put(roleId, made);
    administrators.note(asked.uid, 0, 'role.create', roleId);
    return reply(CreateAdminRoleResponseSchema, { role: shown(made) });
  }

  function updateRole(asked: Asked) {
    const { role, expectedVersion } = read(UpdateAdminRoleRequestSchema, asked);
    const { name, description, active, permissionCodes } = named(role);
    const current = roleOf(asked);
    expectVersion(current.version, expectedVersion);
    const next = roles.put(current.roleId, {
      ...current,
      name,
      description,
      active,
      permissionCodes,
      version: current.version + 1n,
      updatedAt: timestampNow(),
    });
    administrators.note(asked.uid, 0, 'role.update', next.roleId);
    return reply(UpdateAdminRoleResponseSchema, { role: shown(next) });
  }

  function deleteRole(asked: Asked) {
    const { expectedVersion } = read(DeleteAdminRoleRequestSchema, asked);
    const current = roleOf(asked);
    expectVersion(current.version, expectedVersion);
    roles.delete(current.roleId);
    administrators.note(asked.uid, 0, 'role.delete', current.roleId);
    return reply(DeleteAdminRoleResponseSchema);
  }

  /** Those who administer anything; whoever looks for a user finds the others, too. */
  function listPrincipals(asked: Asked) {
    const { query, page: wanted } = read(ListAdminPrincipalsRequestSchema, asked);
    const found = accountsOf(state)
      .all()
      .filter(({ id, username }) =>
        query
          ? username.toLowerCase().includes(query.toLowerCase())
          : administrators.permissionsOf(id).length > 0,
      );
    const { page, pageInfo } = cursorPage(found, wanted);
    const principals = page.map(({ id }) => accessOf(asked, id));
    return reply(ListAdminPrincipalsResponseSchema, { principals, pageInfo });
  }

  const getPrincipal = (asked: Asked) =>
    reply(GetAdminPrincipalAccessResponseSchema, {
      access: accessOf(asked, Number(asked.params.id)),
    });

  function setPrincipal(asked: Asked) {
    const wanted = read(SetAdminPrincipalAccessRequestSchema, asked);
    const { roleIds, suspended, expectedVersion, reason } = wanted;
    const uid = Number(asked.params.id);
    const { version } = administrators.principal(uid);
    expectVersion(version, expectedVersion);
    accessOf(asked, uid);
    administrators.changePrincipal({ uid, roleIds, suspended, version: version + 1 });
    administrators.note(asked.uid, uid, 'principal.set', String(uid), reason);
    return reply(SetAdminPrincipalAccessResponseSchema, { access: accessOf(asked, uid) });
  }

  function listEvents(asked: Asked) {
    const wanted = read(ListAdminAuditEventsRequestSchema, asked);
    const { actorUserId, subjectUserId, action, startTime: from, endTime: to } = wanted;
    const found = administrators
      .events()
      .filter(
        (event) =>
          (!actorUserId || event.actorUserId === actorUserId) &&
          (!subjectUserId || event.subjectUserId === subjectUserId) &&
          (!action || event.action === action) &&
          isWithin({ from, to }, event.createdAt),
      );
    const { page: events, pageInfo } = cursorPage(found, wanted.page);
    return reply(ListAdminAuditEventsResponseSchema, { events, pageInfo });
  }

  const guarded: Call[] = [
    ['GET', '/admin/access/roles', 'user', listRoles],
    ['POST', '/admin/access/roles', 'user', createRole],
    [
      'GET',
      '/admin/access/roles/{id}',
      'user',
      (asked) => reply(GetAdminRoleResponseSchema, { role: shown(roleOf(asked)) }),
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
  return {
    calls: [
      administrators.guard(['GET', '/admin/access/me', 'user', me]),
      ...guarded.map((call) => administrators.guard(call, 'access.manage')),
    ],
  };
};
