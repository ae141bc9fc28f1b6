import type { State } from '../core/state.ts';

/** Refuses the change of a goal, a person, a tie or an appointment that has changed since the caller read it. */
export const staleCode = 'PROFILE_RESOURCE_ETAG_MISMATCH';

const revisions = (state: State) => state.table<{ uid: number; count: number }>('profile_revision');

/** How often the user or the service changed the profile. */
export const profileRevision = (state: State, uid: number) => revisions(state).get(uid)?.count ?? 0;

/** Gives the profile a new etag; whoever changes a part of it calls this. */
export function touchProfile(state: State, uid: number): void {
  revisions(state).put(uid, { uid, count: profileRevision(state, uid) + 1 });
}
