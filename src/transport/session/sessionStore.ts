import { create } from 'zustand';
import { onSessionReset, sessionGuard } from './generation.ts';

type SetState<State> = (change: Partial<State> | ((state: State) => Partial<State>)) => void;

/**
 * Makes a store that holds a user's data. It goes back to its first state at every session reset, and hands its
 * actions the guard that tells whether a late result still belongs to the session that asked for it.
 */
export function createSessionStore<State extends object, Actions extends object>(
  firstState: () => State,
  actions: (set: SetState<State>, get: () => State, guard: typeof sessionGuard) => Actions,
) {
  const store = create<State & Actions>()((set, get) => ({
    ...firstState(),
    ...actions(set as SetState<State>, get, sessionGuard),
  }));
  onSessionReset(() => store.setState(firstState() as Partial<State & Actions>));
  return store;
}
