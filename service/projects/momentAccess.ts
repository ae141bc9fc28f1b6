import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { momentIdOf } from '../collections.ts';
import type { ServiceContext } from '../controller.ts';
import type { ApiRequest, Route } from '../core/routeTypes.ts';
import type { Store } from '../store.ts';
import { mayEdit, notAllowed, projectsWith } from './access.ts';
import { linksOf } from './momentLinks.ts';

/** Returns the access that a user has to another user's moment through projects, or undefined if there is none. */
function sharedAccess({ state, collections }: Store, uid: number, id: string) {
  const ownerUid = collections.moments.ownerOf(id);
  if (ownerUid === undefined || ownerUid === uid) return undefined;
  const projects = projectsWith(state, uid).filter((open) =>
    linksOf(state, open).some(({ momentId }) => String(momentId) === id),
  );
  return projects.length > 0 ? { ownerUid, mayEdit: projects.some(mayEdit) } : undefined;
}

/**
 * Returns the id of the user under whom a moment is found: its owner if the user may read the moment through a project,
 * and otherwise the user.
 */
export const ownerForReading = (store: Store, uid: number, id: string): number =>
  sharedAccess(store, uid, id)?.ownerUid ?? uid;

/** Returns the same as `ownerForReading`, but throws if the user may only read the moment. */
export function ownerForEditing(store: Store, uid: number, id: string): number {
  const access = sharedAccess(store, uid, id);
  if (access && !access.mayEdit) throw notAllowed();
  return access?.ownerUid ?? uid;
}

/** Returns the request in the name of the moment's owner, if the caller may read the moment through a project. */
export function asOwner(store: Store, call: ApiRequest, id = call.params.id!): ApiRequest {
  const uid = ownerForReading(store, call.uid, id);
  return uid === call.uid ? call : { ...call, uid, grant: `reader ${call.uid} ${id}` };
}

/** Returns the moment as the caller may see it. Only the owner sees in which knowledge folder it is. */
export const visibleMoment = ({ grant }: ApiRequest, moment: MomentMessage): MomentMessage =>
  grant ? { ...moment, knowledge: undefined } : moment;

/** Requests to paths that begin like this change a moment, unless they are GET requests. */
const changingPaths = ['/moments/{id}', '/summary/runs/{run}', '/summary/documents/{document}'];

/** Returns the route with a check of who may change the moments of other members. */
export function withEditorCheck(context: ServiceContext, route: Route): Route {
  const [method, path, caller, answer] = route;
  if (method === 'GET' || !changingPaths.some((each) => path.startsWith(each))) return route;
  const forOwner = (call: ApiRequest) => {
    // The first parameter is the id of the moment, of its run or of its summary.
    const id = momentIdOf(Object.values(call.params)[0]!);
    if (ownerForEditing(context, call.uid, id) === call.uid) return call;
    // Other members may change only the words of a moment, not its folders and tags.
    if (caller !== 'editor' || call.body.knowledge) throw notAllowed();
    return asOwner(context, call, id);
  };
  return [method, path, caller, (call) => answer(forOwner(call))];
}
