import { forgetSession } from '../conferences/forgetSession.ts';
import type { State } from '../ground/state.ts';
import type { Store } from '../store.ts';
import { accountsOf } from './accounts.ts';

/** The accounts of which something may be left. */
const deletionsOf = (state: State) => state.table<object>('deletions');

/** Deletes everything of the user's, the account first: nobody can ask for what is only half there. */
export async function deleteAccount(store: Store, uid: number) {
  const { state } = store;
  state.together(() => {
    deletionsOf(state).put(uid, {});
    accountsOf(state).delete(uid);
  });
  await forgetEverything(store, uid);
}

/** Ends what a kill or a full disk broke off. */
export async function finishDeletions(store: Store) {
  for (const uid of deletionsOf(store.state).ids()) await forgetEverything(store, Number(uid));
}

async function forgetEverything(store: Store, uid: number) {
  const { state, shelves, objects, search } = store;
  for (const session of shelves.sessions.of(uid)) forgetSession(store, uid, session);
  await objects.forget(uid);
  await state.forget(uid);
  await search.forgetAll(uid);
  deletionsOf(state).delete(uid);
}
