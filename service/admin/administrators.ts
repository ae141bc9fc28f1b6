/*
 * Decides who may call the administrator routes. `guard` wraps a route so that each request first
 * works out the caller's permissions from the stored roles, and then either reaches the handler or
 * ends in 403. Controllers make their own instances over the same `State`; roles, principals and
 * events live in its tables, not in the instance. Handlers call `note` once a change has
 * succeeded, which fills the audit log.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create, fromJson, toJson } from '#schema/runtime.ts';
import { type AdminRole, AdminRoleSchema } from '#schema/vorlane/operations/v1/admin_access_pb.ts';
import {
  type AdminAuditEvent,
  AdminAuditEventSchema,
} from '#schema/vorlane/operations/v1/admin_audit_pb.ts';
import type { ApiRequest, Route } from '../core/routeTypes.ts';
import { HttpError } from '../core/httpError.ts';
import type { State } from '../core/state.ts';
import { accountsOf, subjectOf } from '../signin/accounts.ts';

/** Roles of a user, and whether the user's administrator rights are suspended. */
interface Principal {
  uid: number;
  roleIds: string[];
  suspended: boolean;
  /**
   * Is 0 for a user who was never changed, so the first change can be checked against a version
   * like any later one.
   */
  version: number;
}

/**
 * The full set of codes that can be granted. A code in a role that isn't listed here has no
 * effect, and the order here is the order in which `permissionsOf` returns codes.
 */
export const permissions = [
  { code: 'access.manage', name: 'Roles and administrators', module: 'access', sensitive: true },
  { code: 'user.read', name: 'See who uses the service', module: 'users' },
  {
    code: 'user.impersonate',
    name: 'See and do what a user can',
    module: 'users',
    sensitive: true,
  },
  { code: 'invite.manage', name: 'Invite codes', module: 'users' },
  { code: 'metrics.read', name: 'Figures', module: 'metrics' },
  { code: 'feedback.handle', name: 'Handle feedback', module: 'feedback' },
  { code: 'conference.manage', name: 'Conferences', module: 'conferences' },
  { code: 'conference.speaker.update', name: 'Name speakers', module: 'conferences' },
  { code: 'growth.manage', name: 'Growth programme', module: 'growth' },
  { code: 'theme.manage', name: 'Themes', module: 'themes' },
];

/** Stores roles, their members and the audit log, and checks permissions. */
export class Administrators {
  readonly roles;
  readonly #principals;
  readonly #events;

  constructor(private readonly state: State) {
    this.#principals = state.table<Principal>('admin_principals');
    this.roles = state.table<AdminRole>('admin_roles', {
      toJson: (role) => toJson(AdminRoleSchema, role),
      fromJson: (json) => fromJson(AdminRoleSchema, json as object, { lenient: true }),
    });
    // Events hold `bigint` ids, which `JSON.stringify` can't write, so they are stored in the JSON
    // form of their schema.
    this.#events = state.table<AdminAuditEvent>('admin_events', {
      toJson: (event) => toJson(AdminAuditEventSchema, event),
      fromJson: (json) => fromJson(AdminAuditEventSchema, json as object, { lenient: true }),
    });
  }

  principal(uid: number): Principal {
    // The default isn't stored, so reading a user without roles leaves no record behind.
    return this.#principals.get(uid) ?? { uid, roleIds: [], suspended: false, version: 0 };
  }

  changePrincipal(principal: Principal) {
    // Stores the record as given. Whoever calls this has to compare and raise `version` first.
    this.#principals.put(principal.uid, principal);
  }

  /** Whether this user is the super administrator, who always has all permissions. */
  isSuper(uid: number) {
    const account = accountsOf(this.state).get(uid);
    // Check only the account's email address. With another sign-in provider, a stranger's user id could be the same
    // text.
    return account !== undefined && subjectOf(account, 'email') === 'admin@example.com';
  }

  rolesOf(uid: number) {
    const { roleIds } = this.principal(uid);
    // Skips ids of roles that no longer exist.
    return roleIds.flatMap((id) => this.roles.get(id) ?? []);
  }

  permissionsOf(uid: number): string[] {
    const all = permissions.map(({ code }) => code);
    // Comes before the check for suspension, so the super administrator can't be locked out.
    if (this.isSuper(uid)) return all;
    if (this.principal(uid).suspended) return [];
    const givenCodes = this.rolesOf(uid).flatMap((role) =>
      role.active ? role.permissionCodes : [],
    );
    // Filtering `all` rather than returning `givenCodes` drops unknown codes and duplicates. Two
    // active roles that give `user.read`, and `user.read` with `theme.manage`, result in
    // `user.read` and `theme.manage` once each.
    return all.filter((code) => givenCodes.includes(code));
  }

  /**
   * Returns the route with a check that the caller has `permission`. If `permission` is undefined, any administrator
   * may call the route.
   */
  guard([method, path, caller, answer]: Route, permission?: string): Route {
    const answerToAdministrator = (call: ApiRequest) => {
      // Worked out again for each request, so a role that is taken away stops counting at the next
      // call.
      const permissions = this.permissionsOf(call.uid);
      if (permission ? permissions.includes(permission) : permissions.length > 0)
        return answer(call);
      throw new HttpError(403, 'ADMIN_ACCESS_DENIED', 'Only administrators may do this');
    };
    return [method, path, caller, answerToAdministrator];
  }

  members(roleId: string) {
    // Counts suspended users too, since they keep their role ids.
    return this.#principals.all().filter(({ roleIds }) => roleIds.includes(roleId)).length;
  }

  /**
   * Records the outcome as succeeded in every case, so call this only after the change has been
   * stored.
   */
  note(actor: number, subject: number, action: string, resource: string, reason = '') {
    const eventId = BigInt(this.state.nextId('admin_event'));
    const event = create(AdminAuditEventSchema, {
      eventId,
      actorUserId: BigInt(actor),
      subjectUserId: BigInt(subject),
      action,
      resource,
      reason,
      outcome: 'succeeded',
      createdAt: timestampNow(),
    });
    this.#events.put(eventId, event);
  }

  /** Returns the audit log, newest event first. */
  events() {
    // Relies on the table returning events in the order in which they were added.
    return this.#events.all().reverse();
  }
}
