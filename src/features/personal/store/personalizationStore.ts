import { createSessionStore } from '#transport/session/sessionStore.ts';
import {
  createSuggestionActions,
  firstSuggestionState,
  type SuggestionState,
} from './suggestionActions.ts';
import { createTodoActions, firstTodoState, type TodoState } from './todoActions.ts';

/** What the service suggests to the user, and what the user wants to get done. */
export const usePersonalizationStore = createSessionStore(
  (): SuggestionState & TodoState => ({ ...firstSuggestionState(), ...firstTodoState() }),
  (set, get, signal) => ({
    ...createSuggestionActions(set, get, signal),
    ...createTodoActions(set, get),
  }),
);
