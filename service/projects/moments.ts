import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  LinkMomentsRequestSchema,
  LinkMomentsResponseSchema,
  ListProjectMomentsRequestSchema,
  ListProjectMomentsResponseSchema,
  ProjectMomentSchema,
  UnlinkMomentsRequestSchema,
  UnlinkMomentsResponseSchema,
} from '#schema/vorlane/project/v1/project_moment_pb.ts';
import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { ProjectRole } from '#schema/vorlane/project/v1/project_pb.ts';
import type { ApiRequest, Route } from '../core/routeTypes.ts';
import type { Controller, ServiceContext } from '../controller.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import { Collection } from '../core/collection.ts';
import type { State } from '../core/state.ts';
import { hasEnded } from '../realtime/recordingState.ts';
import type { Store } from '../store.ts';
import {
  findProject,
  formerProject,
  mayEdit,
  notAllowed,
  projectNotFound,
  projectsWith,
  userOf,
  type OpenProject,
  askedProject,
} from './access.ts';

/** The moments of each project, by its id. */
const linksIn = (state: State) =>
  new Collection(state, 'project_moments', ListProjectMomentsResponseSchema);

const linksOf = (state: State, { owner, project }: OpenProject) =>
  linksIn(state).find(owner, project.projectId)?.moments ?? [];

/**
 * The moments of a project as they are now, linked by whoever has made them: a recording is linked before it has a name or
 * a length.
 */
export const linkedMoments = ({ state, collections }: Store, open: OpenProject, host?: string) =>
  linksOf(state, open).flatMap((link) => {
    const owner = collections.moments.ownerOf(link.momentId);
    if (owner === undefined) return [];
    const { title, occurredAt, durationSec } = collections.moments.get(
      owner,
      link.momentId,
    ).moment!;
    return [{ ...link, title, occurredAt, durationSec, linkedBy: userOf(state, owner, host) }];
  });

/** The members of a project read its moments in the place of whoever has made them. */
export function readerOf(
  { state, collections }: Store,
  uid: number,
  id: string,
  isEnough: (open: OpenProject) => boolean = () => true,
): number {
  const owner = collections.moments.ownerOf(id);
  if (owner === undefined || owner === uid) return uid;
  const isInProject = projectsWith(state, uid).some(
    (open) =>
      isEnough(open) && linksOf(state, open).some(({ momentId }) => String(momentId) === id),
  );
  return isInProject ? owner : uid;
}

/** In whose place the user changes the words of a moment. Whoever may only read them is told so. */
export function writerOf(store: Store, uid: number, id: string): number {
  const writer = readerOf(store, uid, id, mayEdit);
  if (writer === uid && readerOf(store, uid, id) !== uid) throw notAllowed();
  return writer;
}

export function asReader(store: Store, call: ApiRequest, id = call.params.id!): ApiRequest {
  const uid = readerOf(store, call.uid, id);
  return uid === call.uid ? call : { ...call, uid, grant: `reader ${call.uid} ${id}` };
}

/** The moment as the caller may know it: where it is filed is known to whoever has made it. */
export const toldTo = ({ grant }: ApiRequest, moment: MomentMessage): MomentMessage =>
  grant ? { ...moment, knowledge: undefined } : moment;

/** The moment that has the stored file. */
export function momentOfAsset({ collections }: Store, assetId: string) {
  const owner = collections.assets.ownerOf(assetId);
  const details = owner === undefined ? [] : collections.moments.of(owner);
  return details.find(({ sources }) => sources.some((source) => String(source.assetId) === assetId))
    ?.moment;
}

/** The moment that the run has summed up. */
export function momentOfRun({ collections }: Store, runId: string) {
  const owner = collections.runs.ownerOf(runId);
  const details = runId ? collections.moments.with({ moment: { summaryRunId: runId } }) : [];
  return details.find(({ uid }) => uid === owner)?.item.moment;
}

/** The moment that the document sums up. */
export function momentOfDocument(store: Store, documentId: string) {
  const [run] = documentId ? store.collections.runs.with({ documentId }) : [];
  return run && momentOfRun(store, run.item.runId);
}

/** The moment that a call to one of these addresses changes. */
const changedMoment: Record<string, (store: Store, id: string) => string | undefined> = {
  '/moments/{id}': (_, id) => id,
  '/summary/runs/{run}': (store, run) => momentOfRun(store, run)?.id.toString(),
  '/summary/documents/{document}': (store, document) =>
    momentOfDocument(store, document)?.id.toString(),
};

