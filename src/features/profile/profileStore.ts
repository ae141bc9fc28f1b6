import { createSessionStore } from '#transport/session/sessionStore.ts';
import { changeActions } from './store/changeActions.ts';
import { createGoalWrites } from './store/goalWrites.ts';
import { loadingActions } from './store/loadingActions.ts';
import { personaActions } from './store/personaActions.ts';
import { firstProfileState } from './store/state.ts';

/** What the service has learned of the user: goals, people, persona and all else. */
export const useProfileStore = createSessionStore(firstProfileState, (set, get, signal) => {
  const scope = { set, get, signal };
  const writes = createGoalWrites();
  const loading = loadingActions(scope, writes);
  return {
    ...loading,
    ...changeActions(scope, writes, loading.loadProfile),
    ...personaActions(scope),
  };
});
