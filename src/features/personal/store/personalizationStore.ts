import { createSessionStore } from '#transport/session/sessionStore.ts';
import {
  createSuggestionActions,
  firstSuggestionState,
  type SuggestionState,
} from './suggestionActions.ts';
import { createTodoActions, firstTodoState, type TodoState } from './todoActions.ts';

/** The service's suggestions to the user, and the user's todos. */
export const usePersonalizationStore = createSessionStore(
  (): SuggestionState & TodoState => ({ ...firstSuggestionState(), ...firstTodoState() }),
  (set, get, signal) => ({
    ...createSuggestionActions(set, get, signal),
    ...createTodoActions(set, get),
  }),
);
