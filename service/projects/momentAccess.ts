import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { ServiceContext } from '../controller.ts';
import type { ApiRequest, Route } from '../core/routeTypes.ts';
import type { Store } from '../store.ts';
import { mayEdit, notAllowed, projectsWith, type OpenProject } from './access.ts';
import { linksOf } from './momentLinks.ts';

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
