import { create } from 'zustand';
import { onSessionReset } from './generation.ts';

type SetState<State> = (change: Partial<State> | ((state: State) => Partial<State>)) => void;
type ActionsOf<Names extends PropertyKey> = Record<Names, (...inputs: never[]) => unknown>;

/**
 * Makes a store that holds a user's data. Every session begins with the first state and nothing else. What an action
 * brings after the end of the session that called it is dropped, so that no action has to ask whose data it holds. The
 * signal tells long work that the session has ended.
 */
export function createSessionStore<State extends object, Actions extends ActionsOf<keyof Actions>>(
  firstState: () => State,
  actions: (set: SetState<State>, get: () => State, signal: AbortSignal) => Actions,
) {
  let session: AbortController | undefined;
  let ofSession: Actions;

  function beginSession(): void {
    session?.abort();
    const mine = new AbortController();
    session = mine;
    ofSession = actions(
      (change) => session === mine && store.setState(change as Partial<State & Actions>),
      () => (session === mine ? store.getState() : firstState()),
      mine.signal,
    );
  }

  beginSession();
  const lasting = Object.fromEntries(
    Object.keys(ofSession!).map((name) => [
      name,
      (...inputs: never[]) => ofSession[name as keyof Actions](...inputs),
    ]),
  ) as Actions;
  const store = create<State & Actions>()(() => ({ ...firstState(), ...lasting }));
  onSessionReset(() => {
    beginSession();
    store.setState({ ...firstState(), ...lasting }, true);
  });
  return store;
}
