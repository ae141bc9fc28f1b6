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
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { cursorPage } from '../ground/pages.ts';
import { AlreadyExists } from '../ground/refusal.ts';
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
import { copyOf } from './copies.ts';
import { deleteProject } from './deleteProject.ts';
import { devicesAndUsage } from './devices.ts';
import { linkedMoments } from './moments.ts';

/** A project with its figures, as the member who asks sees it. */
export const projectAsSeen = (store: Store, { headers }: Asked, open: OpenProject): Project => ({
  ...open.project,
  role: open.role,
  owner: userOf(store.state, open.owner, headers.host),
  memberCount: 1 + membershipsOf(store.state, open.project.projectId).length,
  linkedMomentCount: linkedMoments(store, open).length,
  snapshotRevision: copyOf(store.state, open)?.state?.revision ?? 0n,
  ...devicesAndUsage(store, open),
});

const isInScope = {
  [ProjectListScope.UNSPECIFIED]: () => true,
  [ProjectListScope.OWNED]: ({ role }: OpenProject) => role === ProjectRole.OWNER,
  [ProjectListScope.SHARED_WITH_ME]: ({ role }: OpenProject) => role !== ProjectRole.OWNER,
};

/** What belongs together: people, moments and files. */
export const projects: Family = (ground) => {
  const { state } = ground;
  const shelf = projectsOf(state);
  const show = (asked: Asked, open: OpenProject) =>
    reply(ProjectSchema, projectAsSeen(ground, asked, open));
  const open = (asked: Asked, least?: ProjectRole) => askedProject(state, asked, least);

  function list(asked: Asked) {
    const { page: wanted, scope } = read(ListProjectsRequestSchema, asked);
    const all = projectsWith(state, asked.uid).filter(isInScope[scope]);
    const { page, pageInfo } = cursorPage(all, wanted);
    return reply(ListProjectsResponseSchema, {
      projects: page.map((each) => projectAsSeen(ground, asked, each)),
      pageInfo,
    });
  }

  function expectFreeName(uid: number, name: string, id?: string) {
    const isTaken = shelf.of(uid).some((each) => each.name === name && each.projectId !== id);
    if (isTaken) throw new AlreadyExists('PROJECT_NAME_TAKEN', 'Another project has the name');
  }

  function add(asked: Asked) {
    const { uid } = asked;
    const { name, description } = read(CreateProjectRequestSchema, asked);
    expectFreeName(uid, name);
    const projectId = randomUUID();
    const now = timestampNow();
    const about = { projectId, name, description, createdAt: now, updatedAt: now };
    shelf.put(uid, projectId, create(ProjectSchema, about));
    return show(asked, openProject(state, uid, projectId));
  }

  function change(asked: Asked) {
    const { name, description, ignoreRules, execEnabled } = read(UpdateProjectRequestSchema, asked);
    const least = execEnabled === undefined ? ProjectRole.EDITOR : ProjectRole.OWNER;
    const { project: current, owner } = open(asked, least);
    if (name !== undefined) expectFreeName(owner, name, current.projectId);
    shelf.put(owner, current.projectId, {
      ...current,
      name: name ?? current.name,
      description: description ?? current.description,
      ignoreRules: ignoreRules?.rules ?? current.ignoreRules,
      execEnabled: execEnabled ?? current.execEnabled,
      updatedAt: timestampNow(),
    });
    return show(asked, open(asked));
  }

  async function remove(asked: Asked) {
    await deleteProject(ground, open(asked, ProjectRole.OWNER));
    return { body: {} };
  }

  return {
    calls: [
      ['GET', '/projects', 'user', list],
      ['POST', '/projects', 'user', add],
      ['GET', '/projects/{id}', 'user', (asked) => show(asked, open(asked))],
      ['PATCH', '/projects/{id}', 'user', change],
      ['DELETE', '/projects/{id}', 'user', remove],
    ],
  };
};
