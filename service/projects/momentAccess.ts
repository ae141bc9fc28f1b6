import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { ServiceContext } from '../controller.ts';
import type { ApiRequest, Route } from '../core/routeTypes.ts';
import type { Store } from '../store.ts';
import { mayEdit, notAllowed, projectsWith, type OpenProject } from './access.ts';
import { linksOf } from './momentLinks.ts';

/**
 * Returns the id of the moment's owner if the user may read the moment through a project. Otherwise returns the user's
 * own id.
 */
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

/**
 * Returns the id of the moment's owner if the user may edit the moment through a project. Throws if the user may only
 * read the moment.
 */
export function writerOf(store: Store, uid: number, id: string): number {
  const writer = readerOf(store, uid, id, mayEdit);
  if (writer === uid && readerOf(store, uid, id) !== uid) throw notAllowed();
  return writer;
}

export function asReader(store: Store, call: ApiRequest, id = call.params.id!): ApiRequest {
  const uid = readerOf(store, call.uid, id);
  return uid === call.uid ? call : { ...call, uid, grant: `reader ${call.uid} ${id}` };
}

/** Returns the moment as the caller may see it. Only the owner sees in which knowledge folder it is. */
export const visibleMoment = ({ grant }: ApiRequest, moment: MomentMessage): MomentMessage =>
  grant ? { ...moment, knowledge: undefined } : moment;

/** Returns the moment to which a stored file belongs. */
export function momentOfAsset({ collections }: Store, assetId: string) {
  const owner = collections.assets.ownerOf(assetId);
  const details = owner === undefined ? [] : collections.moments.of(owner);
  return details.find(({ sources }) => sources.some((source) => String(source.assetId) === assetId))
    ?.moment;
}

/** Returns the moment whose summary comes from this run. */
export function momentOfRun({ collections }: Store, runId: string) {
  const owner = collections.runs.ownerOf(runId);
  const details = runId ? collections.moments.with({ moment: { summaryRunId: runId } }) : [];
  return details.find(({ uid }) => uid === owner)?.item.moment;
}

/** Returns the moment that the document summarises. */
export function momentOfDocument(store: Store, documentId: string) {
  const [run] = documentId ? store.collections.runs.with({ documentId }) : [];
  return run && momentOfRun(store, run.item.runId);
}

/** For each beginning of a path, a function that returns the id of the moment that the request changes. */
const changedMoment: Record<string, (store: Store, id: string) => string | undefined> = {
  '/moments/{id}': (_, id) => id,
  '/summary/runs/{run}': (store, run) => momentOfRun(store, run)?.id.toString(),
  '/summary/documents/{document}': (store, document) =>
    momentOfDocument(store, document)?.id.toString(),
};

/** Returns the route with a check of who may change the moments of other members. */
export function withWriterCheck(context: ServiceContext, route: Route): Route {
  const [method, path, caller, answer, readAgain] = route;
  const [, address = '', name = ''] = /^(\/.*?\{(\w+)\})/.exec(path) ?? [];
  const find = method === 'GET' ? undefined : changedMoment[address];
  if (!find) return route;
  const forOwner = (call: ApiRequest) => {
    const id = find(context, call.params[name]!);
    const uid = id ? writerOf(context, call.uid, id) : call.uid;
    if (uid === call.uid) return call;
    // Other members may change only the words of a moment, not its folders and tags.
    if (caller !== 'editor' || call.body.knowledge) throw notAllowed();
    return asReader(context, call, id);
  };
  const readForWriter = readAgain && ((call: ApiRequest) => readAgain(forOwner(call)));
  return [method, path, caller, (call) => answer(forOwner(call)), readForWriter];
}
