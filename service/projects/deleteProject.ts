import { deleteThreadsOf } from '../assistant/threads.ts';
import { waitAWhile } from '../core/patience.ts';
import type { State } from '../core/state.ts';
import type { Store } from '../store.ts';
import { deleteMembership, membershipsOf, type OpenProject, projectsOf } from './access.ts';
import { deleteSnapshot } from './snapshot.ts';
import { forgetDevices } from './devices.ts';
import { unlinkAll } from './momentLinks.ts';

/** The projects of which files may be left, each with its owner. */
const deletionsOf = (state: State) => state.table<{ uid: number }>('project_deletions');

/** Takes a project from all members, with what they have asked there. The folders on their computers stay as they are. */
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

/** Closes the project at once, and then deletes its files. */
export async function deleteProject(store: Store, open: OpenProject) {
  const { state } = store;
  const { projectId } = open.project;
  state.withCopy(() => {
    deletionsOf(state).put(projectId, { uid: open.owner });
    closeProject(store, open);
  });
  // Whoever has deleted it need not wait for what nobody can see any more.
  await waitAWhile(forgetFiles(store, projectId));
}

async function forgetFiles(store: Store, projectId: string) {
  const deletions = deletionsOf(store.state);
  await deleteSnapshot(store, deletions.get(projectId)!.uid, projectId);
  deletions.delete(projectId);
}

/** Ends what a kill or a full disk broke off. */
export async function finishProjectDeletions(store: Store) {
  for (const projectId of deletionsOf(store.state).ids()) await forgetFiles(store, projectId);
}
