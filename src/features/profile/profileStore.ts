import type { ProfileRelation } from '#features/people/relation.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import type { ProfileGoal } from './goal.ts';
import { changeActions } from './store/changeActions.ts';
import { loadingActions } from './store/loadingActions.ts';
import { createOwnWrites } from './store/ownWrites.ts';
import { personaActions } from './store/personaActions.ts';
import { firstProfileState } from './store/state.ts';

/** What the service has learned of the user: goals, people, persona and all else. */
export const useProfileStore = createSessionStore(firstProfileState, (set, get, signal) => {
  const scope = { set, get, signal };
  const writes = {
    goals: createOwnWrites<ProfileGoal>(({ goal_id }) => goal_id),
    people: createOwnWrites<ProfileRelation>(({ relation_id }) => relation_id),
  };
  return {
    ...loadingActions(scope, writes),
    ...changeActions(scope, writes),
    ...personaActions(scope),
  };
});
