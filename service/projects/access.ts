import { create } from '#schema/runtime.ts';
import {
  ProjectRole,
  ProjectSchema,
  type Project,
  ProjectUserSchema,
} from '#schema/vorlane/project/v1/project_pb.ts';
import { Collection } from '../core/collection.ts';
import { HttpError } from '../core/httpError.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';
import { accountsOf, avatarUrlOf } from '../signin/accounts.ts';

/** A user who has joined a project by invitation. */
interface Membership {
  uid: number;
  projectId: string;
  role: ProjectRole.EDITOR | ProjectRole.VIEWER;
  joinedAt: string;
}

/** A project, and the role that a user has in it. */
export interface OpenProject {
  project: Project;
  /** Id of the user under whom all data of the project is stored. */
  owner: number;
  role: ProjectRole;
}

export const projectsOf = (state: State) => new Collection(state, 'project', ProjectSchema);

const membershipsIn = (state: State) => state.table<Membership>('project_members');

const keyOf = (projectId: string, uid: number) => `${projectId} ${uid}`;

/** Returns the members of a project, earliest first. The owner is not included. */
export const membershipsOf = (state: State, projectId: string) =>
  membershipsIn(state)
    .all()
    .filter((each) => each.projectId === projectId);

export const putMembership = (state: State, membership: Membership) =>
  membershipsIn(state).put(keyOf(membership.projectId, membership.uid), membership);

export const deleteMembership = (state: State, projectId: string, uid: number) =>
  membershipsIn(state).delete(keyOf(projectId, uid));

/** Times at which owners have removed members or lowered their roles. */
const removalsIn = (state: State) => state.table<string>('project_removals');

export const noteRemoval = (state: State, projectId: string, uid: number) =>
  removalsIn(state).put(keyOf(projectId, uid), new Date().toISOString());

/** Whether the user was removed from the project, or got a lower role, after the invitation was made. */
export const isTakenOut = (state: State, projectId: string, uid: number, invitedAt: Date) =>
  (removalsIn(state).get(keyOf(projectId, uid)) ?? '') > invitedAt.toISOString();

export const projectNotFound = () =>
  new HttpError(404, 'PROJECT_NOT_FOUND', 'There is no such project');

export const notAllowed = () =>
  new HttpError(403, 'PROJECT_PERMISSION_DENIED', 'Your role in the project does not allow this');

/** Returns the project, or undefined if the user is not a member. */
export function findProject(state: State, uid: number, id: string): OpenProject | undefined {
  const projects = projectsOf(state);
  const owner = projects.ownerOf(id);
  if (owner === undefined) return undefined;
  const role = owner === uid ? ProjectRole.OWNER : membershipsIn(state).get(keyOf(id, uid))?.role;
  return role && { project: projects.get(owner, id), owner, role };
}

/**
 * Returns a project without checking that the user is a member. Former members need this to remove their own moments.
 */
export function formerProject(state: State, id: string): OpenProject | undefined {
  const projects = projectsOf(state);
  const owner = projects.ownerOf(id);
  return owner === undefined
    ? undefined
    : { project: projects.get(owner, id), owner, role: ProjectRole.VIEWER };
}

export const mayEdit = ({ role }: OpenProject) => role <= ProjectRole.EDITOR;

/** Returns the project. Throws if the user's role in the project is lower than `least`. */
export function openProject(
  state: State,
  uid: number,
  id: string,
  least = ProjectRole.VIEWER,
): OpenProject {
  const found = findProject(state, uid, id);
  if (!found) throw projectNotFound();
  // The highest role has the lowest number.
  if (found.role > least) throw notAllowed();
  return found;
}

/** Returns the project that the request's path names, if the caller has at least the given role. */
export const askedProject = (state: State, { uid, params }: ApiRequest, least?: ProjectRole) =>
  openProject(state, uid, params.id!, least);

/** Returns all projects in which the user has a role, newest first. */
export const projectsWith = (state: State, uid: number) =>
  projectsOf(state)
    .all()
    .flatMap(({ item }) => findProject(state, uid, item.projectId) ?? [])
    .reverse();

/** Returns what other members of a project may see of a user. */
export function userOf(state: State, uid: number, host = '') {
  const account = accountsOf(state).get(uid);
  if (!account) return undefined;
  const { displayName } = account.profile as { displayName?: string };
  return create(ProjectUserSchema, {
    userId: BigInt(uid),
    displayName: displayName || account.username,
    avatarUrl: avatarUrlOf(account, host),
  });
}