/** What the editors of a project change in its moments: the words. All else is up to whoever has made them. */
const wording = new Set([
  'PATCH /moments/{id}',
  'PATCH /moments/{id}/transcript',
  'PUT /summary/documents/{document}/templates/{template}',
  'DELETE /summary/documents/{document}/templates/{template}',
  'PATCH /summary/documents/{document}/templates/{template}/tasks/{task}',
]);

/** Whoever may only read the meeting of another member is told so when they try to change it. */
export function asWriter(context: ServiceContext, route: Route): Route {
  const [method, path, caller, answer, readAgain] = route;
  const [, address = '', name = ''] = /^(\/.*?\{(\w+)\})/.exec(path) ?? [];
  const find = method === 'GET' ? undefined : changedMoment[address];
  if (!find) return route;
  const forOwner = (call: ApiRequest) => {
    const id = find(context, call.params[name]!);
    const uid = id ? writerOf(context, call.uid, id) : call.uid;
    if (uid === call.uid) return call;
    // Everybody files what is theirs in folders of their own.
    if (!wording.has(`${method} ${path}`) || call.body.knowledge) throw notAllowed();
    return asReader(context, call, id);
  };
  const readForWriter = readAgain && ((call: ApiRequest) => readAgain(forOwner(call)));
  return [method, path, caller, (call) => answer(forOwner(call)), readForWriter];
}

export const unlinkAll = (state: State, { owner, project }: OpenProject) =>
  linksIn(state).delete(owner, project.projectId);

const put = (state: State, { owner, project }: OpenProject, moments: ReturnType<typeof linksOf>) =>
  linksIn(state).put(
    owner,
    project.projectId,
    create(ListProjectMomentsResponseSchema, { moments }),
  );

function unlinkSome(state: State, open: OpenProject, ids: ReadonlySet<bigint>): void {
  const others = linksOf(state, open).filter(({ momentId }) => !ids.has(momentId));
  put(state, open, others);
}

/** Whoever is no longer in the project would go on speaking to those who are. */
export function unlinkRunning({ state, collections }: Store, open: OpenProject, uid: number): void {
  const running = collections.recordings.of(uid).filter(({ snapshot }) => !hasEnded(snapshot!));
  unlinkSome(state, open, new Set(running.map(({ momentId }) => BigInt(momentId!))));
}

/** What members have recorded for their projects. */
export const projectMoments: Controller = (context) => {
  const { state, collections, objects } = context;
  objects.grants.set('reader', (about) => {
    const [uid = '', id = ''] = about.split(' ');
    return readerOf(context, Number(uid), id) !== Number(uid);
  });

  function list(call: ApiRequest) {
    const open = askedProject(state, call);
    const { page: wanted } = read(ListProjectMomentsRequestSchema, call);
    const { page, pageInfo } = cursorPage(linkedMoments(context, open, call.headers.host), wanted);
    return reply(ListProjectMomentsResponseSchema, { moments: page, pageInfo });
  }

  function link(call: ApiRequest) {
    const open = askedProject(state, call, ProjectRole.EDITOR);
    const linked = linksOf(state, open);
    const added = read(LinkMomentsRequestSchema, call)
      .momentIds.filter((id) => linked.every(({ momentId }) => momentId !== id))
      .map((id) => {
        const { id: momentId } = collections.moments.get(call.uid, id).moment!;
        return create(ProjectMomentSchema, { momentId, linkedAt: timestampNow() });
      });
    put(state, open, [...added, ...linked]);
    return reply(LinkMomentsResponseSchema, {
      linkedCount: added.length,
      linkedMomentCount: linkedMoments(context, open).length,
    });
  }

  /** A viewer takes out only what was their own. So does whoever is no longer a member, and learns of nothing else. */
  function unlink(call: ApiRequest) {
    const { uid, params } = call;
    const member = findProject(state, uid, params.id!);
    const open = member ?? formerProject(state, params.id!);
    if (!open) throw projectNotFound();
    const ids = new Set(read(UnlinkMomentsRequestSchema, call).momentIds);
    const meant = linkedMoments(context, open).filter(({ momentId }) => ids.has(momentId));
    const isOwn = ({ linkedBy }: (typeof meant)[number]) => linkedBy?.userId === BigInt(uid);
    if (!member && !meant.some(isOwn)) throw projectNotFound();
    if (!mayEdit(open) && !meant.every(isOwn)) throw notAllowed();
    unlinkSome(state, open, ids);
    return reply(UnlinkMomentsResponseSchema, {
      unlinkedCount: meant.length,
      linkedMomentCount: linkedMoments(context, open).length,
    });
  }

  return {
    calls: [
      ['GET', '/projects/{id}/moments', 'user', list],
      ['POST', '/projects/{id}/moments:link', 'user', link],
      ['POST', '/projects/{id}/moments:unlink', 'user', unlink],
    ],
  };
};
