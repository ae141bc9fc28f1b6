import { createSessionStore } from '#transport/session/sessionStore.ts';
import { changeActions } from './store/changeActions.ts';
import { loadingActions } from './store/loadingActions.ts';
import { personaActions } from './store/personaActions.ts';
import { profileLists } from './store/profileLists.ts';
import { firstProfileState } from './store/state.ts';

/** Stores the user's profile with its goals and people, and the questionnaire for the persona. */
export const useProfileStore = createSessionStore(firstProfileState, (set, get, signal) => {
  const scope = { set, get, signal };
  const lists = profileLists(scope);
  return {
    ...loadingActions(scope, lists),
    ...changeActions(scope, lists),
    ...personaActions(scope),
  };
});
