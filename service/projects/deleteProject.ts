import { deleteThreadsOf } from '../assistant/threads.ts';
import { waitAWhile } from '../core/patience.ts';
import type { State } from '../core/state.ts';
import type { Store } from '../store.ts';
import { deleteMembership, membershipsOf, type OpenProject, projectsOf } from './access.ts';
import { forgetDevices } from './devices.ts';
import { unlinkAll } from './momentLinks.ts';
import { deleteSnapshot } from './snapshot.ts';

/** Deleted projects whose files may still exist, with the ids of their owners. */
const deletionsOf = (state: State) => state.table<{ uid: number }>('project_deletions');

/** Removes a project and its threads for all members. The folders on their computers stay. */
export function closeProject(store: Store, open: OpenProject) {
  const { state } = store;
  const { project, owner } = open;
  const { projectId } = project;
  projectsOf(state).delete(owner, projectId);
  forgetDevices(store, open);
  unlinkAll(state, open);
  deleteThreadsOf(store, project);
  for (const { uid } of membershipsOf(state, projectId)) deleteMembership(state, projectId, uid);
}

/** Removes the project for all members at once, and then deletes its files. */
export async function deleteProject(store: Store, open: OpenProject) {
  const { state } = store;
  const { projectId } = open.project;
  state.transact(() => {
    deletionsOf(state).put(projectId, { uid: open.owner });
    closeProject(store, open);
  });
  // Don't let the response wait long for the files, as no user can see them any more.
  await waitAWhile(forgetFiles(store, projectId));
}

async function forgetFiles(store: Store, projectId: string) {
  const deletions = deletionsOf(store.state);
  await deleteSnapshot(store, deletions.get(projectId)!.uid, projectId);
  deletions.delete(projectId);
}

/** Deletes files that are left over from deleted projects, for example after a crash. */
export async function finishProjectDeletions(store: Store) {
  for (const projectId of deletionsOf(store.state).ids()) await forgetFiles(store, projectId);
}
