import type { State } from '../core/state.ts';

/** Error code for an update of a goal, person, edge or appointment that has changed since the client read it. */
export const staleCode = 'PROFILE_RESOURCE_ETAG_MISMATCH';

const revisions = (state: State) => state.table<{ uid: number; count: number }>('profile_revision');

/** Returns how many changes the profile has had. */
export const profileRevision = (state: State, uid: number) => revisions(state).get(uid)?.count ?? 0;

/** Gives the profile a new etag. Must be called after each change to a part of the profile. */
export function touchProfile(state: State, uid: number): void {
  revisions(state).put(uid, { uid, count: profileRevision(state, uid) + 1 });
}
