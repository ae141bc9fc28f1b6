import { ProjectRole } from '#schema/vorlane/project/v1/project_pb.ts';
import { forgetCited } from '../assistant/threads.ts';
import { forgetConversationsOf } from '../conferences/conversations.ts';
import { removeConferenceSession } from '../conferences/removeConferenceSession.ts';
import { waitAWhile } from '../core/patience.ts';
import type { State } from '../core/state.ts';
import { leaveEntries } from '../knowledge/entries.ts';
import { projectsOf } from '../projects/access.ts';
import { closeProject } from '../projects/deleteProject.ts';
import type { Store } from '../store.ts';
import { accountsOf } from './accounts.ts';

/** Deleted accounts of which some data may still exist. */
const deletionsOf = (state: State) => state.table<object>('deletions');

/** Deletes all data of a user. The account goes first, so that no request can reach half-deleted data. */
export async function deleteAccount(store: Store, uid: number) {
  closeAccount(store, uid);
  await forgetEverything(store, uid);
}

/** Deletes the user's own account. Responds after a few seconds at most, even if not all data is deleted yet. */
export async function deleteOwnAccount(store: Store, uid: number) {
  closeAccount(store, uid);
  await waitAWhile(forgetEverything(store, uid));
}

function closeAccount(store: Store, uid: number) {
  const { state, codes, sessions } = store;
  codes.forgetOutcomes(uid);
  state.transact(() => {
    deletionsOf(state).put(uid, {});
    for (const project of projectsOf(state).of(uid))
      closeProject(store, { project, owner: uid, role: ProjectRole.OWNER });
    leaveEntries(state, uid);
    sessions.endAll(uid);
    accountsOf(state).delete(uid);
  });
}

/** Completes deletions that were interrupted, for example because the disk was full. */
export async function finishDeletions(store: Store) {
  for (const uid of deletionsOf(store.state).ids()) await forgetEverything(store, Number(uid));
}

async function forgetEverything(store: Store, uid: number) {
  const { state, collections, objects, search } = store;
  for (const session of collections.sessions.of(uid)) removeConferenceSession(store, uid, session);
  forgetConversationsOf(store, uid);
  for (const folder of [`${uid}/`, `public/${uid}/`]) await objects.deleteLargeFolder(folder);
  forgetCited(state, collections.moments.ids(uid));
  await state.forget(uid);
  search.index.rebuild();
  deletionsOf(state).delete(uid);
}
