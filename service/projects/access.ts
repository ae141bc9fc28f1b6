import { create } from '#schema/runtime.ts';
import {
  ProjectRole,
  ProjectSchema,
  type Project,
  ProjectUserSchema,
} from '#schema/vorlane/project/v1/project_pb.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { HttpError } from '../core/httpError.ts';
import { Collection } from '../core/collection.ts';
import type { State } from '../core/state.ts';
import { accountsOf, avatarUrlOf } from '../signin/accounts.ts';

/** Somebody who came into a project by invitation. */
interface Membership {
  uid: number;
  projectId: string;
  role: ProjectRole.EDITOR | ProjectRole.VIEWER;
  joinedAt: string;
}

/** A project as one of its members may use it. */
export interface OpenProject {
  project: Project;
  /** Whom everything in the project belongs to. */
  owner: number;
  role: ProjectRole;
}

export const projectsOf = (state: State) => new Collection(state, 'project', ProjectSchema);

const membershipsIn = (state: State) => state.table<Membership>('project_members');

const keyOf = (projectId: string, uid: number) => `${projectId} ${uid}`;

/** Who came into the project, the earliest first; its owner is not among them. */
export const membershipsOf = (state: State, projectId: string) =>
  membershipsIn(state)
    .all()
    .filter((each) => each.projectId === projectId);

export const putMembership = (state: State, membership: Membership) =>
  membershipsIn(state).put(keyOf(membership.projectId, membership.uid), membership);

export const deleteMembership = (state: State, projectId: string, uid: number) =>
  membershipsIn(state).delete(keyOf(projectId, uid));

/** When the owner has taken somebody out of the project, or lowered their role. */
const removalsIn = (state: State) => state.table<string>('project_removals');

export const noteRemoval = (state: State, projectId: string, uid: number) =>
  removalsIn(state).put(keyOf(projectId, uid), new Date().toISOString());

/** They come back only by an invitation that is newer. */
export const isTakenOut = (state: State, projectId: string, uid: number, invitedAt: Date) =>
  (removalsIn(state).get(keyOf(projectId, uid)) ?? '') > invitedAt.toISOString();

export const projectNotFound = () =>
  new HttpError(404, 'PROJECT_NOT_FOUND', 'There is no such project');

export const notAllowed = () =>
  new HttpError(403, 'PROJECT_PERMISSION_DENIED', 'Your role does not allow it');

/** The project, if the user is a member of it. */
export function findProject(state: State, uid: number, id: string): OpenProject | undefined {
  const projects = projectsOf(state);
  const owner = projects.ownerOf(id);
  if (owner === undefined) return undefined;
  const role = owner === uid ? ProjectRole.OWNER : membershipsIn(state).get(keyOf(id, uid))?.role;
  return role && { project: projects.get(owner, id), owner, role };
}

/** The project as it is for somebody who is no longer in it: they may take back what is theirs. */
export function formerProject(state: State, id: string): OpenProject | undefined {
  const projects = projectsOf(state);
  const owner = projects.ownerOf(id);
  return owner === undefined
    ? undefined
    : { project: projects.get(owner, id), owner, role: ProjectRole.VIEWER };
}

export const mayEdit = ({ role }: OpenProject) => role <= ProjectRole.EDITOR;

/** The project, for somebody who has at least that role in it. Whoever has none learns nothing of it. */
export function openProject(
  state: State,
  uid: number,
  id: string,
  least = ProjectRole.VIEWER,
): OpenProject {
  const found = findProject(state, uid, id);
  if (!found) throw projectNotFound();
  // The roles are numbered from the highest down.
  if (found.role > least) throw notAllowed();
  return found;
}

/** The project that the address names. */
export const askedProject = (state: State, { uid, params }: ApiRequest, least?: ProjectRole) =>
  openProject(state, uid, params.id!, least);

/** All projects in which the user has a role, the newest first. */
export const projectsWith = (state: State, uid: number) =>
  projectsOf(state)
    .all()
    .flatMap(({ item }) => findProject(state, uid, item.projectId) ?? [])
    .reverse();

/** An account as the others in a project see it. */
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
