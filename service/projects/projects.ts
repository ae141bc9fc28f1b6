/*
 * Serves the list, create, read, update and delete calls for projects. Handlers look projects up
 * through the access helpers, which pair a stored record with its owner and the caller's role, and
 * write records under the owner's uid. Answers that carry a project pass through projectAsSeen,
 * which lays role, owner, counts, snapshot revision and device figures over the stored fields.
 * Those figures are worked out per answer, so add and change don't set them when they store a
 * record.
 */
import { randomUUID } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  CreateProjectRequestSchema,
  ListProjectsRequestSchema,
  ListProjectsResponseSchema,
  ProjectListScope,
  ProjectRole,
  ProjectSchema,
  UpdateProjectRequestSchema,
  type Project,
} from '#schema/vorlane/project/v1/project_pb.ts';
import type { Controller } from '../controller.ts';
import { AlreadyExists } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Store } from '../store.ts';
import {
  membershipsOf,
  openProject,
  projectsOf,
  projectsWith,
  userOf,
  type OpenProject,
  askedProject,
} from './access.ts';
import { deleteProject } from './deleteProject.ts';
import { devicesAndUsage } from './devices.ts';
import { linkedMoments } from './momentLinks.ts';
import { projectSnapshot } from './snapshot.ts';

/** Returns a project with its figures, as the caller may see it. */
export const projectAsSeen = (
  store: Store,
  { headers }: ApiRequest,
  open: OpenProject,
): Project => ({
  ...open.project,
  role: open.role,
  owner: userOf(store.state, open.owner, headers.host),
  memberCount: 1 + membershipsOf(store.state, open.project.projectId).length,
  linkedMomentCount: linkedMoments(store, open).length,
  snapshotRevision: projectSnapshot(store.state, open)?.state?.revision ?? 0n,
  ...devicesAndUsage(store, open),
});

/**
 * A new ProjectListScope value needs an entry here: list hands the looked-up function straight to
 * filter, which throws on undefined.
 */
const isInScope = {
  [ProjectListScope.UNSPECIFIED]: () => true,
  [ProjectListScope.OWNED]: ({ role }: OpenProject) => role === ProjectRole.OWNER,
  [ProjectListScope.SHARED_WITH_ME]: ({ role }: OpenProject) => role !== ProjectRole.OWNER,
};

/** Handles requests for projects, in which members work with the same moments and files. */
export const projects: Controller = (context) => {
  const { state } = context;
  const collection = projectsOf(state);
  const show = (call: ApiRequest, open: OpenProject) =>
    reply(ProjectSchema, projectAsSeen(context, call, open));
  const open = (call: ApiRequest, least?: ProjectRole) => askedProject(state, call, least);

  function list(call: ApiRequest) {
    const { page: pageRequest, scope } = read(ListProjectsRequestSchema, call);
    // Filtering comes before paging, so that a page is cut from projects in scope only.
    const all = projectsWith(state, call.uid).filter(isInScope[scope]);
    const { page, pageInfo } = cursorPage(all, pageRequest);
    return reply(ListProjectsResponseSchema, {
      projects: page.map((each) => projectAsSeen(context, call, each)),
      pageInfo,
    });
  }

  // Names are unique per owner and compared exactly, so "Tides" and "tides" can coexist. Passing
  // id leaves that project out, which lets an update resend its own name; without id, every
  // project of the owner counts.
  function expectFreeName(uid: number, name: string, id?: string) {
    const isTaken = collection.of(uid).some((each) => each.name === name && each.projectId !== id);
    if (isTaken)
      throw new AlreadyExists('PROJECT_NAME_TAKEN', 'Another project already has this name');
  }

  function add(call: ApiRequest) {
    const { uid } = call;
    const { name, description } = read(CreateProjectRequestSchema, call);
    expectFreeName(uid, name);
    const projectId = randomUUID();
    const now = timestampNow();
    const fields = { projectId, name, description, createdAt: now, updatedAt: now };
    collection.put(uid, projectId, create(ProjectSchema, fields));
    return show(call, openProject(state, uid, projectId));
  }

  function change(call: ApiRequest) {
    const { name, description, ignoreRules, execEnabled } = read(UpdateProjectRequestSchema, call);
    // Sending execEnabled at all, even as false or unchanged, requires the owner for the whole
    // request, including a name sent with it.
    const least = execEnabled === undefined ? ProjectRole.EDITOR : ProjectRole.OWNER;
    const { project: current, owner } = open(call, least);
    // The name must be free among the owner's projects, not the caller's, since an editor may be
    // renaming a shared project.
    if (name !== undefined) expectFreeName(owner, name, current.projectId);
    // Only undefined keeps the old value: a description of '' replaces the stored one. updatedAt
    // moves even if no field was sent.
    collection.put(owner, current.projectId, {
      ...current,
      name: name ?? current.name,
      description: description ?? current.description,
      ignoreRules: ignoreRules?.rules ?? current.ignoreRules,
      execEnabled: execEnabled ?? current.execEnabled,
      updatedAt: timestampNow(),
    });
    // Opened again because current still holds the values from before the put.
    return show(call, open(call));
  }

  async function remove(call: ApiRequest) {
    await deleteProject(context, open(call, ProjectRole.OWNER));
    return { body: {} };
  }

  return {
    calls: [
      ['GET', '/projects', 'user', list],
      ['POST', '/projects', 'user', add],
      ['GET', '/projects/{id}', 'user', (call) => show(call, open(call))],
      ['PATCH', '/projects/{id}', 'user', change],
      ['DELETE', '/projects/{id}', 'user', remove],
    ],
  };
};
